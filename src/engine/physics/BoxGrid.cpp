#include "engine/physics/BoxGrid.h"

void BoxGrid::Put(uint32_t item, int layer, const Rect& box) {
  if (item >= entries.size()) entries.resize(item + 1);
  uint32_t group = GroupFor(layer, box);
  Cells cells = CellsOf(box, groups[group].cellSize);
  Entry& entry = entries[item];
  entry.box = box;
  if (entry.group == group && entry.cells == cells) return;
  Remove(item);
  entry.group = group;
  entry.cells = cells;
  groups[group].count++;
  for (int y = cells.bottom; y <= cells.top; ++y) {
    for (int x = cells.left; x <= cells.right; ++x) AddLink(item, x, y);
  }
}

void BoxGrid::Remove(uint32_t item) {
  if (item >= entries.size() || entries[item].group == None) return;
  Cells cells = entries[item].cells;
  for (int y = cells.bottom; y <= cells.top; ++y) {
    for (int x = cells.left; x <= cells.right; ++x) RemoveLink(item, x, y);
  }
  groups[entries[item].group].count--;
  entries[item].group = None;
}

uint32_t BoxGrid::GroupFor(int layer, const Rect& box) {
  constexpr int mostCells = 2;  // that a box is long
  float size = 2, length = std::min(std::max(box.width, box.height), 1e7f);
  while (size * mostCells < length) size *= 4;
  auto isIt = [&](const Group& group) { return group.layer == layer && group.cellSize == size; };
  auto found = std::ranges::find_if(groups, isIt);
  if (found == groups.end()) found = groups.insert(found, {layer, size});
  return uint32_t(found - groups.begin());
}

void BoxGrid::AddLink(uint32_t item, int x, int y) {
  if (unusedLink == None) Grow();
  uint32_t added = unusedLink, group = entries[item].group;
  unusedLink = links[added].next;
  uint32_t& first = buckets[BucketOf(group, x, y)];
  links[added] = {item, group, x, y, first};
  first = added;
}

void BoxGrid::RemoveLink(uint32_t item, int x, int y) {
  uint32_t* link = &buckets[BucketOf(entries[item].group, x, y)];
  while (links[*link].item != item || links[*link].x != x || links[*link].y != y) link = &links[*link].next;
  uint32_t removed = *link;
  *link = links[removed].next;
  links[removed].next = unusedLink;
  unusedLink = removed;
}

void BoxGrid::Grow() {
  std::vector<Link> old = std::exchange(links, {});
  links.resize(std::max(size_t(1024), old.size() * 2));
  buckets.assign(links.size(), None);
  for (uint32_t i = uint32_t(old.size()); i < links.size(); ++i) links[i].next = std::exchange(unusedLink, i);
  for (uint32_t i = 0; i < old.size(); ++i) {  // all of them are in use
    uint32_t& first = buckets[BucketOf(old[i].group, old[i].x, old[i].y)];
    links[i] = old[i];
    links[i].next = std::exchange(first, i);
  }
}
