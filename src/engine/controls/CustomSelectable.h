#pragma once
#include "engine/controls/Control.h"

// Along which axes the arrows look for the nearest neighbour. Explicit: they go to those that the file names.
ENUM(NavigationMode, None, Horizontal, Vertical, Automatic, Explicit)

// Beside a control, for those who play with mouse and keys: <Button CustomSelectable.mode="Vertical"/>
// The control is "highlighted" under the pointer, and "selected" from a press on it until one elsewhere. The arrows
// move the selection on, and Enter does what a tap would.
class CustomSelectable : public Component {
  FIELDS(Component, mode, wrapAround, selectOnUp, selectOnDown, selectOnLeft, selectOnRight)
 public:
  NavigationMode mode = NavigationMode::Automatic;
  bool wrapAround = false;  // from the last one of a row or a column to its first
  Maybe<Node> selectOnUp, selectOnDown, selectOnLeft, selectOnRight;

  static CustomSelectable* Current() { return current.Get(); }
  void Select() { SetCurrent(this); }
  CustomSelectable* FindSelectable(Vec2 direction) const;  // null when there is none that way
  std::string_view State() const;

  void Activated() override;
  void Deactivated() override;
  void Update() override;

 private:
  static void SetCurrent(CustomSelectable* to);
  bool IsUsable() const;
  CustomSelectable* FindNearest(Vec2 direction) const;
  void FollowKeys();
  void Show();

  static inline Ref<CustomSelectable> current;
  static inline std::vector<CustomSelectable*> all;  // that are active
  static inline uint64_t selectedInFrame = 0;  // one key moves the selection once

  Ref<Control> control;
  bool isPointerInside = false;
};
