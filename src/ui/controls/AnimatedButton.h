#pragma once
#include "engine/controls/Button.h"
#include "engine/elements/Badge.h"

class ButtonInteractor;

// On what several buttons have in common: of all of them only one can be clicked in so many seconds.
class ButtonGroup : public Component {
  FIELDS(Component, clickDelay)
 public:
  float clickDelay = 0.5f;
  double clickAvailableAt = 0;
};

// Where a pressed button shrinks to: its middle, its left edge, its lower edge
ENUM(AnimateType, Center, Vertical, Horizontal)

// The game's button: it sounds, says why it is off, and may wear a badge or a lock.
class AnimatedButton : public Button {
  FIELDS(Button, animateType, clickDelay, buttonGroup, clickSound, autoClick, pressAccel, pressAccelMinDelay, badge,
         lockedObject, isLocked)
 public:
  AnimateType animateType = AnimateType::Center;
  float clickDelay = 0;            // seconds until it can be clicked again
  Maybe<ButtonGroup> buttonGroup;  // else the nearest above, if there is one
  std::string clickSound = "click";

  // For one that `repeats`: a step, by a tap or by each repetition. `click` comes with each of them too, and once more
  // when a longer press ends.
  Event<> autoClick;
  bool pressAccel = false;  // repeats faster the longer it is held, down to this interval
  float pressAccelMinDelay = 0.2f;

  // Says when it may be used, and what a click tells while it may not:
  //   btMerge->GetInteractor().Update(count >= 3, "Popup_Merge_NotEnough").Update(!isBusy).Apply();
  ButtonInteractor GetInteractor();

  Maybe<Badge> badge;
  void SetBadges(bool on) { badge->SetCount(on ? 0 : -1); }
  bool IsLocked() const { return isLocked; }
  void SetLocked(bool on);  // only how it looks

  void OnPress(const Touch& touch) override;

 protected:
  void Click(bool isRepeated) override;
  float RepeatInterval(double seconds) const override;
  Motion PressMotion() const override { return {0.9f, 0.1f, 0.1f, Ease::OutQuad}; }
  void Refresh() override;
  std::string_view State() const override { return isLocked ? "locked" : Button::State(); }

 private:
  friend class ButtonInteractor;

  Maybe<Node> lockedObject;  // shown only then
  bool isLocked = false, isPale = false;
  double clickAvailableAt = 0;
  std::string notInteractableMessageKey;
};

class ButtonInteractor {
 public:
  explicit ButtonInteractor(AnimatedButton& button) : button(button) {}
  // Of the conditions that fail, the last one with a key is told.
  ButtonInteractor& Update(bool condition, std::string_view messageKey = {});
  void Apply();

 private:
  AnimatedButton& button;
  bool interactable = true;
  std::string notInteractableMessageKey;
};

inline ButtonInteractor AnimatedButton::GetInteractor() { return ButtonInteractor(*this); }
