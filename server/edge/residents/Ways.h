#pragma once
// Ways over a map for who is led by the servers: around water, houses and trees.
#include <vector>

#include "server/edge/Places.h"

class Ways {
 public:
  explicit Ways(const Place& place);

  bool IsFree(Vec2 point) const;  // one can stand there
  // The corners of a short way, the goal last. Empty when none leads there.
  std::vector<Vec2> Find(Vec2 from, Vec2 to) const;

 private:
  static constexpr int none = -1;

  void Mark(const std::vector<Vec2>& wall);
  int SquareAt(Vec2 point) const;  // none outside
  Vec2 MiddleOf(int square) const;
  bool IsStraight(Vec2 from, Vec2 to) const;

  Vec2 origin;
  int columns, rows;
  std::vector<bool> isSolid;
};
