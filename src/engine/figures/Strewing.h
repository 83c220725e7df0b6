#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Math.h"

// Where a Strew puts what it repeats. Servers work it out from the same file, for the walls.
struct Strewing {
  struct Place {
    Vec2 position;
    float turn = 0;
    Vec2 scale{1, 1};
  };

  Vec2 area;               // world units around the node
  int count = 0;           // in the area
  std::vector<Vec2> line;  // its corners, seen from the node
  float step = 1;          // from one to the next along the line
  Vec2 drift;              // how far they stray from it, to both sides
  Vec2 sizes{1, 1};        // each child's scale, times something between these
  float turn = 0;          // degrees, to both sides
  bool mirrored = true;    // every other one, by chance
  uint32_t seed = 1;

  std::vector<Place> Places() const;  // always the same; its kinds take them in turn
};
