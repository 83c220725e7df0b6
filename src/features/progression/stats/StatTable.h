#pragma once
#include "ui/lists/UITabBar.h"
#include "ui/lists/UITableView.h"

class Particles;
struct ResourceItem;

// The stats of one family, and how many levels a tap buys. A button that is held gathers more of these, and so does one
// that is tapped while an answer is out.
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

  struct Tap {
    const ResourceItem* stat;
    Ref<Particles> glitter;
  };
  bool IsBuying() const;
  int CountTaps(const ResourceItem& stat) const;
  void Raise(const ResourceItem& stat, int level, int count);
  void HandleRaised(bool hasWorked);

  int Unit() const { return Utility::GetSafe(upgradeValues, tabCounts->Selected()); }
  void KeepPlaces(std::vector<const ResourceItem*>& rows);

  Ref<UITabBar> tabCounts;
  Ref<UITableView> tableStats;
  std::vector<const ResourceItem*> shown;  // since the table opened
  std::vector<Tap> taps;                   // that are not bought yet
  bool isHeld = false, isBuying = false;
};
