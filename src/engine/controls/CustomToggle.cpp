#include "engine/controls/CustomToggle.h"

#include <algorithm>

#include "engine/controls/Turned.h"

REGISTER(CustomToggle)
REGISTER(CustomToggleGroup)

void CustomToggle::Activated() {
  if (!group && !HasStarted()) group = node->GetInParents<CustomToggleGroup>();
  SetToggleGroup(Group(), false);
  DoTransition(true);
}

void CustomToggle::Destroyed() {
  if (group) group->EnsureValidState();
}

void CustomToggle::SetToggleGroup(CustomToggleGroup* newGroup, bool store) {
  if (group) group->UnregisterToggle(this);
  if (store) group = newGroup;
  if (!newGroup || !IsActive()) return;
  newGroup->RegisterToggle(this);
  // While the whole group comes in, it chooses for itself which one stays on.
  if (value && newGroup->IsActive()) newGroup->NotifyToggleOn(this, true);
}

void CustomToggle::OnClick(const Touch& touch) {
  if (IsInteractable() && !isSilent) controlTurned();
  InternalToggle();
}

void CustomToggle::InternalToggle() {
  if (IsActive() && IsInteractable()) Set(!value);
}

void CustomToggle::Assign(bool to, bool sendCallback) {
  if (to == value) return;
  value = to;
  if (group && group->IsActive() && IsActive()) {
    // One that must stay on says so again.
    if (!value && !group->allowSwitchOff && !group->AnyTogglesOn()) value = true;
    if (value) group->NotifyToggleOn(this, sendCallback);
  }
  Refresh();
  if (sendCallback) onValueChanged(value);
}

std::vector<IToggleTransition*> CustomToggle::ToggleTransitions() const {
  std::vector<IToggleTransition*> transitions;
  for (Component* one : node->Components()) {
    if (auto* transition = dynamic_cast<IToggleTransition*>(one)) transitions.push_back(transition);
  }
  return transitions;
}

void CustomToggle::DoTransition(bool instantly) {
  for (IToggleTransition* one : ToggleTransitions()) one->SetVisibility(value, instantly);
}

// "held" is on, and doesn't react.
std::string_view CustomToggle::State() const {
  std::string_view state = Control::State();
  if (!value) return state;
  return state.empty() ? "on" : state == "off" ? "held" : state;
}

void CustomToggle::Refresh() {
  Control::Refresh();
  for (const Ref<Node>& object : onObjects) {
    if (object) object->SetActive(value);
  }
  for (const Ref<Node>& object : offObjects) {
    if (object) object->SetActive(!value);
  }
  DoTransition(!HasStarted() || !IsActive());
}

// --- the group

void CustomToggleGroup::RegisterToggle(CustomToggle* toggle) {
  if (std::ranges::count(toggles, Ref<CustomToggle>(toggle)) == 0) toggles.push_back(toggle);
  SortToggles();
}

void CustomToggleGroup::UnregisterToggle(CustomToggle* toggle) {
  std::erase(toggles, Ref<CustomToggle>(toggle));
  SortToggles();
}

void CustomToggleGroup::SortToggles() {
  std::ranges::sort(toggles, {}, [](const Ref<CustomToggle>& one) { return one ? one->node->SiblingIndex() : -1; });
}

void CustomToggleGroup::NotifyToggleOn(CustomToggle* toggle, bool sendCallback) {
  if (std::ranges::count(toggles, Ref<CustomToggle>(toggle)) == 0) {
    throw std::invalid_argument("Toggle " + toggle->node->name + " is not part of ToggleGroup " + node->name);
  }
  SwitchOffAllBut(toggle, sendCallback);
}

void CustomToggleGroup::SwitchOffAllBut(const CustomToggle* toggle, bool sendCallback) {
  for (Ref<CustomToggle> one : std::vector(toggles)) {
    if (one && one.Get() != toggle) one->Set(false, sendCallback);
  }
}

std::vector<CustomToggle*> CustomToggleGroup::ActiveToggles() const {
  std::vector<CustomToggle*> on;
  for (const Ref<CustomToggle>& one : toggles) {
    if (one && one->IsOn()) on.push_back(one.Get());
  }
  return on;
}

CustomToggle* CustomToggleGroup::GetFirstActiveToggle() const {
  auto found = std::ranges::find_if(toggles, [](const Ref<CustomToggle>& one) { return one && one->IsOn(); });
  return found == toggles.end() ? nullptr : found->Get();
}

CustomToggle* CustomToggleGroup::GetFirstInteractableToggle() const {
  auto found = std::ranges::find_if(
      toggles, [](const Ref<CustomToggle>& one) { return one && one->IsActive() && one->IsInteractable(); });
  return found == toggles.end() ? nullptr : found->Get();
}

void CustomToggleGroup::SetAllTogglesOff(bool sendCallback) {
  bool allowed = std::exchange(allowSwitchOff, true);
  SwitchOffAllBut(nullptr, sendCallback);
  allowSwitchOff = allowed;
}

void CustomToggleGroup::EnsureValidState() {
  if (!IsActive()) return;
  if (CustomToggle* first = GetFirstActiveToggle()) return SwitchOffAllBut(first, true);
  if (allowSwitchOff) return;
  if (CustomToggle* usable = GetFirstInteractableToggle()) usable->Set(true);
}
