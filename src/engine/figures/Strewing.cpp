/*
 * Works out places from a seed, so equal settings give equal places. Places first finds all
 * positions, then draws turn, size and mirroring for each from the same row of numbers. A draw
 * that is added, dropped or moved therefore changes everything after it.
 */
#include "engine/figures/Strewing.h"

#include <algorithm>

#include "engine/base/Guard.h"

namespace {

struct Chance {
  uint32_t seed;

  float Between(float from, float to) {
    seed = seed * 1664525u + 1013904223u;
    // The lowest bits of such a generator repeat soon, so they are dropped.
    return from + (to - from) * float(seed >> 8) / float(1 << 24);
  }
  Vec2 Within(Vec2 reach) {
    const float x = Between(-reach.x, reach.x);
    return {x, Between(-reach.y, reach.y)};
  }
};

// Of some places that chance offers, the one farthest from all others is taken.
std::vector<Vec2> InArea(const Strewing& what, Chance& chance) {
  constexpr int offers = 8;
  std::vector<Vec2> places;
  while (int(places.size()) < what.count) {
    Vec2 best;
    float bestDistance = -1;
    for (int i = 0; i < offers; i++) {
      const Vec2 offer = chance.Within(what.area / 2);
      float distance = 1e9f;
      for (Vec2 place : places) distance = std::min(distance, (place - offer).Length());
      if (distance > bestDistance) best = offer, bestDistance = distance;
    }
    places.push_back(best);
  }
  return places;
}

std::vector<Vec2> OnLine(const Strewing& what, Chance& chance) {
  std::vector<Vec2> places;
  // The lower limit keeps the loop below from running forever with a step of 0.
  float due = 0, distance = std::max(what.step, 0.1f);  // to the next place
  for (size_t i = 1; i < what.line.size(); i++) {
    const Vec2 way = what.line[i] - what.line[i - 1];
    const float length = way.Length();
    for (; due <= length; due += distance)
      places.push_back(what.line[i - 1] + way * Ratio(due, length) + chance.Within(what.drift));
    // The remainder carries over the corner: with a step of 1 and a length of 2.5, due ends at 3
    // and the next stretch begins with 0.5.
    due -= length;
  }
  return places;
}

}  // namespace

std::vector<Strewing::Place> Strewing::Places() const {
  Chance chance{seed};
  std::vector<Place> places;
  for (Vec2 position : line.empty() ? InArea(*this, chance) : OnLine(*this, chance)) {
    const float angle = chance.Between(-turn, turn), size = chance.Between(sizes.x, sizes.y);
    places.push_back({position, angle, {mirrored && chance.Between(0, 1) < 0.5f ? -size : size, size}});
  }
  return places;
}
