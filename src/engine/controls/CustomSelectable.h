#pragma once
#include <span>

#include "engine/controls/Contents.h"
#include "engine/controls/Control.h"

// Along which axes the arrows look for the nearest neighbour. Explicit: they go to those that the file names.
ENUM(NavigationMode, None, Horizontal, Vertical, Automatic, Explicit)
ENUM(SelectionState, Normal, Highlighted, Pressed, Selected, Disabled)

struct CustomNavigation {
  using Mode = NavigationMode;
  Mode mode = Mode::Automatic;
  bool wrapAround = false;  // from the last one of a row or a column to its first
  Maybe<Node> selectOnUp, selectOnDown, selectOnLeft, selectOnRight;

  bool operator==(const CustomNavigation& other) const {
    return mode == other.mode && selectOnUp.Get() == other.selectOnUp.Get() &&
           selectOnDown.Get() == other.selectOnDown.Get() && selectOnLeft.Get() == other.selectOnLeft.Get() &&
           selectOnRight.Get() == other.selectOnRight.Get();
  }
};

// Changes something on the control's node with its state. Those that there are stand in ui/offered/Transitions.h.
class ITransition {
 public:
  virtual void DoTransition(SelectionState state) = 0;
  virtual void DoTransitionInstantly(SelectionState state) { DoTransition(state); }

 protected:
  ~ITransition() = default;
};

// Beside a control, for those who play with mouse and keys: <Button CustomSelectable.mode="Vertical"/>
// The control is highlighted under the pointer, and selected from a press on it until one elsewhere. The arrows move
// the selection on, and Enter does what a tap would.
class CustomSelectable : public Component, public StateHolder, public CustomNavigation {
  FIELDS(Component, canTransitionToSelf, mode, wrapAround, selectOnUp, selectOnDown, selectOnLeft, selectOnRight)
 public:
  bool canTransitionToSelf = true;  // a state that comes again shows again

  static CustomSelectable* Current() { return current.Get(); }
  static void SetCurrent(CustomSelectable* to);  // null: none is selected
  void Select() { SetCurrent(this); }
  SelectionState CurrentSelectionState() const;
  bool IsPressed() const { return IsActive() && CurrentSelectionState() == SelectionState::Pressed; }
  bool IsHighlighted() const { return IsActive() && CurrentSelectionState() == SelectionState::Highlighted; }

  const CustomNavigation& Navigation() const { return *this; }
  void SetNavigation(const CustomNavigation& to);

  std::vector<ITransition*> Transitions() const;
  // To all of these, in their order. It comes by itself with each change of state.
  void DoStateTransition(SelectionState state, bool instant);
  void ClearTransitions();   // they show at once what is normal
  void InstantClearState();  // the same, and neither pointer nor selection count any more

  // Null when there is none that way.
  CustomSelectable* FindSelectableOnLeft() const { return FindSelectable({-1, 0}); }
  CustomSelectable* FindSelectableOnRight() const { return FindSelectable({1, 0}); }
  CustomSelectable* FindSelectableOnUp() const { return FindSelectable({0, 1}); }
  CustomSelectable* FindSelectableOnDown() const { return FindSelectable({0, -1}); }

  // Those that are active
  static std::vector<CustomSelectable*> AllSelectables() { return all; }
  static std::vector<CustomSelectable*> AllSelectablesArray() { return all; }
  static int AllSelectableCount() { return int(all.size()); }
  static int AllSelectablesNoAlloc(std::span<CustomSelectable*> selectables);  // as many as it holds, and how many

  void ShowState(std::string_view) override { DoStateTransition(CurrentSelectionState(), false); }
  void Activated() override;
  void Deactivated() override;
  void Update() override;

 private:
  friend class Control;
  bool IsUsable() const;
  CustomSelectable* FindSelectable(Vec2 direction) const;
  CustomSelectable* FindNearest(Vec2 direction) const;
  void FollowKeys();
  void Submit();
  std::string_view State() const;  // of one that is neither pressed nor off
  void Show();

  static inline Ref<CustomSelectable> current;
  static inline std::vector<CustomSelectable*> all;
  static inline uint64_t selectedInFrame = 0;  // one key moves the selection once

  Ref<Control> control;
  struct Pointer {
    bool isInside = false, isDown = false;
    bool operator==(const Pointer&) const = default;
  };
  Pointer FollowPointer() const;

  Pointer pointer;
  bool isSubmitted = false, groupsAllowInteraction = true;
  SelectionState prevSelectionState = SelectionState::Normal;
};
