#pragma once
#include "engine/object/Event.h"
#include "ui/lists/UITabBar.h"
#include "ui/lists/UITableView.h"

// The stats of one family, and how many levels a tap buys. A button that is held gathers more of these.
class StatTable : public Component {
  FIELDS(Component, family, upgradeValues, tabCounts, tableStats)
 public:
  int family = 0;                  // a StatFamily
  std::vector<int> upgradeValues;  // of each tab; below 0: as many as can be paid
  Event<> bought;                  // or perhaps so, when the reply was lost

  void Refresh();  // not while a button is held or a reply awaited, but after that

  void Created() override;

 private:
  friend class Popup_Stats_Cell;
  void EndHold();
  std::function<void(bool)> BeginPurchase();  // gives what ends it

  Ref<UITabBar> tabCounts;
  Ref<UITableView> tableStats;
  bool isHeld = false, isBuying = false;
};
