#pragma once
#include "ui/lists/TabRow.h"

// A tab bar that is not seen while there is nothing to choose.
class UITabBar : public TabRow {
  FIELDS(TabRow, defaultIndex, isStorable, saveKey, onTabSelected)
 public:
  int defaultIndex = 0;
  bool isStorable = false;  // the selection is kept from run to run
  std::string saveKey;
  Event<int> onTabSelected;

  int SelectedIndex() { return SelectedTab(); }
  Maybe<UITabElement> CurrentToggle() { return GetTab(SelectedTab()); }
  void OnSelectTab(int index, TabSelection how);  // nothing happens when there is no such tab
  void OnClick(int index) override { OnSelectTab(index, {.bMoveWithTween = true}); }
  void RefreshTab() { OnSelectTab(SelectedTab(), {}); }
  void ResetTab();  // selects the stored tab, else the default one

  // As many tabs as `count`, made from the first one. Another number selects anew, and so does `forceReset`.
  void AllocateTabs(int count, bool forceReset = false) { GetRecycleTabs(count, forceReset, {}); }
  void GetRecycleTabs(int count, bool forceReset, const FillTab& fill) {
    if (Recycle(count, fill) || forceReset) ResetTab();
  }

  std::string GetGamePrefsKey(std::string_view key) const { return std::string(key) + "_" + saveKey; }
  std::string UI_TAB_INDEX_PREFS_KEY() const { return GetGamePrefsKey("UI_Tab_Index"); }

  void Started() override {
    if (!WasSelected()) ResetTab();
  }

 private:
  int DefaultTab() const override { return defaultIndex; }
  std::string PrefsKey() const override { return isStorable && !saveKey.empty() ? UI_TAB_INDEX_PREFS_KEY() : ""; }
};
