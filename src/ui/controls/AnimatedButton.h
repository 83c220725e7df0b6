#pragma once
#include "engine/controls/Button.h"
#include "engine/elements/Badge.h"
#include "rules/Verdict.h"

class ButtonInteractor_Old;

// Hears whether the records that it was registered for have something new, see NoticeSystem.
class INoticeListener {
 public:
  virtual void RefreshNotice(bool isActive) = 0;

 protected:
  ~INoticeListener() = default;
};

// Where a pressed button shrinks to: its middle, its left edge, its lower edge. With None it is clicked without a
// press.
ENUM(AnimateType, Center, Vertical, Horizontal, None)

// The game's button: it sounds, says why it is off, and may wear a badge or a lock.
class AnimatedButton : public Button, public INoticeListener {
  FIELDS(Button, animateType, clickDelay, clickSound, onAutoClick, pressAccel, pressAccelMinDelay, isFade, fadeDuration,
         applyGreyScaleWhenDisabled, normalSprite, disabledSprite, badge, badges, lockedObject, isLocked)
 public:
  AnimateType animateType = AnimateType::Center;
  float clickDelay = 0;  // seconds until it can be clicked again
  std::string clickSound = "click";

  // For one with `pressAvailable`: a step, by a tap or by each repetition. `onClick` comes with each of them too, and
  // once more when a longer press ends.
  Event<> onAutoClick;
  void SetOnAutoClick(Component* owner, std::function<void()> call) { onAutoClick.Set(owner, std::move(call)); }
  bool pressAccel = false;  // repeats faster the longer it is held, down to this interval
  float pressAccelMinDelay = 0.2f;

  // How it looks while it is off
  bool isFade = true;  // unless it is a surface, which shows that itself
  float fadeDuration = 0.2f;
  bool applyGreyScaleWhenDisabled = false;  // its own picture
  const Picture *normalSprite = nullptr, *disabledSprite = nullptr;

  void SetInteractable(bool on);  // draws it anew in any case
  void Refresh() override;

  // Says when it may be used, and what a click tells while it may not:
  //   btMerge->GetInteractor().Update(count >= 3, "Popup_Merge_NotEnough").Update(!isBusy).Apply();
  ButtonInteractor_Old GetInteractor();
  void HandleNotInteractable();  // what such a click tells

  Maybe<Badge> badge;              // the element of that name
  std::vector<Ref<Badge>> badges;  // others that light with it
  void SetBadges(bool isActive);
  void RefreshNotice(bool isActive) override { SetBadges(isActive); }
  bool IsLocked() const override { return isLocked; }
  void SetLocked(bool on);  // only how it looks

  void Click();  // looks as if it were clicked, and tells nobody
  void Press();  // clicks it, whether it is off or not
  void InvokeOnClickAction() { onClick(); }
  // `callback` alone hears its clicks, with `clearPersistentListener` in place of the layout's action, too.
  void SetListener(Component* owner, std::function<void()> callback, bool clearPersistentListener);

  void OnPress(const Touch& touch) override;

 protected:
  void HandleClick(bool isAutomatic) override;
  float PressInterval() const override;
  Motion PressMotion() const override { return {0.9f, 0.1f, 0.1f, Ease::OutQuad}; }
  std::string_view State() const override { return isLocked ? "locked" : Button::State(); }

 private:
  friend class ButtonInteractor_Old;
  void PlayClickSound();
  void ShowWhetherOff();

  Maybe<Node> lockedObject;  // shown only then
  bool isLocked = false, isPale = false;
  double clickBlockedUntil = -1, clickSoundBlockedUntil = -1;  // Time().real
  std::string notInteractableMessageKey;
  Event<> notInteractableAction;
};

class ButtonInteractor_Old {
 public:
  static ButtonInteractor_Old Get(AnimatedButton& button) { return ButtonInteractor_Old(button); }
  // Of the conditions that fail, the last one with a key is told.
  ButtonInteractor_Old& Update(bool condition, std::string_view messageKey = {});
  ButtonInteractor_Old& Update(const Verdict& verdict) { return Update(bool(verdict), TextOf(verdict)); }
  // And the last one with an action has that called by a click, such as to open the shop.
  ButtonInteractor_Old& Update(Component* owner, bool condition, std::function<void()> action);
  void Apply();

 private:
  explicit ButtonInteractor_Old(AnimatedButton& button) : button(button) {}

  AnimatedButton& button;
  bool interactable = true;
  std::string notInteractableMessageKey;
  Component* actionOwner = nullptr;
  std::function<void()> notInteractableAction;
};

inline ButtonInteractor_Old AnimatedButton::GetInteractor() { return ButtonInteractor_Old::Get(*this); }
