/*
 * Turns touches into clicks and keeps the button's look in step with its state. For None, OnPress
 * raises onButtonPressed at once; otherwise it hands the touch to Button. HandleClick lets clicks
 * and repetitions through a time block, then either raises the events or tells why the button is
 * off. SetInteractable and SetLocked both end in Refresh, which derives the look from State().
 * ButtonInteractor_Old gathers conditions first and changes the button only in Apply.
 */
#include "ui/controls/AnimatedButton.h"

#include "core/Localization.h"
#include "engine/elements/Surface.h"
#include "engine/frame/Time.h"
#include "ui/Nodes.h"
#include "ui/PopupHost.h"

REGISTER(AnimatedButton)

void AnimatedButton::OnPress(const Touch& touch) {
  if (animateType == AnimateType::None) {
    if (IsInteractable()) onButtonPressed();
    return;
  }
  // Indexed by AnimateType, so the order must follow Center, Vertical, Horizontal; None has
  // returned by now and has no entry.
  constexpr Vec2 points[] = {{0.5f, 0.5f}, {0, 0.5f}, {0.5f, 0}};
  if (transition && IsInteractable()) Utility::AdjustPosWithPivotChange(*node, points[int(animateType)]);
  Button::OnPress(touch);
}

void AnimatedButton::HandleClick(bool isAutomatic) {
  if (isAutomatic && PressInterval() <= 0) return;
  // A tap without clickDelay ignores the block, a repetition obeys it. The block is set before the
  // check for interactable, so the message of a button that is off is held back by the same delay.
  if ((isAutomatic || clickDelay > 0) && Time().real <= clickBlockedUntil) return;
  clickBlockedUntil = Time().real + (isAutomatic ? PressInterval() : clickDelay);
  if (!IsInteractable()) {
    onClickDisabled();
    return HandleNotInteractable();
  }
  if (pressAvailable && (isAutomatic || !HasRepeated())) onAutoClick();
  onClick();
  PlayClickSound();
}

void AnimatedButton::HandleNotInteractable() {
  if (!notInteractableMessageKey.empty()) PopupHost::Get().ShowToast(L(notInteractableMessageKey));
  notInteractableAction();
}

void AnimatedButton::PlayClickSound() {
  if (Time().real <= clickSoundBlockedUntil) return;
  PopupHost::Get().PlayFX(clickSound);
  const float delay = !pressAvailable ? clickDelay : pressAccel ? pressAccelMinDelay : pressDelay;
  clickSoundBlockedUntil = Time().real + std::max(delay, 0.1f);
}

float AnimatedButton::PressInterval() const {
  // With pressDelay 0.5 and a least interval of 0.2, HeldFor() of 2 gives 0.3, and of 4 gives 0.2,
  // not 0.1.
  return pressAccel ? std::max(pressDelay - 0.1f * float(HeldFor()), pressAccelMinDelay) : pressDelay;
}

void AnimatedButton::Click() {
  Shrink();
  After(this, PressMotion().shrinking, [this] { Grow(); });
}

void AnimatedButton::Press() {
  if (!IsActive()) return;
  onClick();
  PopupHost::Get().PlayClick();
}

void AnimatedButton::SetListener(Component* owner, std::function<void()> callback, bool clearPersistentListener) {
  if (clearPersistentListener) onClick.ClearPersistent();
  onClick.Set(owner, std::move(callback));
}

// --- looks

void AnimatedButton::SetInteractable(bool on) {
  Button::SetInteractable(on);
  Refresh();
}

void AnimatedButton::SetBadges(bool isActive) {
  const int count = isActive ? 0 : -1;
  badge->SetCount(count);
  for (const Ref<Badge>& one : badges) {
    if (one) one->SetCount(count);
  }
}

void AnimatedButton::SetLocked(bool on) {
  isLocked = on;
  Refresh();
}

void AnimatedButton::Refresh() {
  Button::Refresh();
  if (lockedObject) lockedObject->SetActive(isLocked);
  if (auto* image = node->Get<Image>(); image && applyGreyScaleWhenDisabled) image->isGrey = State() == "off";
  if (!isLocked) ShowWhetherOff();
}

void AnimatedButton::ShowWhetherOff() {
  const bool isOff = State() == "off";
  if (disabledSprite) {
    if (auto* picture = node->Get<PictureHolder>()) picture->SetPicture(isOff ? disabledSprite : normalSprite);
    return;
  }
  // A fade starts only when the paleness changes, so repeated refreshes don't restart it.
  bool wasPale = std::exchange(isPale, isFade && isOff && !node->Get<Surface>());
  if (isPale != wasPale) FadeTo(node, isPale ? 0.7f : 1, fadeDuration).SetRealTime();
}

// --- conditions

ButtonInteractor_Old& ButtonInteractor_Old::Update(bool condition, std::string_view messageKey) {
  interactable &= condition;
  if (!condition && !messageKey.empty()) notInteractableMessageKey = messageKey;
  return *this;
}

ButtonInteractor_Old& ButtonInteractor_Old::Update(Component* owner, bool condition, std::function<void()> action) {
  interactable &= condition;
  if (!condition && action) actionOwner = owner, notInteractableAction = std::move(action);
  return *this;
}

void ButtonInteractor_Old::Apply() {
  // Removes what an earlier interactor left, so an old action can't answer for new conditions. The
  // new one is moved out, so gather the conditions anew for each Apply.
  button.notInteractableAction.Clear();
  if (notInteractableAction) button.notInteractableAction.Add(actionOwner, std::move(notInteractableAction));
  button.notInteractableMessageKey = std::move(notInteractableMessageKey);
  button.SetInteractable(interactable);
}
