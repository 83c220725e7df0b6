#pragma once
#include "engine/controls/ScrollRectEx.h"
#include "ui/lists/UITabBar.h"

// Pages beside each other. The player swipes from one to the next, or taps the tabs of a bar, which keeps the
// selection: tabs->Select(2) goes to page 2, and tabs->onChanged tells of each change.
class TabView : public ScrollRectEx {
  FIELDS(ScrollRectEx, tabs)
 public:
  TabView() { horizontal = true, vertical = false; }

  Maybe<UITabBar> tabs;

  // Only these pages exist for the player, who is taken to the bar's default one, or the nearest. The other tabs are
  // locked.
  void SetReachable(int first, int last);
  void SetLocked(bool on);  // meanwhile neither a swipe, a tab nor code turns the page

  void Created() override;
  void Started() override { ShowPage(float(tabs->Selected())); }
  void LateUpdate() override;
  void OnBeginDrag(const Touch& touch) override;
  void OnEndDrag(const Touch& touch) override;

 private:
  void PlacePages();
  void ShowPage(float page);
  float PageNow() const { return float(first) + Position().x * float(last - first); }

  std::vector<Ref<Node>> pages;  // the children of the content
  int first = 0, last = 0;
  float pageThen = 0;  // when the drag began
  double draggedSince = 0;
};
