/*
 * Builds a list of sections on UITableView by acting as its delegate and passing the questions on
 * to the functions given to Initialize. Callers count sections without the header; inside, a
 * header is section 0 with one row, so section numbers shift by Headers() on the way in and out.
 */
#include "ui/offered/UIMultiSectionTableView.h"

REGISTER(UIMultiSectionTableView)

void UIMultiSectionTableView::Initialize(Component* owner, RowCountDelegate rows, ItemDelegate fill,
                                         OnClickDelegate click, OnLayoutDelegate height) {
  source = owner;
  rowCount = std::move(rows);
  item = std::move(fill);
  onClick = std::move(click);
  onLayout = std::move(height);
  // Comes last, so that whatever the base asks finds the new functions in place.
  UITableView::Initialize(this);
}

void UIMultiSectionTableView::ScrollsTo(int section, int row) {
  // A negative section is refused before the shift, as -1 plus one header would point at the
  // header itself.
  const int index = section < 0 ? -1 : IndexOf(section + Headers(), row);
  if (index < 0) return;
  const float beside = GetRowHeight(section, row) / 2 + float(paddingTop);  // from its middle, as ScrollsToIndex counts
  const Vec2 speed = Velocity();
  ScrollsToIndex(index, 0.5f + Ratio(beside, ViewArea().height));
  SetVelocity(speed);  // it glides on
}

int UIMultiSectionTableView::NumberOfRowsInSection(int section) {
  // Without an owner or a fill function even the header has no row.
  if (!source || !item) return 0;
  return section < Headers() ? 1 : rowCount(section - Headers());
}

float UIMultiSectionTableView::GetHeightForRow(int section, int row) {
  return onLayout && section >= Headers() ? onLayout(section - Headers(), row) : 0;
}

void UIMultiSectionTableView::RefreshCellForRow(int section, int row, Node& cell) {
  auto fill = item;  // may be replaced by what it does
  if (section < Headers()) header = &cell;
  if (source && section >= Headers()) fill(section - Headers(), row, cell);
  if (header) header->SetSiblingIndex(-1);  // above the rows
}

void UIMultiSectionTableView::RowClicked(int section, int row) {
  // Copied, as in RefreshCellForRow, because the handler may call Initialize and replace the
  // function while it runs.
  auto click = onClick;
  if (source && click && section >= Headers()) click(section - Headers(), row);
}
