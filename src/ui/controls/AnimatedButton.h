#pragma once
#include "engine/controls/Button.h"
#include "engine/elements/Badge.h"
#include "rules/Verdict.h"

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
         lockedObject, isLocked, disabledClickFeedback)
 public:
  AnimateType animateType = AnimateType::Center;
  float clickDelay = 0;            // seconds until it can be clicked again
  Maybe<ButtonGroup> buttonGroup;  // else the nearest above, if there is one
  std::string clickSound = "click";
  std::string disabledClickFeedback;  // one of the Clips on its node, which plays when it is clicked in vain

  // For one that `repeats`: a step, by a tap or by each repetition. `click` comes with each of them too, and once more
  // when a longer press ends.
  Event<> autoClick;
  bool pressAccel = false;  // repeats faster the longer it is held, down to this interval
  float pressAccelMinDelay = 0.2f;

  // Says when it may be used, and what a click tells while it may not:
  //   btMerge->GetInteractor().Update(count >= 3, "Popup_Merge_NotEnough").Update(!isBusy).Apply();
  // `reason` shows the same words all the while.
  ButtonInteractor GetInteractor(Label* reason = nullptr);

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
  double clickAvailableAt = 0;  // Time().real
  std::string notInteractableMessageKey;
  Event<> notInteractableAction;
};

class ButtonInteractor {
 public:
  ButtonInteractor(AnimatedButton& button, Label* reason) : button(button), reason(reason) {}
  // Of the conditions that fail, the last one with a key is told.
  ButtonInteractor& Update(bool condition, std::string_view messageKey = {});
  ButtonInteractor& Update(const Verdict& verdict) { return Update(bool(verdict), TextOf(verdict)); }
  // And the last one with an action has that called by a click, such as to open the shop.
  ButtonInteractor& Update(bool condition, Component* owner, std::function<void()> action);
  void Apply();

 private:
  AnimatedButton& button;
  Label* reason;
  bool interactable = true;
  std::string notInteractableMessageKey;
  Component* actionOwner = nullptr;
  std::function<void()> notInteractableAction;
};

inline ButtonInteractor AnimatedButton::GetInteractor(Label* reason) { return {*this, reason}; }
