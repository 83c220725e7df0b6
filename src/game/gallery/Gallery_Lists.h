#pragma once
#include "engine/elements/Label.h"
#include "game/gallery/GalleryPage.h"
#include "ui/lists/UITableView.h"

// Every kind of list, with sample rows.
class Gallery_Lists : public GalleryPage, public UIAdvancedTableViewDelegate {
  FIELDS(GalleryPage, tableMail, tableItems, tableChat, tableLevels, tableFromRight, tableFromBottom, txtMeasure)
 public:
  Ref<UITableView> tableMail, tableItems, tableChat, tableLevels, tableFromRight, tableFromBottom;
  Ref<Label> txtMeasure;  // as wide as the words of a chat line

  void Started() override;

  // The chat
  int NumberOfRowsInSection(int section) override;
  int PrefabIndexForRow(int section, int row) override;
  float GetHeightForRow(int section, int row) override;
  void RefreshCellForRow(int section, int row, Node& cell) override;
  void RowClicked(int section, int row) override;

 private:
  void ShowMail(int row, Node& cell);
  void ShowItem(int item, Node& cell);
  void ShowLevel(int level, Node& cell);
};
