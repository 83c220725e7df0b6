#include "engine/elements/Rows.h"

#include <memory>

#include "engine/stage/Stage.h"

REGISTER(Row)
REGISTER(Column)
REGISTER(Grid)

namespace {

// Children of the layout that is being measured or arranged. Measuring goes down into other layouts, so each takes its
// own.
template <class T>
class Borrowed {
 public:
  Borrowed() {
    if (depth == pool.size()) pool.push_back(std::make_unique<std::vector<T>>());
    list = pool[depth++].get();
    list->clear();
  }
  ~Borrowed() { depth--; }
  Borrowed(const Borrowed&) = delete;
  std::vector<T>& operator*() { return *list; }
  std::vector<T>* operator->() { return list; }

 private:
  static inline std::vector<std::unique_ptr<std::vector<T>>>& pool = *new std::vector<std::unique_ptr<std::vector<T>>>;
  static inline size_t depth = 0;
  std::vector<T>* list;
};

Rect Inside(const Rect& room, const Borders& padding) {
  return {room.x + padding.left, room.y + padding.bottom, std::max(room.width - padding.left - padding.right, 0.0f),
          std::max(room.height - padding.top - padding.bottom, 0.0f)};
}

float Offset(Align align, float room, float size) {
  return align == Align::Center ? (room - size) / 2 : align == Align::End ? room - size : 0;
}

}  // namespace

// --- Line

Node::Wish Line::WishWidth() {
  Borrowed<Node*> children;
  Layout::Arranged(*node, *children);
  Node::Wish wish;
  for (Node* child : *children) {
    Node::Wish one = child->WishedWidth();
    wish.min = isRow ? wish.min + one.min : std::max(wish.min, one.min);
    wish.preferred = isRow ? wish.preferred + one.preferred : std::max(wish.preferred, one.preferred);
  }
  float around = padding.left + padding.right + (isRow && !children->empty() ? gap * float(children->size() - 1) : 0);
  return {wish.min + around, wish.preferred + around, 0};
}

Node::Wish Line::WishHeight(float width) {
  Borrowed<Part> parts;
  ShareWidths(std::max(width - padding.left - padding.right, 0.0f), *parts);
  Node::Wish wish;
  for (Part& part : *parts) {
    Node::Wish one = part.node->WishedHeight(part.size);
    wish.min = isRow ? std::max(wish.min, one.min) : wish.min + one.min;
    wish.preferred = isRow ? std::max(wish.preferred, one.preferred) : wish.preferred + one.preferred;
  }
  constexpr float leastView = 240;  // of what scrolls
  float around = padding.top + padding.bottom + (!isRow && !parts->empty() ? gap * float(parts->size() - 1) : 0);
  return {scrolls ? std::min(wish.min + around, leastView) : wish.min + around, wish.preferred + around, 0};
}

void Line::ShareWidths(float width, std::vector<Part>& parts) const {
  Borrowed<Node*> children;
  Layout::Arranged(*node, *children);
  for (Node* child : *children) {
    Node::Wish wish = child->WishedWidth();
    bool fills = align == Align::Fill && child->WantedSize().x == Auto;
    parts.push_back(
        {child, wish, fills ? std::max(width, wish.min) : std::min(wish.preferred, std::max(width, wish.min))});
  }
  if (isRow) Share(parts, width);
}

void Line::Share(std::vector<Part>& parts, float room) const {
  if (parts.empty()) return;
  room -= gap * float(parts.size() - 1);
  float preferred = 0, min = 0, grow = 0;
  for (Part& part : parts) {
    if (even && part.wish.grow > 0) part.wish.preferred = part.wish.min = 0;
    preferred += part.wish.preferred;
    min += part.wish.min;
    grow += part.wish.grow;
  }
  float extra = room - preferred;
  float shrink = extra < 0 && preferred > min ? std::min(-extra / (preferred - min), 1.0f) : 0;
  for (Part& part : parts) {
    part.size = part.wish.preferred - shrink * (part.wish.preferred - part.wish.min);
    if (extra > 0 && grow > 0) part.size += extra * part.wish.grow / grow;
  }
}

bool Line::TakesRoom() const {
  if (!optional) return true;
  Borrowed<Node*> children;
  Layout::Arranged(*node, *children);
  return !children->empty();
}

void Line::Arrange() {
  Rect inside = Inside(node->LaidRect(), padding);
  if (isRow) {
    PlaceRow(inside);
  } else {
    PlaceColumn(inside);
  }
}

float Line::FirstOffset(const std::vector<Part>& parts, float room) const {
  float used = parts.empty() ? 0 : gap * float(parts.size() - 1);
  for (const Part& part : parts) used += part.size;
  return Offset(justify, room, used);
}

void Line::PlaceRow(const Rect& inside) {
  Borrowed<Part> parts;
  ShareWidths(inside.width, *parts);
  float x = inside.x + FirstOffset(*parts, inside.width);
  for (Part& part : *parts) {
    bool fills = align == Align::Fill && part.node->WantedSize().y == Auto;
    float height = fills ? inside.height : part.node->WishedHeight(part.size).preferred;
    float top = Offset(align, inside.height, height);
    part.node->PlaceIn({x, inside.Max().y - top - height, part.size, height});
    x += part.size + gap;
  }
}

void Line::ScrollTo(float to) {
  if (to == hidden) return;
  hidden = to;
  node->LayoutChanged();
}

void Line::PlaceColumn(Rect inside) {
  Borrowed<Part> parts;
  ShareWidths(inside.width, *parts);
  Borrowed<float> widths;
  for (Part& part : *parts) {
    widths->push_back(part.size);
    part.wish = part.node->WishedHeight(part.size);
  }
  if (scrolls) {
    float needed = gap * std::max(float(parts->size()) - 1, 0.0f);
    const bool mayShrink = !TheScreen().IsLow();  // what fits upright would be pressed flat there
    for (const Part& part : *parts) needed += mayShrink ? part.wish.min : part.wish.preferred;
    missing = std::max(needed - inside.height, 0.0f);
    inside = {inside.x, inside.y - missing + hidden, inside.width, inside.height + missing};
  }
  Share(*parts, inside.height);
  float y = inside.Max().y - FirstOffset(*parts, inside.height);
  for (size_t i = 0; i < parts->size(); i++) {
    Part& part = (*parts)[i];
    float width = (*widths)[i];
    y -= part.size;
    part.node->PlaceIn({inside.x + Offset(align, inside.width, width), y, width, part.size});
    y -= gap;
  }
}

// --- Grid

int Grid::Columns(float width, int count) const {
  if (columns > 0) return columns;
  if (rows > 0) return std::max((count + rows - 1) / rows, 1);
  float room = width - padding.left - padding.right + gap.x;
  return std::max(int(room / std::max(cell.x + gap.x, 1.0f) + 0.001f), 1);
}

Node::Wish Grid::WishWidth() {
  Borrowed<Node*> children;
  Layout::Arranged(*node, *children);
  int count = int(children->size());
  int across = columns > 0 ? columns : rows > 0 ? Columns(0, count) : count;
  float wished = padding.left + padding.right + float(across) * (cell.x + gap.x) - (across > 0 ? gap.x : 0);
  return {columns > 0 || rows > 0 ? wished : cell.x + padding.left + padding.right, wished, 0};
}

Node::Wish Grid::WishHeight(float width) {
  Borrowed<Node*> children;
  Layout::Arranged(*node, *children);
  int count = int(children->size()), across = Columns(width, count), down = (count + across - 1) / across;
  float height = padding.top + padding.bottom + float(down) * (cell.y + gap.y) - (down > 0 ? gap.y : 0);
  return {height, height, 0};
}

void Grid::Arrange() {
  Borrowed<Node*> children;
  Layout::Arranged(*node, *children);
  Rect inside = Inside(node->LaidRect(), padding);
  int count = int(children->size()), across = Columns(node->LaidRect().width, count);
  auto lineWidth = [&](int cells) { return float(cells) * (cell.x + gap.x) - gap.x; };
  float left = inside.x + Offset(align, inside.width, lineWidth(std::min(across, std::max(count, columns))));
  for (int i = 0; i < count; i++) {
    int column = i % across, row = i / across, inLine = std::min(across, count - row * across);
    float shift = centersLastRow ? (lineWidth(std::min(across, count)) - lineWidth(inLine)) / 2 : 0;
    (*children)[i]->PlaceIn({left + shift + float(column) * (cell.x + gap.x),
                             inside.Max().y - cell.y - float(row) * (cell.y + gap.y), cell.x, cell.y});
  }
}
