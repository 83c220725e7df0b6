#pragma once
#include "ui/lists/UITabBar.h"
#include "ui/lists/UITableView.h"

// The stats of one family, and how many levels a tap buys. A button that is held gathers more of these.
class StatTable : public EventBehaviour {
  FIELDS(EventBehaviour, family, upgradeValues, tabCounts, tableStats)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_UNIT_UPDATED)
 public:
  int family = 0;                  // a StatFamily
  std::vector<int> upgradeValues;  // of each tab; below 0: as many as can be paid

  void Refresh() override;
  void Created() override;
  void Activated() override;

 private:
  friend class Popup_Stats_Cell;
  bool IsBusy() const override;  // else what a press has gathered would go

  Ref<UITabBar> tabCounts;
  Ref<UITableView> tableStats;
  bool isHeld = false;
};
