#pragma once
#include <string>
#include <vector>

#include "engine/base/Math.h"

// What a file of content/maps says that a server needs to know.
struct MapFile {
  struct Spot {
    std::string name;
    Vec2 position;
  };

  Rect bounds{-9, -12, 18, 24};  // where one can walk
  std::vector<Spot> places;      // where players come in, and the homes of units, by their names

  explicit MapFile(const std::string& name);
  std::vector<Vec2> PlacesOf(const std::string& name) const;
};
