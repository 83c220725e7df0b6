#pragma once
#include "engine/controls/Control.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"

// Raises `click` when a press ends on it, then `released`.
class Button : public Control {
  FIELDS(Control, click, clickDisabled, pressed, released, isAnimated, isPrecise, keepsPress, repeats, repeatDelay,
         repeatInterval)
 public:
  Event<> click;
  Event<> clickDisabled;  // instead, while it is not interactable
  Event<> pressed;
  Event<bool> released;  // once for each `pressed`; true = inside

  bool isAnimated = true;   // shrinks while it is pressed
  bool isPrecise = false;   // a finger that leaves it can't come back
  bool keepsPress = false;  // also when a list scrolls under the finger
  bool repeats = false;     // clicks again and again while it is held; a drag that begins on it then moves nothing
  float repeatDelay = 1.5f, repeatInterval = 0.1f;

  bool IsPressed() const { return isPressed; }
  void StopRepeating() { repeating.Stop(); }  // until the next press

  void OnPress(const Touch& touch) override;
  void OnCross(const Touch& touch) override;
  void OnRelease(const Touch& touch, bool inside) override;
  bool KeepsPress() const override { return keepsPress; }
  bool TakesDrag(const Touch& touch, bool isLeftOver) override { return repeating.IsRunning(); }

 protected:
  virtual void Click(bool isRepeated);
  // Until the next click of a press that has lasted so long.
  virtual float RepeatInterval(double seconds) const { return repeatInterval; }
  bool HasRepeated() const { return hasRepeated; }  // since it was pressed

  struct Motion {
    float scale = 0.95f;  // while it is pressed
    float shrinking = 0.06f, growing = 0.16f;
    Ease growth = Ease::OutBack;
  };
  virtual Motion PressMotion() const { return {}; }
  std::string_view State() const override;
  void Submit() override { Click(false); }

 private:
  Routine Repeat();

  bool isPressed = false, hasRepeated = false;
  RoutineHandle repeating;
  Tween motion;
  Vec2 restScale{1, 1};
};
