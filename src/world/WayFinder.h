#pragma once
// Finds the player's unit a way around water, fences and trees. It feels the map off in small squares and remembers
// what it has found, so each map needs one of its own.
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "engine/base/Math.h"

class WayFinder {
 public:
  explicit WayFinder(Rect bounds);  // where units can be

  static bool IsFree(Vec2 from, Vec2 to);  // the straight way is

  // Where to walk straight to first, on a short way to a place near `goal` at which `hasArrived` holds. Nothing when no
  // way leads to one.
  using Arrival = std::function<bool(Vec2 place)>;
  std::optional<Vec2> NextCorner(Vec2 from, Vec2 goal, const Arrival& hasArrived);

 private:
  enum class Ground : uint8_t { Unknown, Free, Solid };
  static constexpr int none = -1;

  int Search(Vec2 from, Vec2 goal, const Arrival& hasArrived);  // the square at which the way ends, or none
  std::optional<Vec2> WayOut(Vec2 from, Vec2 goal, const Arrival& hasArrived);
  int SquareAt(Vec2 place) const;  // none outside
  Vec2 MiddleOf(int square) const;
  bool IsFree(int square);

  Vec2 origin;
  int columns, rows;
  std::vector<Ground> ground;
  // Of the last search: how long the way to a square is, and from which one it comes
  std::vector<float> lengths;
  std::vector<int> before;
};
