#include "shell/Sounds.h"

#include <cmath>

#include "data/ResourceAudio.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/program/Program.h"
#include "engine/stage/Stage.h"

namespace {

std::string musicName, prevMusicName;  // that plays, and of the scene

struct Sound {
  std::string name;
  SoundOptions options;
};

Sound FindSound(std::string_view name) {
  const ResourceAudio* audio = ResourceAudio::Get(name);
  if (!audio) return {std::string(name), {}};
  return {audio->path,
          {.volume = audio->volume,
           .delay = audio->delay,
           .minTimeBetweenPlay = audio->minTimeBetweenPlay,
           .maxInstantCount = audio->maxInstantCount,
           .loop = audio->ContainsTag(Tag::LOOP)}};
}

// What would sound on and on ends with `source`, else with the scene.
void Play(std::string_view name, const Node* source = nullptr) {
  if (name.empty() || !HasProgram()) return;
  Sound sound = FindSound(name);
  if (sound.options.loop) sound.options.goesOn = [at = Ref(source ? source : Scene())] { return at && at->IsActive(); };
  TheProgram().sounds.Play(sound.name, sound.options);
}

}  // namespace

void PlayFX(std::string_view name) { Play(name); }

void StopFX(std::string_view name, float fade) {
  if (HasProgram()) TheProgram().sounds.Stop(FindSound(name).name, fade);
}

void PlayFX(std::string_view name, const Node& parent) {
  if (name.empty()) return;
  const Vec2 size = TheScreen().size, place = ToCanvas(parent.GlobalPosition());
  const bool isNear = std::abs(place.x) < size.x && std::abs(place.y) < size.y;  // half a screen beyond its edges
  if (isNear) Play(name, &parent);
}

void PlayMusic(std::string_view name, bool stopMusicIfNameEmpty) {
  if (name.empty() && !stopMusicIfNameEmpty) return;
  musicName = name;
  if (!name.empty()) prevMusicName = name;
  if (!HasProgram()) return;
  Sound sound = name.empty() ? Sound() : FindSound(name);
  TheProgram().sounds.PlayMusic(sound.name, sound.options);
}

void PlayPopupMusic(std::string_view name) {
  if (ResourceAudio::Get(name)) PlayScreenMusic(name);
}

void PlayScreenMusic(std::string_view name) {
  if (name.empty()) return;
  std::string before = prevMusicName;
  PlayMusic(name);
  prevMusicName = before;
}

void PlayBGMAuto() { PlayMusic(std::string(prevMusicName)); }
bool IsSceneMusicOn() { return musicName.empty() || musicName == prevMusicName; }
