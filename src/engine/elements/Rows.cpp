#include "engine/elements/Rows.h"

#include <memory>

#include "engine/base/Guard.h"
#include "engine/elements/OnItsSide.h"
#include "engine/stage/Stage.h"

REGISTER(Row)
REGISTER(Column)
REGISTER(Grid)
REGISTER(GridLayoutGroupCenter)

bool LiesOnItsSide() { return TheScreen().IsLandscape(); }
bool IsTabletOnItsSide() { return LiesOnItsSide() && TheScreen().pixels.x < TheScreen().pixels.y * NARROW_RATIO; }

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
  Borrowed<Node*> borrowed;
  Layout::Arranged(*node, *borrowed);
  const Children children = *borrowed;
  width = std::max(width - padding.left - padding.right, 0.0f);
  Node::Wish wish;
  if (isRow) {
    wish = HeightOfRow(children, width);
  } else if (const ColumnSplit split = SplitOf(children, width); split.count > 0) {
    const Node::Wish left = HeightOfColumn(children.first(split.count), split.left);
    const Node::Wish right = HeightOfColumn(children.subspan(split.count), split.right);
    wish = {std::max(left.min, right.min), std::max(left.preferred, right.preferred), 0};
  } else {
    wish = HeightOfColumn(children, width);
  }
  constexpr float leastView = 240;  // of what scrolls
  const float around = padding.top + padding.bottom;
  return {scrolls ? std::min(wish.min + around, leastView) : wish.min + around, wish.preferred + around, 0};
}

ColumnSplit Line::SplitOf(Children children, float width) const {
  return ColumnRule::ofGame ? ColumnRule::ofGame->SplitOf(children, width) : ColumnSplit();
}

Node::Wish Line::HeightOfRow(Children children, float width) const {
  Borrowed<Part> parts;
  ShareWidths(children, width, *parts);
  Node::Wish wish;
  for (Part& part : *parts) {
    const Node::Wish one = part.node->WishedHeight(part.size);
    wish = {std::max(wish.min, one.min), std::max(wish.preferred, one.preferred), 0};
  }
  return wish;
}

Node::Wish Line::HeightOfColumn(Children children, float width) const {
  Borrowed<Part> parts;
  MeasureColumn(children, width, *parts);
  Node::Wish wish{Gaps(*parts), Gaps(*parts), 0};
  for (const Part& part : *parts) {
    wish.min += part.wish.min;
    wish.preferred += part.wish.preferred;
  }
  return wish;
}

void Line::ShareWidths(Children children, float width, std::vector<Part>& parts) const {
  for (Node* child : children) {
    Node::Wish wish = child->WishedWidth();
    const bool grows = !isRow && wish.grow > 0,
               fills = grows || (align == Align::Fill && child->WantedSize().x == Auto);
    parts.push_back(
        {child, wish, fills ? std::max(width, wish.min) : std::min(wish.preferred, std::max(width, wish.min))});
  }
  if (isRow) Share(parts, width);
}

// Afterwards `wish` is that for a part's height.
void Line::MeasureColumn(Children children, float width, std::vector<Part>& parts) const {
  ShareWidths(children, width, parts);
  for (Part& part : parts) part.x = Offset(align, width, part.size);
  if (ColumnRule::ofGame) ColumnRule::ofGame->Fit(parts, width);
  for (Part& part : parts) {
    part.width = part.size;
    part.wish = part.isBeside ? Node::Wish() : part.node->WishedHeight(part.width);
  }
}

float Line::Gaps(const std::vector<Part>& parts) const {
  const auto lines = std::ranges::count(parts, false, &Part::isBeside);
  return gap * std::max(float(lines) - 1, 0.0f);
}

void Line::Share(std::vector<Part>& parts, float room) const {
  if (parts.empty()) return;
  room -= Gaps(parts);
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
  const Rect inside = Inside(node->LaidRect(), padding);
  Borrowed<Node*> borrowed;
  Layout::Arranged(*node, *borrowed);
  const Children children = *borrowed;
  if (isRow) return PlaceRow(children, inside);
  const ColumnSplit split = SplitOf(children, inside.width);
  if (split.count == 0) return PlaceColumn(children, inside, justify);
  const Align along = ColumnRule::ofGame->PlaceLeft(*this, children.first(split.count),
                                                    {inside.x, inside.y, split.left, inside.height});
  PlaceColumn(children.subspan(split.count), {inside.Max().x - split.right, inside.y, split.right, inside.height},
              along);
}

float Line::FirstOffset(const std::vector<Part>& parts, float room, Align justify) const {
  float used = Gaps(parts);
  for (const Part& part : parts) used += part.size;
  return Offset(justify, room, used);
}

void Line::PlaceRow(Children children, const Rect& inside) {
  Borrowed<Part> parts;
  ShareWidths(children, inside.width, *parts);
  float x = inside.x + FirstOffset(*parts, inside.width, justify);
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

void Line::PlaceColumn(Children children, Rect inside, Align justify) {
  Borrowed<Part> parts;
  MeasureColumn(children, inside.width, *parts);
  float closer = 0;  // than the gaps say
  if (scrolls) {
    missing = MissingHeight(*parts, inside.height);
    closer = Tighten(*parts, inside);
    inside = {inside.x, inside.y - missing + hidden, inside.width, inside.height + missing};
  }
  const float room = inside.height + Ratio(closer, gap) * Gaps(*parts);
  Share(*parts, room);
  float y = inside.Max().y - FirstOffset(*parts, room, justify);
  for (const Part& part : *parts) {
    const float height = part.isBeside ? part.node->WishedHeight(part.width).preferred : part.size;
    part.node->PlaceIn({inside.x + part.x, y - height, part.width, height});
    if (!part.isBeside) y = y - height - (gap - closer);
  }
}

float Line::MissingHeight(const std::vector<Part>& parts, float height) const {
  const bool mayShrink = !LiesOnItsSide();  // what fits upright would be pressed flat there
  float needed = Gaps(parts);
  for (const Part& part : parts) needed += mayShrink ? part.wish.min : part.wish.preferred;
  return std::max(needed - height, 0.0f);
}

// What little is missing comes from the edges and the gaps. Returns by how much these are smaller.
float Line::Tighten(const std::vector<Part>& parts, Rect& inside) {
  const float edges = (padding.top + padding.bottom) / 2, gaps = Gaps(parts) / 2;
  if (missing <= 0 || missing > edges + gaps) return 0;
  const float byEdges = std::min(missing, edges);
  inside = {inside.x, inside.y - byEdges / 2, inside.width, inside.height + byEdges};
  return Ratio(std::exchange(missing, 0.0f) - byEdges, 2 * gaps) * gap;
}

// --- Grid

int Grid::Columns(float width, int count) const {
  if (columns > 0) return columns;
  if (rows > 0) return std::max((count + rows - 1) / rows, 1);
  const float room = width - padding.left - padding.right + gap.x;
  return std::max(int((room + 0.001f) / std::max(cell.x + gap.x, 1.0f)), 1);
}

int Grid::Rows(int across, int count) const { return columns <= 0 && rows > 0 ? rows : (count + across - 1) / across; }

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
  int count = int(children->size()), across = Columns(width, count), down = Rows(across, count);
  float height = padding.top + padding.bottom + float(down) * (cell.y + gap.y) - (down > 0 ? gap.y : 0);
  return {height, height, 0};
}

// How many cells a row has or, with the other axis, a column.
int Grid::InLine(const Rect& inside, int across, int count) const {
  if (startAxis == GridAxis::Horizontal) return across;
  if (columns > 0 || rows > 0) return Rows(across, count);
  return std::max(int((inside.height + gap.y + 0.001f) / std::max(cell.y + gap.y, 1.0f)), 1);
}

void Grid::Arrange() {
  Borrowed<Node*> children;
  Layout::Arranged(*node, *children);
  const Rect inside = Inside(node->LaidRect(), padding);
  const int count = int(children->size());
  if (count == 0) return;
  int across = Columns(node->LaidRect().width, count);
  const int inLine = InLine(inside, across, count), lines = (count + inLine - 1) / inLine;
  const bool isDownward = startAxis == GridAxis::Vertical;
  if (isDownward) across = lines;
  const int down = isDownward ? std::min(inLine, count) : lines;
  const Vec2 cell{fills ? (inside.width + gap.x) / float(across) - gap.x : this->cell.x, this->cell.y};
  const Vec2 step = cell + gap;
  auto left = [&](int cells) { return Offset(align, inside.width, float(cells) * step.x - gap.x); };
  auto top = [&](int cells) { return Offset(alignDown, inside.height, float(cells) * step.y - gap.y); };
  const bool isFromRight = startCorner == GridCorner::UpperRight || startCorner == GridCorner::LowerRight;
  const bool isFromBelow = startCorner == GridCorner::LowerLeft || startCorner == GridCorner::LowerRight;
  for (int i = 0; i < count; i++) {
    const int line = i / inLine, place = i % inLine;
    const bool isOwn = AlignsLastLine() && line == lines - 1;  // aligned by itself
    const int ofLine = isOwn ? count - line * inLine : isDownward ? down : std::min(across, std::max(count, columns));
    int column = isDownward ? line : place, row = isDownward ? place : line;
    if (isFromRight) column = (isDownward ? across : ofLine) - 1 - column;
    if (isFromBelow) row = (isDownward ? ofLine : down) - 1 - row;
    const float x = inside.x + left(isDownward ? across : ofLine) + float(column) * step.x;
    const float y = inside.Max().y - top(isDownward ? ofLine : down) - float(row) * step.y;
    (*children)[i]->PlaceIn({x, y - cell.y, cell.x, cell.y});
  }
}
