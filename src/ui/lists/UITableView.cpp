/*
 * Shows a list of rows with cells for just those near the view, unless `reuseCells` is off.
 * Initialize makes a delegate of what it is given and Bind takes it in; ReloadData then has
 * Measure fill `ends`, `firstRows` and `count`, and ShowRows bring in the missing cells through
 * ShowRow, TakeCell and RefreshCell. A cell is kept in `rows` while shown, in `returned` during a
 * reload and in `pool` when hidden. Code of the delegate and the cells may call back into the
 * list, so much here works on copies and checks again afterwards.
 */
#include "ui/lists/UITableView.h"

#include <algorithm>

#include "core/Renew.h"
#include "engine/controls/Button.h"
#include "engine/controls/TouchArea.h"
#include "engine/frame/Time.h"
#include "engine/input/ScreenChange.h"

REGISTER(UITableView)

namespace {

constexpr float awayFromEnd = 60;

struct Edge {
  Vec2 min, max, pivot;
};

// Where the content is fixed to the view, by direction.
constexpr Edge edges[] = {
    {{0, 1}, {1, 1}, {0.5f, 1}},
    {{0, 0}, {1, 0}, {0.5f, 0}},
    {{0, 0}, {0, 1}, {0, 0.5f}},
    {{1, 0}, {1, 1}, {1, 0.5f}},
};

}  // namespace

// Gives the rows their places, so that they can move and grow around them.
class UITableView::Content final : public LayoutPart {
 public:
  Ref<UITableView> table;
  int columns = 1;  // when it was measured

  // So that a line has other rows now
  bool IsTurned() const {
    const float width = table->Across(table->ViewArea().Size());
    return columns != table->columns || width != table->Across(table->measuredSize);
  }
  // `ends` is still that of the last measuring, so the columns of that time count, too: with ends
  // at 100 and 200, an offset of 150 and two columns it is row 2.
  int FirstRow() const {
    return int(std::ranges::upper_bound(table->ends, table->Offset()) - table->ends.begin()) * columns;
  }

  Node::Wish WishWidth() override { return Wish(false); }
  Node::Wish WishHeight(float width) override { return Wish(true); }
  bool Arranges() const override { return true; }
  void Arrange() override {
    if (!table) return;
    for (const Row& row : table->rows) {
      if (row.cell) row.cell->PlaceIn(table->PlaceOf(row));
    }
  }

 private:
  Node::Wish Wish(bool isVertical) const {
    if (!table || table->IsVertical() != isVertical) return {};
    return {table->Length(), table->Length(), 0};
  }
};

struct UITableView::PlainRows final : UIAdvancedTableViewDelegate {
  PlainRows(ListRows rows, FillCell<int> fill, std::function<void(int)> click)
      : rows(std::move(rows)), fill(std::move(fill)), click(std::move(click)) {}
  int NumberOfRowsInSection(int) override { return rows.count; }
  int64_t SubjectOfRow(int, int row) override { return rows.subjects.empty() ? 0 : At(rows.subjects, row); }
  void RefreshCellForRow(int, int row, Node& cell) override { fill(row, cell); }
  void RowClicked(int, int row) override {
    if (click) click(row);
  }

  // Otherwise a cell may do what it does when nobody listens.
  static bool HearsClicks(const UIAdvancedTableViewDelegate* rows) {
    auto* plain = dynamic_cast<const PlainRows*>(rows);
    return !plain || plain->click;
  }

  ListRows rows;
  FillCell<int> fill;
  std::function<void(int)> click;
};

// --- set-up

void UITableView::SetUp() {
  columns = std::max(columns, 1);
  if (!HasView()) content = node->Add("Content");
  // Has to come before the first cell is made, since cells are children of the content as well.
  if (prefabs.empty()) {
    for (Node* child : content->Children()) {
      if (!child->LayoutShare().ignored) prefabs.push_back(child);
    }
  }
  for (const Ref<Node>& one : prefabs) one->SetActive(false);
  if (!IsVertical() && vertical) std::swap(horizontal, vertical);
  if (!scrollable) horizontal = vertical = false;

  auto* arranger = content->GetOrAdd<Content>();
  if (arranger->table.Get() == this) return;
  arranger->table = this;
  // Opposite edges are neighbours in the table, 0 with 1 and 2 with 3, so flipping the lowest bit
  // changes sides.
  const Edge& edge = edges[int(direction) ^ int(reverseScroll)];  // the opposite one, then
  content->SetAnchors(edge.min, edge.max);
  content->SetPivot(edge.pivot);
  content->SetSize({Auto, Auto});
}

void UITableView::Initialize(Component* owner, ListRows rows, FillCell<int> fill, std::function<void(int)> click) {
  Bind(owner, std::make_shared<PlainRows>(std::move(rows), std::move(fill), std::move(click)));
}

void UITableView::Initialize(UIAdvancedTableViewDelegate* delegate) {
  // The pointer owns nothing: the delegate lives as long as its component does, and `owner` tells
  // whether it still does. One that is no component gives no owner, and the list stays unfilled.
  Bind(dynamic_cast<Component*>(delegate), {std::shared_ptr<void>(), delegate});
}

void UITableView::Bind(Component* newOwner, std::shared_ptr<UIAdvancedTableViewDelegate> newDelegate) {
  if (!delegate) {
    SetUp();
    // A copy of a filled list shows what it was copied with until now.
    for (const Ref<Node>& child : content->ChildrenNow()) {
      if (!child->LayoutShare().ignored && std::ranges::count(prefabs, child) == 0) child->Destroy();
    }
    // Without reuse a long list would make its cells in one frame. It begins with one row, and
    // LateUpdate adds two a frame: 1, 3, 5.
    if (!reuseCells && IsActive()) mostRows = 1, lastFrame = Time().frame;
  } else {
    mostRows = INT_MAX;
  }
  // Clicks are connected when a cell is made, so cells made for the other case cannot be used
  // again.
  if (PlainRows::HearsClicks(delegate.get()) != PlainRows::HearsClicks(newDelegate.get())) {
    for (const Row& row : rows) PutAway(row);
    rows.clear();
    for (const Row& row : std::exchange(pool, {})) {
      if (row.cell) row.cell->Destroy();
    }
  }
  owner = newOwner;
  delegate = std::move(newDelegate);
  ReloadData();
}

void UITableView::ReloadData() {
  if (!delegate || !owner) return;
  // Put in front and left visible, so that TakeCell finds them first and a cell used again is not
  // switched off and on.
  returned.insert(returned.begin(), rows.begin(), rows.end());
  rows.clear();
  const bool isTurned = count > 0 && content->Get<Content>()->IsTurned();
  // Read before Measure, which clears the ends it is found by.
  const int first = isTurned ? content->Get<Content>()->FirstRow() : 0;
  Measure();
  content->LayoutChanged();
  if (emptyCell) emptyCell->SetActive(count <= 0);
  if (!IsDragging()) KeepInside();
  if (first > 0) ScrollToRow(first, 1);  // who turns the phone goes on where he was
  ShowRows();
  for (const Row& row : std::exchange(returned, {})) PutAway(row);
}

void UITableView::RefreshElements() {
  auto source = delegate;  // may be replaced by what it does
  for (const Row& one : std::vector(rows)) {
    // Filling one row may bind, reload or destroy; what is left of the copy then no longer fits
    // the list.
    if (!owner || !one.cell || source != delegate || one.index >= count) return;
    Guard(owner->TypeName(), "a row", [&] { RefreshCell(one.index, *one.cell); });
  }
}

void UITableView::RefreshCell(int index, Node& cell) {
  auto source = delegate;  // may be replaced by what it does
  const auto [section, row] = SectionAndRow(index);
  if (Utility::Renew(subjects[&cell], source->SubjectOfRow(section, row))) MeansAnother(&cell);
  source->RefreshCellForRow(section, row, cell);
}

void UITableView::Resized() {
  if (!delegate || ViewArea().Size() == measuredSize) return;
  ReloadData();
}

void UITableView::LateUpdate() {
  if (mostRows < count && Time().frame != lastFrame) {
    mostRows += 2;
    ShowRows();
  }
  if (mostRows >= count) mostRows = INT_MAX;
  ScrollRectEx::LateUpdate();
}

// --- rows

void UITableView::ShowRows() {
  if (!delegate || !owner) return;
  auto [first, last] = GetRefreshIndexRange();
  // If filling a cell leads to another ShowRows, that one has done the work for a newer range, and
  // this loop ends.
  int change = ++changes;
  std::vector<Row> leaving;
  std::erase_if(rows, [&, first = first, last = last](const Row& row) {
    bool leaves = row.index < first || row.index >= last;
    if (leaves) leaving.push_back(row);
    return leaves;
  });
  // Before the new rows are shown, so they can take these cells. `rows` no longer holds them,
  // whatever a cell does when it is switched off.
  for (const Row& row : leaving) PutAway(row);
  for (int i = first; i < last && change == changes; i++) {
    if (!std::ranges::binary_search(rows, i, {}, &Row::index)) ShowRow(i);
  }
}

void UITableView::ShowRow(int index) {
  auto source = delegate;  // may be replaced while the cell comes in
  Guard(owner->TypeName(), "a row", [&] {
    const int kind = GetRowPrefabIndex(index);
    Node* cell = TakeCell(kind);
    // In order of index, as the binary search in ShowRows needs it, and before the cell is
    // switched on, so that it already has its place.
    rows.insert(std::ranges::lower_bound(rows, index, {}, &Row::index), {index, kind, cell});
    if (isReverseOrder) cell->SetSiblingIndex(0);
    content->LayoutChanged();
    cell->SetActive(true);
    if (source == delegate) RefreshCell(index, *cell);
  });
}

Node* UITableView::TakeCell(int kind) {
  auto take = [&](std::vector<Row>& from, auto found) {
    Node* cell = found->cell.Get();
    from.erase(found);
    return cell;
  };
  auto fits = [&](const Row& row) { return row.kind == kind && row.cell; };
  // First a cell that is still visible, then the one hidden last, and a new one if neither is of
  // this kind.
  auto seen = std::ranges::find_if(returned, fits);
  if (seen != returned.end()) return take(returned, seen);
  auto hidden = std::ranges::find_if(pool.rbegin(), pool.rend(), fits);
  if (hidden != pool.rend()) return take(pool, std::prev(hidden.base()));

  Node* cell = At(prefabs, kind)->Clone(content.Get(), false);
  if (!PlainRows::HearsClicks(delegate.get())) return cell;
  // Bound to the cell and not to an index, since the cell may serve other rows later; ClickRow
  // looks up which one it is.
  auto click = [this, cell] { ClickRow(cell); };
  if (auto* button = cell->Get<Button>()) {
    button->onClick.Add(this, click);
  } else if (auto* area = dynamic_cast<PlainRows*>(delegate.get()) ? nullptr : cell->Get<TouchArea>()) {
    area->onClick.Add(this, click);
  }
  return cell;
}

void UITableView::PutAway(const Row& row) {
  if (row.cell) row.cell->SetActive(false);
  pool.push_back(row);
}

void UITableView::ClickRow(const Node* cell) {
  auto clicked = std::ranges::find(rows, cell, [](const Row& row) { return row.cell.Get(); });
  auto source = delegate;
  if (clicked == rows.end() || !owner) return;
  const auto [section, row] = SectionAndRow(clicked->index);
  source->RowClicked(section, row);
}

// --- measures

void UITableView::Measure() {
  measuredSize = ViewArea().Size();
  content->Get<Content>()->columns = columns;
  count = 0;
  ends.clear();
  firstRows.clear();
  std::vector<float> ofTemplates(prefabs.size());
  Guard(owner->TypeName(), "the heights of rows", [&] {
    int wanted = 0;
    for (int section = 0; section < delegate->NumberOfSections(); section++) {
      firstRows.push_back(wanted);
      wanted += std::max(delegate->NumberOfRowsInSection(section), 0);
    }
    // Only what was measured counts: the list ends before a row that fails.
    for (; count < wanted; count++) {
      float height = HeightOf(count, ofTemplates);
      // At least 1: of rows without a height all would be seen, and exist.
      if (count % columns == 0) ends.push_back(BeginOf(ends.size()) + 1);
      // A line is as high as its highest row: with two columns, heights of 50 and 80 make one line
      // of 80.
      ends.back() = std::max(ends.back(), BeginOf(ends.size() - 1) + height);
    }
  });
}

float UITableView::HeightOf(int row, std::vector<float>& ofTemplates) const {
  const auto [section, place] = SectionAndRow(row);
  int kind = delegate->PrefabIndexForRow(section, place);
  float& own = At(ofTemplates, kind);
  if (own == 0) {
    Node& cell = *prefabs[size_t(kind)];
    own = rowHeight > 0 ? float(rowHeight)
                        : (IsVertical() ? cell.WishedHeight(WidthOf(cell)) : cell.WishedWidth()).preferred;
  }
  // The delegate can make a row higher than its template, but not lower: 80 and 0 give 80, 80 and
  // 120 give 120.
  return std::max(own, delegate->GetHeightForRow(section, place));
}

std::pair<int, int> UITableView::SectionAndRow(int index) const {
  // Finds the last section that begins at or before the index, so empty ones are passed over: with
  // 0, 3, 3 index 3 is row 0 of section 2. Needs an index from 0 and at least one section.
  auto section = std::prev(std::ranges::upper_bound(firstRows, index));
  return {int(section - firstRows.begin()), index - *section};
}

int UITableView::GetSectionByIndex(int index) const {
  return index >= 0 && index < count ? SectionAndRow(index).first : -1;
}

int UITableView::GetRowInSection(int index) const {
  return index >= 0 && index < count ? SectionAndRow(index).second : -1;
}

int UITableView::GetRowPrefabIndex(int index) const {
  if (index < 0 || index >= count) return -1;
  const auto [section, row] = SectionAndRow(index);
  return delegate->PrefabIndexForRow(section, row);
}

Node* UITableView::GetRowPrefab(int index) const {
  const int kind = GetRowPrefabIndex(index);
  return kind < 0 ? nullptr : At(prefabs, kind).Get();
}

std::vector<Node*> UITableView::GetRowPrefabPool(int index) const {
  std::vector<Node*> cells;
  for (const Row& row : pool) {
    if (row.cell && row.kind == GetRowPrefabIndex(index)) cells.push_back(row.cell.Get());
  }
  return cells;
}

int UITableView::IndexOf(int section, int row) const {
  if (row < 0 || section < 0 || section >= int(firstRows.size())) return -1;
  const int index = firstRows[size_t(section)] + row;
  // A row past the end of its section would land in a later one: with 0 and 3, row 3 of section 0
  // is index 3, which belongs to section 1, so the answer is -1.
  return GetSectionByIndex(index) == section ? index : -1;
}

float UITableView::GetRowHeight(int index) const {
  if (index < 0 || index >= count) return 0;
  const size_t line = size_t(index / columns);
  return ends[line] - BeginOf(line);
}

float UITableView::GetRowOffset(int index) const {
  return index < 0 || index >= count ? 0 : BeginOf(size_t(index / columns)) - float(paddingTop);
}

// One that stands alone and is made higher than the others has all the width, too.
static int ColumnsFor(const UITableView& list, int count) {
  return count == 1 && list.rowHeight > 0 ? 1 : list.columns;
}

float UITableView::WidthOf(const Node& cell) const {
  float own = Across(cell.WantedSize());
  // n columns have n - 1 gaps between them: 320 with a gap of 20 gives two of (320 + 20) / 2 - 20
  // = 150.
  return own != Auto ? own : (WidthForRows() + Across(gap)) / float(ColumnsFor(*this, count)) - Across(gap);
}

Rect UITableView::PlaceOf(const Row& row) const {
  size_t line = size_t(row.index / columns);
  float begin = BeginOf(line), height = ends[line] - begin;
  if (const float own = Along(row.cell->WantedSize()); !expandSize && own != Auto) {
    if (reverseScroll) begin += height - own;
    height = own;
  }
  float width = WidthOf(*row.cell), step = width + Across(gap);
  // What the columns leave free is halved, so they stand in the middle: two of 100 with a gap of
  // 20 in 320 begin at 50 and 170, behind the padding.
  float side = float(paddingLeft) + (WidthForRows() - step * float(ColumnsFor(*this, count)) + Across(gap)) / 2 +
               step * float(row.index % columns);
  Rect area = content->LaidRect();
  switch (direction) {
    case Direction::TOP_TO_BOTTOM:
      return {area.x + side, area.Max().y - begin - height, width, height};
    case Direction::BOTTOM_TO_TOP:
      return {area.x + side, area.y + begin, width, height};
    case Direction::LEFT_TO_RIGHT:
      return {area.x + begin, area.Max().y - side - width, height, width};
    case Direction::RIGHT_TO_LEFT:
      return {area.Max().x - begin - height, area.Max().y - side - width, height, width};
  }
  return {};
}

std::pair<int, int> UITableView::GetRefreshIndexRange() const {
  if (!reuseCells) return {0, std::min(count, mostRows)};
  const Node* around = content->Parent()->Parent();  // a mask that may show a little more than the view
  float view = Along(ViewArea().Size());
  float more = around && around->Get<Mask>() ? std::max(Along(around->Size()) - view, 0.0f) / 2 : 0;
  float from = Offset() - more, to = Offset() + view + more;
  auto first = std::ranges::upper_bound(ends, from) - ends.begin();
  auto last = std::ranges::upper_bound(ends, to - Along(gap)) - ends.begin() + 1;
  return {int(first) * columns, std::min(int(last) * columns, count)};
}

// --- scrolling

float UITableView::Offset() const {
  // 0 at the beginning of the list, growing towards its end, and negative while it is pulled back
  // beyond the beginning. y points up.
  Rect area = ContentArea(), view = ViewArea();
  switch (direction) {
    case Direction::TOP_TO_BOTTOM:
      return area.Max().y - view.Max().y;
    case Direction::BOTTOM_TO_TOP:
      return view.y - area.y;
    case Direction::LEFT_TO_RIGHT:
      return view.x - area.x;
    case Direction::RIGHT_TO_LEFT:
      return area.Max().x - view.Max().x;
  }
  return 0;
}

void UITableView::ScrollsToIndex(int row, float pivot) {
  if (row >= 0 && row < count) ScrollToRow(row, pivot);
}

void UITableView::ScrollsTo(int section, int row) {
  if (row < 0) return ScrollsToTop();
  const int index = IndexOf(section, row);
  if (index < 0) return;
  const float begin = GetRowOffset(index), paddings = Length() - TotalRowsHeight();
  ScrollToOffset(reverseScroll ? begin + GetRowHeight(index) + paddings - Along(ViewArea().Size()) : begin);
}

void UITableView::ScrollToRow(int row, float pivot) {
  if (!delegate) return;
  if (row >= count) return ScrollToOffset(Length());
  // `pivot` 1 brings the row to the start of the view, 0 to its far end: at 0.5 a row at 1000 in a
  // view of 400 gives 800 without padding.
  ScrollToOffset(BeginOf(size_t(row / columns)) - 2 * float(paddingTop) - (1 - pivot) * Along(ViewArea().Size()));
}

void UITableView::ScrollToOffset(float wanted) {
  if (!delegate || !IsActive()) return;
  Stop();
  const float most = Length() - Along(ViewArea().Size());
  if (most <= 0) return;
  float by = std::clamp(wanted, 0.0f, most) - Offset();
  // Their offset grows while the content moves down or left, against the axis.
  bool isBackwards = direction == Direction::BOTTOM_TO_TOP || direction == Direction::LEFT_TO_RIGHT;
  if (isBackwards) by = -by;
  MoveContent(IsVertical() ? Vec2{0, by} : Vec2{by, 0});
}

bool UITableView::IsScrolling() const {
  // True while more than 60 remains to the end, whether or not it moves: length 1000, view 400 and
  // offset 500 leave 100. A list pulled back beyond its beginning counts as at 0.
  return delegate && Length() - Along(ViewArea().Size()) - std::max(Offset(), 0.0f) > awayFromEnd;
}
