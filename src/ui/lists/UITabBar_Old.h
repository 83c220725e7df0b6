#pragma once
#include "ui/lists/TabRow.h"

// The tab bar of most screens:
//
//   <Tabs name="Bar"><Tab value="LIST" text="Friends"/><Tab value="FIND" text="Find"/></Tabs>
//
//   bar->onChanged.Set(this, [this] { Redraw(); });
//   if (bar->Value<FriendsTab>() == FriendsTab::LIST) ...     // or by its place: bar->Selected()
class UITabBar_Old : public TabRow {
  FIELDS(TabRow, awake, defaultSet, saveSelected, saveSelectedKey, onChanged)
 public:
  UITabBar_Old() { tabHandleMoveDuration = 0.234f, tabHandleMoveEase = Ease::OutQuad; }

  bool awake = true;  // else its tabs and pages stay as they are until Reset
  int defaultSet = 0;
  bool saveSelected = false;  // from run to run
  std::string saveSelectedKey;

  // After each selection, by the player or by code. A listener may select another tab, or the one before.
  Event<> onChanged;

  int Selected() { return SelectedTab(); }
  int PrevSelected() const { return prevSelected; }
  void SetSelected(TabKey tab) { OnClick(IndexOf(tab)); }  // the nearest there is; a locked one refuses as if tapped
  void OnClick(int index) override;
  void Created() override {
    if (awake) TabRow::Created();
  }
  bool SelectSilently(TabKey tab) { return Select(Nearest(IndexOf(tab)), true); }  // false when it was refused
  void Reset(bool withoutSelect = false);  // selects the stored tab, else the default one

  // As many tabs as `count`, made from the first one. Fill them, then Reset.
  void AllocateTabs(int count) { Recycle(count, {}); }
  void GetRecycleTabs(int count, const FillTab& fill) { Recycle(count, fill); }

  Node* TraSelectedEmphasis() const { return rtTabHandle.Get(); }
  Node* GetTargetButton(int index) { return GetTab(index)->node; }
  void BadgeActive(TabKey tab, bool isActive) { GetTab(tab)->SetBadgeActive(isActive); }
  // From now on a tap on it calls back in place of selecting it, and nobody else.
  void SetLocked(Component* owner, TabKey tab, std::function<void()> callback);

 private:
  int DefaultTab() const override { return defaultSet; }
  std::string PrefsKey() const override { return saveSelected ? saveSelectedKey : ""; }
  bool TellsPages() const override { return true; }
};
