#pragma once
// Nothing in the game calls ScrollsTo yet.
#include "ui/lists/UITableView.h"

// A list of sections, one after the other. Each has its own template, in their order; `headerCell` is not one of them,
// and stands once before all.
class UIMultiSectionTableView : public UITableView, public UIAdvancedTableViewDelegate {
  FIELDS(UITableView, headerCell)
 public:
  Maybe<Node> headerCell;  // the last child of the content

  struct Sections {
    std::function<int(int section)> rows;
    std::function<void(int section, int row, Node& cell)> fill;
    std::function<void(int section, int row)> click = {};
    std::function<float(int section, int row)> height = {};  // at least that of its template
  };
  void Initialize(Component* owner, Sections sections);

  int NumberOfSections() const { return int(cellTemplates.size()) - (headerCell ? 1 : 0); }
  void ScrollsTo(int section, int row);  // to the middle of the view; nothing moves for a row that there is not

 private:
  struct Place {
    int section, row;  // the header is a section of its own, behind the last one
  };
  Place PlaceOfRow(int index) const;
  bool IsHeader(Place place) const { return place.section == NumberOfSections(); }

  int NumberOfRows() override;
  int PrefabIndexForRow(int index) override { return PlaceOfRow(index).section; }
  float GetHeightForRow(int index) override;
  void RefreshCellForRow(int index, Node& cell) override;
  void RowClicked(int index) override;

  Ref<Component> source;  // whose functions these are
  Sections sections;
  std::vector<int> firstRows;  // of each section, and behind the last
};
