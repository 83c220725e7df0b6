/*
 * Keeps switches and the groups in which one excludes the others. A toggle joins its group when
 * activated and leaves it when deactivated. Changes go through Assign, which asks the group
 * whether the toggle may go off, or has it switch off the others. Validate restores the group's
 * rule by itself.
 */
#include "engine/controls/Toggle.h"

#include <algorithm>

#include "engine/controls/Turned.h"

REGISTER(Toggle)
REGISTER(ToggleGroup)

void Toggle::Activated() {
  if (!group) group = node->GetInParents<ToggleGroup>();
  if (group) group->Add(this);
}

void Toggle::Deactivated() {
  if (group) group->Remove(this);
}

void Toggle::Destroyed() {
  if (group) group->Validate();
}

void Toggle::OnClick(const Touch& touch) {
  if (!IsInteractable()) return;
  controlTurned();
  Set(!value);
}

void Toggle::Assign(bool to, bool tells) {
  if (to == value) return;
  value = to;
  if (group && group->IsActive() && IsActive()) {
    // One that must stay on says so again.
    if (!value && !group->allowSwitchOff && !group->First()) value = true;
    // `value` is already true here. When the others go off, each asks First, finds this one and
    // may stay off.
    if (value) group->SwitchOffOthers(this, tells);
  }
  Refresh();
  if (tells) changed(value);
}

std::string_view Toggle::State() const {
  std::string_view state = Control::State();
  return state.empty() && value ? "on" : state;
}

void Toggle::Refresh() {
  Control::Refresh();
  for (const Ref<Node>& object : onObjects) {
    if (object) object->SetActive(value);
  }
  for (const Ref<Node>& object : offObjects) {
    if (object) object->SetActive(!value);
  }
}

void ToggleGroup::Add(Toggle* toggle) {
  toggles.push_back(toggle);
  std::ranges::sort(toggles, {}, [](const Ref<Toggle>& one) { return one->node->SiblingIndex(); });
  if (IsActive() && toggle->Value()) SwitchOffOthers(toggle, true);
}

void ToggleGroup::Remove(Toggle* toggle) { std::erase(toggles, Ref<Toggle>(toggle)); }

Toggle* ToggleGroup::First() const {
  auto found = std::ranges::find_if(toggles, [](const Ref<Toggle>& one) { return one && one->Value(); });
  return found == toggles.end() ? nullptr : found->Get();
}

void ToggleGroup::SwitchOffOthers(Toggle* than, bool tells) {
  // Goes through a copy, because listeners may activate or deactivate toggles and so change the
  // list.
  for (Ref<Toggle> one : std::vector(toggles)) {
    if (one && one.Get() != than) tells ? one->Set(false) : one->SetSilently(false);
  }
}

void ToggleGroup::SwitchAllOff(bool tells) {
  // Without this the last one would find no other on and turn itself on again. The old rule
  // returns afterwards.
  bool allowed = std::exchange(allowSwitchOff, true);
  SwitchOffOthers(nullptr, tells);
  allowSwitchOff = allowed;
}

void ToggleGroup::Validate() {
  if (!IsActive()) return;
  if (Toggle* first = First()) return SwitchOffOthers(first, true);
  if (allowSwitchOff) return;
  auto usable = std::ranges::find_if(toggles, [](const Ref<Toggle>& one) { return one && one->IsInteractable(); });
  if (usable != toggles.end()) (*usable)->Set(true);
}
