#pragma once
#include <set>

#include "core/EventBehaviour.h"
#include "rules/StatGrowth.h"
#include "ui/lists/UITabBar_Old.h"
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
  // Else what a press has gathered would go before it is bought.
  bool IsBusy() const override { return held > 0 || !awaited.empty(); }
  void KeepPlaces(StatList& rows);

  Ref<UITabBar_Old> tabCounts;
  Ref<UITableView> tableStats;
  StatList shown;         // since the table opened
  std::set<int> awaited;  // stats whose purchase has no answer yet
  int held = 0;           // buttons, each by a finger of its own
};
