/*
 * Maps the flat row numbers of the list to pairs of section and row, and passes them on to the
 * functions of `sections`. NumberOfRows builds `firstRows`, on which PlaceOfRow and ScrollsTo
 * rely, so it has to run before them whenever the counts change.
 */
#include "ui/lists/UIMultiSectionTableView.h"

#include <algorithm>

REGISTER(UIMultiSectionTableView)

void UIMultiSectionTableView::Initialize(Component* owner, Sections given) {
  source = owner;
  sections = std::move(given);
  UITableView::Initialize(this);
}

void UIMultiSectionTableView::ScrollsTo(int section, int row) {
  if (section < 0 || section + 1 >= int(firstRows.size()) || row < 0) return;
  int first = At(firstRows, section);
  if (row < At(firstRows, section + 1) - first) ScrollsToIndex(first + row, 0.5f);
}

UIMultiSectionTableView::Place UIMultiSectionTableView::PlaceOfRow(int index) const {
  // With a header and sections of 3 and 2 rows `firstRows` is 1, 4, 6: row 4 is the first of
  // section 1, and row 0 lies before them all and is the header.
  int section = int(std::ranges::upper_bound(firstRows, index) - firstRows.begin()) - 1;
  return section < 0 ? Place{NumberOfSections(), 0} : Place{section, index - At(firstRows, section)};
}

int UIMultiSectionTableView::NumberOfRows() {
  firstRows = {headerCell ? 1 : 0};
  for (int section = 0; source && section < NumberOfSections(); section++) {
    firstRows.push_back(firstRows.back() + std::max(sections.rows(section), 0));
  }
  return firstRows.back();
}

float UIMultiSectionTableView::GetHeightForRow(int index) {
  Place place = PlaceOfRow(index);
  return sections.height && !IsHeader(place) ? sections.height(place.section, place.row) : 0;
}

void UIMultiSectionTableView::RefreshCellForRow(int index, Node& cell) {
  Place place = PlaceOfRow(index);
  auto fill = sections.fill;  // may be replaced by what it does
  if (source && !IsHeader(place)) fill(place.section, place.row, cell);
}

void UIMultiSectionTableView::RowClicked(int index) {
  Place place = PlaceOfRow(index);
  auto click = sections.click;
  if (source && click && !IsHeader(place)) click(place.section, place.row);
}
