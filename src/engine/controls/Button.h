#pragma once
#include "engine/controls/Control.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"

// Whether a finger that leaves the button may come back to it.
ENUM(ClickType, NORMAL, PRECISE)

// Raises `onClick` when a press ends on it, then `onButtonReleased`; without `transition` the other way round.
class Button : public Control {
  FIELDS(Control, onClick, onClickDisabled, onButtonPressed, onButtonReleased, transition, clickType, isOneDrag,
         pressAvailable, pressStartDelay, pressDelay)
 public:
  Event<> onClick;
  Event<> onClickDisabled;  // instead, while it is not interactable
  Event<> onButtonPressed;
  Event<bool> onButtonReleased;  // once for each `onButtonPressed`; true = inside

  // Each replaces what code had it call before.
  void SetOnClick(Component* owner, std::function<void()> call) { onClick.Set(owner, std::move(call)); }
  void SetOnClickDisabled(Component* owner, std::function<void()> call) { onClickDisabled.Set(owner, std::move(call)); }
  void SetOnPressed(Component* owner, std::function<void()> call) { onButtonPressed.Set(owner, std::move(call)); }
  void SetOnReleased(Component* owner, std::function<void(bool)> call) { onButtonReleased.Set(owner, std::move(call)); }

  bool transition = true;  // shrinks while it is pressed
  ClickType clickType = ClickType::NORMAL;
  bool isOneDrag = true;        // a drag that scrolls a list under the finger is no click
  bool pressAvailable = false;  // clicks again and again while it is held; a drag that begins on it then moves nothing
  float pressStartDelay = 1.5f, pressDelay = 0.1f;
  bool enableAutoClick = true;  // false ends the repetition, until the next press

  bool IsPressed() const { return isPressed; }

  void OnPress(const Touch& touch) override;
  void OnCross(const Touch& touch) override;
  void OnRelease(const Touch& touch, bool inside) override;
  bool KeepsPress() const override { return !isOneDrag; }
  bool TakesDrag(const Touch& touch, bool isLeftOver) override { return enableAutoClick && repeating.IsRunning(); }

 protected:
  virtual void HandleClick(bool isAutomatic);
  virtual float PressInterval() const { return pressDelay; }  // until the next click of this press
  double HeldFor() const;                                     // seconds since it was pressed
  bool HasRepeated() const { return hasRepeated; }            // since it was pressed

  struct Motion {
    float scale = 0.95f;  // while it is pressed
    float shrinking = 0.06f, growing = 0.16f;
    Ease growth = Ease::OutBack;
  };
  virtual Motion PressMotion() const { return {}; }
  std::string_view State() const override;
  void Submit() override { HandleClick(false); }

  void Shrink();
  void Grow();

 private:
  Routine Repeat();

  bool isPressed = false, hasRepeated = false;
  bool isInside = true;         // the finger that presses it
  bool isClickCallable = true;  // see ClickType
  double pressedAt = 0;
  RoutineHandle repeating;
  Tween motion;
  Vec2 restScale{1, 1};
};
