/*
 * Decides what a press does: nothing on an inactive button, feedback on one that is not
 * interactable, and otherwise a click once the delay is over. ButtonInteractObject gathers
 * conditions first and hands the outcome to the button and its label in one go.
 */
#include "ui/offered/CustomButton.h"

#include "core/Localization.h"
#include "engine/elements/Label.h"
#include "engine/figures/Clips.h"
#include "engine/frame/Time.h"
#include "ui/PopupHost.h"

REGISTER(ButtonGroup)
REGISTER(ButtonEx)
REGISTER(CustomButton)

void ButtonEx::Press() {
  if (!IsActive()) return;
  if (!IsInteractable()) return PressInVain();
  if (Time().utc < clickAvailableAt) return;
  // Set before the handlers run, so a press from within them already meets the delay: at 100 with
  // 0.5, the next click counts from 100.5.
  clickAvailableAt = Time().utc + clickDelay;
  onClick();
}

void ButtonEx::PressInVain() {
  if (auto* clips = node->Get<Clips>(); clips && !disabledClickFeedback.empty()) clips->Play(disabledClickFeedback);
  onClickDisabled();
}

void CustomButton::Press() {
  if (!IsActive()) return;
  if (!IsInteractable()) {
    PressInVain();
    return HandleNotInteractable();
  }
  if (Time().utc < ClickAvailableAt()) return;
  SetClickAvailableAt(Time().utc);
  onClick();
}

void CustomButton::SetClickAvailableAt(double time) {
  // The group adds its own delay; this button's `clickDelay` plays no part then.
  if (buttonGroup) return buttonGroup->SetClickAvailableAt(time);
  clickAvailableAt = std::max(clickAvailableAt, clickDelay + time);
}

void CustomButton::HandleNotInteractable() {
  if (!notInteractableMessageKey.empty()) PopupHost::Get().ShowToast(L(notInteractableMessageKey));
  notInteractableAction();
}

void CustomButton::Apply(const ButtonInteractObject& conditions) {
  notInteractableMessageKey = conditions.notInteractableMessageKey;
  // Each call replaces the former action, so a condition that holds again leaves none behind.
  notInteractableAction.Clear();
  if (conditions.notInteractableAction) {
    notInteractableAction.Add(conditions.actionOwner, conditions.notInteractableAction);
  }
}

// --- conditions

void ButtonInteractObject::Init(CustomButton* newButton, Label* txtRef) {
  button = newButton;
  text = txtRef;
}

ButtonInteractObject& ButtonInteractObject::Update(bool condition, std::string_view key) {
  // One failed condition is enough: later ones that hold can't make it true again.
  interactable &= condition;
  if (!condition) notInteractableMessageKey = key;
  return *this;
}

ButtonInteractObject& ButtonInteractObject::Update(Component* owner, bool condition, std::function<void()> action) {
  interactable &= condition;
  if (!condition && action) actionOwner = owner, notInteractableAction = std::move(action);
  return *this;
}

void ButtonInteractObject::Apply() {
  if (text) text->SetText(notInteractableMessageKey.empty() ? "" : L(notInteractableMessageKey));
  if (button) {
    button->SetInteractable(interactable);
    button->Apply(*this);
  }
  // Forgets button and label as well, so a second Apply, such as that of ButtonInteractor's
  // destructor, does nothing until Init is called again.
  Clear();
}
