#include "engine/physics/Grid.h"

#include <algorithm>

void Grid::Put(uint32_t item, int layer, const Rect& box) {
  if (item >= entries.size()) entries.resize(item + 1);
  if (buckets.size() < 2 * entries.size()) {
    buckets.assign(std::max(size_t(1024), 4 * buckets.size()), None);
    for (uint32_t other = 0; other < entries.size(); ++other) {
      if (entries[other].cell.group != None) Link(other);
    }
  }
  uint32_t group = GroupFor(layer, box);
  float size = groups[group].cellSize;
  Cell cell{group, CellAt(box.Center().x, size), CellAt(box.Center().y, size)};
  entries[item].box = box;
  if (entries[item].cell == cell) return;
  Remove(item);
  entries[item].cell = cell;
  groups[group].count++;
  Link(item);
}

void Grid::Remove(uint32_t item) {
  if (item >= entries.size() || entries[item].cell.group == None) return;
  Unlink(item);
  groups[entries[item].cell.group].count--;
  entries[item].cell = {};
}

uint32_t Grid::GroupFor(int layer, const Rect& box) {
  float size = 1, needed = std::min(std::max(box.width, box.height), 1e7f);
  while (size < needed) size *= 4;
  auto found =
      std::ranges::find_if(groups, [&](const Group& group) { return group.layer == layer && group.cellSize == size; });
  if (found == groups.end()) found = groups.insert(found, {layer, size});
  return uint32_t(found - groups.begin());
}

void Grid::Link(uint32_t item) {
  uint32_t& first = buckets[BucketOf(entries[item].cell)];
  entries[item].next = first;
  entries[item].previous = None;
  if (first != None) entries[first].previous = item;
  first = item;
}

void Grid::Unlink(uint32_t item) {
  auto [next, previous] = std::pair(entries[item].next, entries[item].previous);
  if (next != None) entries[next].previous = previous;
  (previous != None ? entries[previous].next : buckets[BucketOf(entries[item].cell)]) = next;
}
