#include "ui/controls/AnimatedButton.h"

#include "core/Localization.h"
#include "engine/controls/Contents.h"
#include "engine/figures/Clips.h"
#include "engine/frame/Time.h"
#include "ui/Nodes.h"
#include "ui/PopupHost.h"

REGISTER(AnimatedButton)
REGISTER(ButtonGroup)

void AnimatedButton::OnPress(const Touch& touch) {
  constexpr Vec2 points[] = {{0.5f, 0.5f}, {0, 0.5f}, {0.5f, 0}};
  if (isAnimated && IsInteractable()) Utility::AdjustPosWithPivotChange(*node, points[int(animateType)]);
  Button::OnPress(touch);
}

void AnimatedButton::Click(bool isRepeated) {
  ButtonGroup* group = buttonGroup ? buttonGroup.Get() : node->GetInParents<ButtonGroup>();
  double& availableAt = group ? group->clickAvailableAt : clickAvailableAt;
  if (Time().real < availableAt) return;
  if (!IsInteractable()) {
    if (auto* clips = node->Get<Clips>(); clips && !disabledClickFeedback.empty()) clips->Play(disabledClickFeedback);
    clickDisabled();
    if (!notInteractableMessageKey.empty()) PopupHost::Get().ShowToast(L(notInteractableMessageKey));
    return notInteractableAction();
  }
  availableAt = Time().real + (group ? group->clickDelay : clickDelay);
  if (repeats && (isRepeated || !HasRepeated())) autoClick();
  click();
  PopupHost::Get().PlayFX(clickSound);
}

float AnimatedButton::RepeatInterval(double seconds) const {
  return pressAccel ? std::max(repeatInterval - 0.1f * float(seconds), pressAccelMinDelay) : repeatInterval;
}

// --- looks

void AnimatedButton::SetLocked(bool on) {
  isLocked = on;
  Refresh();
}

void AnimatedButton::Refresh() {
  Button::Refresh();
  if (lockedObject) lockedObject->SetActive(isLocked);
  if (isLocked) {
    enabledObject->SetActive(false);
    disabledObject->SetActive(false);
    return;
  }
  // What has no other way to show that it is off turns pale.
  bool wasPale = std::exchange(isPale, State() == "off" && !node->Get<StateHolder>());
  if (isPale != wasPale) FadeTo(node, isPale ? 0.7f : 1, 0.2f).SetRealTime();
}

// --- conditions

ButtonInteractor& ButtonInteractor::Update(bool condition, std::string_view messageKey) {
  interactable &= condition;
  if (!condition && !messageKey.empty()) notInteractableMessageKey = messageKey;
  return *this;
}

ButtonInteractor& ButtonInteractor::Update(bool condition, Component* owner, std::function<void()> action) {
  interactable &= condition;
  if (!condition && action) actionOwner = owner, notInteractableAction = std::move(action);
  return *this;
}

void ButtonInteractor::Apply() {
  if (reason) reason->SetText(notInteractableMessageKey.empty() ? "" : L(notInteractableMessageKey));
  button.notInteractableAction.Clear();
  if (notInteractableAction) button.notInteractableAction.Add(actionOwner, std::move(notInteractableAction));
  button.notInteractableMessageKey = std::move(notInteractableMessageKey);
  button.SetInteractable(interactable);
}
