#pragma once
// The third tab of the bag: the recipes by group, and on a last tab the weapons under review.
#include "engine/frame/Routine.h"
#include "features/inventory/craft/RecipeRules.h"
#include "ui/lists/UITabBar.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"

class Tab_Inventory_Craft : public Component, public UIAdvancedTableViewDelegate {
  FIELDS(Component, tabBar, tabBarContents, tableContents, objContents, goUnderReview, tableUnderReview, btnReceiveAll)
  ACTIONS(OnReceiveAll)
 public:
  static bool HasNew() { return !GetItemsUnderReview().empty(); }

  void Show(int tab, std::optional<int> unfoldedRow = {});
  void Refresh();

  void Created() override;
  void Activated() override;

 private:
  void ListGroups(std::vector<Recipes> offered);
  void OnTab();
  void OnSubTab();
  int NumberOfRowsInSection(int section) override { return int(rows.size()); }
  int PrefabIndexForRow(int section, int row) override { return At(rows, row).index < 0; }
  void RefreshCellForRow(int section, int row, Node& cell) override;
  void RowClicked(int section, int row) override;
  void RefreshUnderReview();
  void OnReceiveAll();

  Ref<UITabBar_Old> tabBar;
  Ref<UITabBar> tabBarContents;
  Ref<UITableView> tableContents, tableUnderReview;
  Ref<Node> objContents, goUnderReview;
  Ref<AnimatedButton> btnReceiveAll;

  std::vector<Recipes> groups, subGroups;
  Recipes items;         // of the chosen sub-group
  int selectedRow = -1;  // which of them is unfolded
  std::vector<RecipeRow> rows;
  ItemList underReview;
  RoutineHandle receiving;
};
