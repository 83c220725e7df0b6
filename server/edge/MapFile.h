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

  using Wall = std::vector<Vec2>;  // the corners of something convex that stops units

  Rect bounds{-9, -12, 18, 24};  // where one can walk,
  std::vector<Wall> walls;       // but for these
  std::vector<Spot> places;      // where players come in, and the homes of units, by their ids

  explicit MapFile(const std::string& name);
  std::vector<Vec2> PlacesOf(const std::string& name) const;
};
