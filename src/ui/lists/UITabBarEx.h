#pragma once
#include "ui/lists/TabRow.h"

// A tab bar that tells which tab was selected, and whose selection may be refused.
class UITabBarEx : public TabRow {
  FIELDS(TabRow, defaultTabIndex, saveElementIndex, saveKey, onTabSelected)
 public:
  int defaultTabIndex = 0;
  bool saveElementIndex = false;  // from run to run
  std::string saveKey;
  Event<int> onTabSelected;

  int SelectedTabIndex() { return SelectedTab(); }
  void SetSelectedTabIndex(TabKey tab) {
    if (IndexOf(tab) != SelectedTab()) OnSelectTab(tab, {.bMoveWithTween = true});
  }
  void OnSelectTab(TabKey tab, TabSelection how);  // nothing happens when there is no such tab
  void OnClick(int index) override { OnSelectTab(index, {.bMoveWithTween = true}); }
  void RefreshTab() { OnSelectTab(SelectedTab(), {}); }
  void Reset();  // selects the stored tab, else the default one; locks stay

  Maybe<UITabElement> GetTabElement(int index) { return GetTab(index); }
  Maybe<UITabElement> GetCurrentTabElement() { return GetTab(SelectedTab()); }
  void RefreshBadge(TabKey tab, bool active) { GetTab(tab)->SetBadgeActive(active); }

  // As many tabs as `count`, made from the first one. Another number selects anew.
  void AllocateTabs(int count) { GetRecycleTabs(count, {}); }
  void GetRecycleTabs(int count, const FillTab& fill) {
    if (Recycle(count, fill)) Reset();
  }

 private:
  int DefaultTab() const override { return defaultTabIndex; }
  std::string PrefsKey() const override { return saveElementIndex ? saveKey : ""; }
};
