#pragma once
// Finds the boxes near a place. Each lies in one cell, that of its middle, of a grid whose cells are at least as large
// as the box. So neither the size of a map nor that of a wall costs memory, and what moves seldom changes its cell.
#include <cmath>
#include <cstdint>
#include <vector>

#include "engine/base/Math.h"

class Grid {
 public:
  void Put(uint32_t item, int layer, const Rect& box);  // adds it, or moves it within its layer
  void Remove(uint32_t item);

  // Calls visit(item) for each box in one of the layers (a bit each) that touches the area.
  template <class Visit>
  void Find(const Rect& area, uint32_t layers, Visit visit) const;

 private:
  static constexpr uint32_t None = ~0u;

  struct Group {  // boxes of one layer and of about one size
    int layer;
    float cellSize;
    int count = 0;
  };
  struct Cell {
    uint32_t group = None;
    int x = 0, y = 0;
    bool operator==(const Cell&) const = default;
  };
  struct Entry {
    Rect box;
    Cell cell;
    uint32_t next = None, previous = None;  // in its bucket
  };

  uint32_t GroupFor(int layer, const Rect& box);
  void Link(uint32_t item);
  void Unlink(uint32_t item);
  uint32_t BucketOf(const Cell& cell) const {
    uint32_t hash = uint32_t(cell.x) * 73856093u ^ uint32_t(cell.y) * 19349663u ^ cell.group * 83492791u;
    return (hash ^ hash >> 15) & uint32_t(buckets.size() - 1);
  }
  static int CellAt(float place, float cellSize) {  // far away or not a number: the last cell
    return int(std::max(-1e9f, std::min(1e9f, std::floor(place / cellSize))));
  }
  static bool AreTouching(const Rect& a, const Rect& b) {
    return a.x <= b.x + b.width && b.x <= a.x + a.width && a.y <= b.y + b.height && b.y <= a.y + a.height;
  }

  std::vector<Group> groups;
  std::vector<Entry> entries;  // by item
  std::vector<uint32_t> buckets;
};

template <class Visit>
void Grid::Find(const Rect& area, uint32_t layers, Visit visit) const {
  for (uint32_t group = 0; group < groups.size(); ++group) {
    auto [layer, size, count] = groups[group];
    if (count == 0 || !(layers >> layer & 1)) continue;
    int left = CellAt(area.x - size / 2, size), right = CellAt(area.x + area.width + size / 2, size);
    int bottom = CellAt(area.y - size / 2, size), top = CellAt(area.y + area.height + size / 2, size);
    if ((double(right) - left + 1) * (double(top) - bottom + 1) > double(entries.size())) {
      for (uint32_t item = 0; item < entries.size(); ++item) {
        if (entries[item].cell.group == group && AreTouching(entries[item].box, area)) visit(item);
      }
      continue;
    }
    for (int y = bottom; y <= top; ++y) {
      for (int x = left; x <= right; ++x) {
        Cell cell{group, x, y};
        for (uint32_t item = buckets[BucketOf(cell)]; item != None; item = entries[item].next) {
          if (entries[item].cell == cell && AreTouching(entries[item].box, area)) visit(item);
        }
      }
    }
  }
}
