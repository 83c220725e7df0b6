/*
 * Applies one flag to two lists, active in one, inactive in the other; empty references are
 * skipped.
 */
#include "ui/controls/CustomToggle_Old.h"

REGISTER(CustomToggle_Old)

void CustomToggle_Old::Toggle(bool on) {
  toggle = on;
  Refresh();
}

void CustomToggle_Old::Refresh() {
  for (const Ref<Node>& object : toggleObjects) {
    if (object) object->SetActive(toggle);
  }
  for (const Ref<Node>& object : unToggleObjects) {
    if (object) object->SetActive(!toggle);
  }
}
