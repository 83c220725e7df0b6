#pragma once
// Finds the boxes near a place. A box is listed in the cells that it covers, and the larger it is the larger are its
// cells. So neither the size of a map nor that of a wall costs memory, and what moves seldom changes its cells.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>
#include <vector>

#include "engine/base/Math.h"

class BoxGrid {
 public:
  void Put(uint32_t item, int layer, const Rect& box);  // adds it, or moves it within its layer
  void Remove(uint32_t item);

  // Calls visit(item) once for each box in one of the layers (a bit each) that touches the area.
  template <class Visit>
  void Find(const Rect& area, uint32_t layers, Visit visit) const;

 private:
  static constexpr uint32_t None = ~0u;

  struct Group {  // boxes of one layer and of about one size
    int layer;
    float cellSize;
    int count = 0;
  };
  struct Cells {
    int left = 0, bottom = 0, right = -1, top = -1;
    bool operator==(const Cells&) const = default;
  };
  struct Entry {
    Rect box;
    uint32_t group = None;
    Cells cells;
  };
  struct Link {  // one item in one cell
    uint32_t item, group;
    int x, y;
    uint32_t next;  // of the same bucket
  };

  uint32_t GroupFor(int layer, const Rect& box);
  void AddLink(uint32_t item, int x, int y);
  void RemoveLink(uint32_t item, int x, int y);
  void Grow();

  uint32_t BucketOf(uint32_t group, int x, int y) const {
    uint32_t hash = uint32_t(x) * 73856093u ^ uint32_t(y) * 19349663u ^ group * 83492791u;
    return (hash ^ hash >> 15) & uint32_t(buckets.size() - 1);
  }
  static Cells CellsOf(const Rect& box, float cellSize) {
    auto cell = [&](float place) {  // what is no number, or too far away, lies in the last one
      float cells = std::max(-1e9f, std::min(1e9f, place / cellSize));
      return int(cells) - (cells < 0);
    };
    return {cell(box.x), cell(box.y), cell(box.x + box.width), cell(box.y + box.height)};
  }
  static bool AreTouching(const Rect& a, const Rect& b) {
    return a.x <= b.x + b.width && b.x <= a.x + a.width && a.y <= b.y + b.height && b.y <= a.y + a.height;
  }

  std::vector<Group> groups;
  std::vector<Entry> entries;  // by item
  std::vector<Link> links;
  std::vector<uint32_t> buckets;  // the first link of each
  uint32_t unusedLink = None;
};

template <class Visit>
void BoxGrid::Find(const Rect& area, uint32_t layers, Visit visit) const {
  for (uint32_t group = 0; group < groups.size(); ++group) {
    if (groups[group].count == 0 || !(layers >> groups[group].layer & 1)) continue;
    Cells cells = CellsOf(area, groups[group].cellSize);
    if ((double(cells.right) - cells.left + 1) * (double(cells.top) - cells.bottom + 1) > double(entries.size())) {
      for (uint32_t item = 0; item < entries.size(); ++item) {
        if (entries[item].group == group && AreTouching(entries[item].box, area)) visit(item);
      }
      continue;
    }
    for (int y = cells.bottom; y <= cells.top; ++y) {
      for (int x = cells.left; x <= cells.right; ++x) {
        for (uint32_t i = buckets[BucketOf(group, x, y)]; i != None; i = links[i].next) {
          const Link& link = links[i];
          if (link.x != x || link.y != y || link.group != group) continue;
          const Entry& entry = entries[link.item];
          // Of the cells that it shares with the area, only the first one tells.
          if (x != std::max(cells.left, entry.cells.left) || y != std::max(cells.bottom, entry.cells.bottom)) continue;
          if (AreTouching(entry.box, area)) visit(link.item);
        }
      }
    }
  }
}
