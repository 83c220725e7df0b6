#include "engine/controls/Control.h"

#include "engine/controls/Contents.h"
#include "engine/controls/CustomSelectable.h"

// The node's flag would also switch off the controls inside this one, and leave it silent when it is pressed.
void Control::TakeOverFlag() {
  if (!node->interactable) interactable = false;
  node->interactable = true;
}

void Control::Created() {
  TakeOverFlag();
  Refresh();
}

void Control::SetInteractable(bool on) {
  TakeOverFlag();
  if (interactable == on) return;
  interactable = on;
  if (!on) LetGo();
  Refresh();
}

void Control::Refresh() {
  if (enabledObject) enabledObject->SetActive(interactable && !IsLocked());
  if (disabledObject) disabledObject->SetActive(!interactable && !IsLocked());
  std::string_view state = State();
  if (auto* selectable = state.empty() ? node->Get<CustomSelectable>() : nullptr) state = selectable->State();
  for (size_t i = 0; i < node->Components().size(); i++) {  // a look may add to them
    if (auto* look = dynamic_cast<StateHolder*>(node->Components()[i])) look->ShowState(state);
  }
}
