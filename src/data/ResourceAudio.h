#pragma once
#include "data/ResourceBase.h"

// How a sound plays that code and tables call `name`. One without a record plays with these defaults.
struct ResourceAudio : ResourceBase {
  static const ResourceAudio* Get(std::string_view name);

  FIELD(SoundName, path);  // the sound's file; `name` when it is empty
  FIELD(float, delay);     // seconds
  FIELD(float, volume, 1);
  FIELD(float, minTimeBetweenPlay, 0.1f);
  FIELD(int, maxInstantCount, 4);

  ResourceAudio() : ResourceBase(ResourceType::AUDIO) {
    if (path.empty()) path = name;
  }
};
