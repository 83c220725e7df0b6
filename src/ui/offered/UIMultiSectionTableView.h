#pragma once
#include "ui/lists/UITableView.h"

// A list of sections, one after the other. Each has its own template, in their order; `headerCell` is not one of them,
// and stands once before all.
class UIMultiSectionTableView : public UITableView, public UIAdvancedTableViewDelegate {
  FIELDS(UITableView, headerCell)
 public:
  Maybe<Node> headerCell;  // the last child of the content

  using RowCountDelegate = std::function<int(int section)>;
  using ItemDelegate = std::function<void(int section, int row, Node& cell)>;
  using OnClickDelegate = std::function<void(int section, int row)>;
  using OnLayoutDelegate = std::function<float(int section, int row)>;  // a height, at least that of the template
  void Initialize(Component* owner, RowCountDelegate rows, ItemDelegate fill, OnClickDelegate click = {},
                  OnLayoutDelegate height = {});

  int Sections() const { return int(prefabs.size()) - Headers(); }

  // The header is no row.
  int TotalRows() const { return std::max(Count() - Headers(), 0); }
  int GetSectionByIndex(int index) const {
    return std::max(UITableView::GetSectionByIndex(WithHeader(index)) - Headers(), -1);
  }
  int GetRowInSection(int index) const { return UITableView::GetRowInSection(WithHeader(index)); }
  int GetRowPrefabIndex(int index) const { return UITableView::GetRowPrefabIndex(WithHeader(index)); }
  Node* GetRowPrefab(int index) const { return UITableView::GetRowPrefab(WithHeader(index)); }
  std::vector<Node*> GetRowPrefabPool(int index) const { return UITableView::GetRowPrefabPool(WithHeader(index)); }
  float GetRowHeight(int index) const { return UITableView::GetRowHeight(WithHeader(index)); }
  float GetRowHeight(int section, int row) const { return UITableView::GetRowHeight(section + Headers(), row); }
  // These two count from the beginning of the content.
  float GetRowOffset(int index) const {
    return GetRowInSection(index) < 0 ? 0 : UITableView::GetRowOffset(WithHeader(index)) + float(paddingTop);
  }
  float TotalRowsHeight() const { return Count() > 0 ? UITableView::TotalRowsHeight() + float(paddingTop) : 0; }
  void ScrollsTo(int section, int row);  // to the middle of the view; nothing moves for a row that there is not

 private:
  int Headers() const { return headerCell ? 1 : 0; }  // which come first, as a section of their own
  int WithHeader(int index) const { return index < 0 ? -1 : index + Headers(); }

  int NumberOfSections() override { return Headers() + Sections(); }
  int NumberOfRowsInSection(int section) override;
  int PrefabIndexForRow(int section, int row) override {
    return section < Headers() ? Sections() : section - Headers();
  }
  float GetHeightForRow(int section, int row) override;
  void RefreshCellForRow(int section, int row, Node& cell) override;
  void RowClicked(int section, int row) override;

  Ref<Component> source;  // whose functions these are
  Ref<Node> header;       // that shows
  RowCountDelegate rowCount;
  ItemDelegate item;
  OnClickDelegate onClick;
  OnLayoutDelegate onLayout;
};
