#pragma once
#include "engine/controls/ScrollRectEx.h"
#include "ui/lists/UITabBar_Old.h"

// Pages beside each other. The player swipes from one to the next, or taps the tabs of a bar, which keeps the
// selection.
class TabView : public ScrollRectEx {
  FIELDS(ScrollRectEx, tabs, onChanged)
 public:
  TabView() { horizontal = true, vertical = false; }

  Maybe<UITabBar_Old> tabs;
  Event<> onChanged;  // after each selection, also of the same page

  int Selected() const { return tabs->Selected(); }
  void Move(int index);  // nothing happens when the player may not go there
  void MoveNext() { Move(std::min(Selected() + 1, int(pages.size()) - 1)); }
  void MovePrev() { Move(std::max(Selected() - 1, 0)); }
  void OnItemChanged(bool animated);      // draws the tabs and tells all; the page, too, when it is `animated`
  int FindNearest(float position) const;  // the page there; 0 is the first one that can be reached, 1 the last

  // Which pages there are for the player: -1 all, 1 only the one in the middle of five, 2 that one and the one before.
  // He is taken to it; the other tabs are locked.
  int LockMode() const { return lockMode; }
  void SetLockMode(int mode);
  void Refresh();  // shows the pages that there are now
  bool IsLocked() const { return isLocked; }
  void SetLocked(bool on);  // meanwhile neither a swipe, a tab nor code turns the page

  void Created() override;
  void Started() override { ShowPage(float(tabs->Selected())); }
  void LateUpdate() override;
  void OnBeginDrag(const Touch& touch) override;
  void OnEndDrag(const Touch& touch) override;

 private:
  void PlacePages();
  void ShowPage(float page);

  std::vector<Ref<Node>> pages;  // the children of the content
  bool isLocked = false;
  int lockMode = -1;
  int first = 0, last = 0;
  float positionThen = 0;  // when the drag began
  double draggedSince = 0;
};
