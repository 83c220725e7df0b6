#pragma once
#include "engine/controls/Button.h"
#include "engine/controls/ScrollRectEx.h"

// Pages beside each other. The player swipes from one to the next, or taps the button of one.
class TabView : public ScrollRectEx {
  FIELDS(ScrollRectEx, tabs, buttons, fakes, slider, onChanged, defaultSet)
 public:
  TabView() { horizontal = true, vertical = false; }

  std::vector<Ref<Node>> tabs;       // the pages; default: the children of the content
  std::vector<Ref<Button>> buttons;  // one a page, with its "Icon" and "Lock"; the selected one is off, and wider
  std::vector<Ref<Node>> fakes;      // as large as the buttons
  Maybe<Node> slider;                // moves under the selected button; floats where the first one begins
  Event<> onChanged;                 // after each selection, also of the same page
  int defaultSet = 0;

  int Selected() const { return selected; }
  void SetSelected(int index) { Move(index); }
  void Move(int index);  // nothing happens when the player may not go there
  void MoveNext() { Move(std::min(selected + 1, int(tabs.size()) - 1)); }
  void MovePrev() { Move(std::max(selected - 1, 0)); }
  void OnItemChanged(bool animated);      // tells all and draws the buttons; tells the page, too, when it is `animated`
  int FindNearest(float position) const;  // the page there; 0 is the first one that can be reached, 1 the last

  // Which pages there are for the player: -1 all, 1 only the one in the middle of five, 2 that one and the one before.
  // He is taken to it; the other buttons are locked. Any other number gives all, and leaves him where he is.
  int LockMode() const { return lockMode; }
  void SetLockMode(int mode);
  void Refresh();  // shows the pages that there are now
  bool IsLocked() const { return isLocked; }
  void SetLocked(bool on);  // meanwhile neither a swipe, a button nor code turns the page

  void Created() override;
  void Started() override;
  void LateUpdate() override;
  void OnBeginDrag(const Touch& touch) override;
  void OnEndDrag(const Touch& touch) override;

 private:
  bool IsReachable(int page) const { return page >= first && page <= last; }
  void OnButton(int index);
  void PlacePages();
  void ShowPage(float page);

  int selected = 2;
  bool isLocked = false;
  int lockMode = -1;
  int first = 0, last = 0;
  float positionThen = 0;  // when the drag began
  double draggedSince = 0;
};
