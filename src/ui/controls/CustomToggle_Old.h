#pragma once
#include "engine/object/Node.h"

// Shows one set of elements or another. Code turns it, no finger does.
class CustomToggle_Old : public Component {
  FIELDS(Component, toggleObjects, unToggleObjects, toggle)
 public:
  std::vector<Ref<Node>> toggleObjects, unToggleObjects;  // shown only while it is on, or off
  bool toggle = false;

  void Toggle() { Toggle(!toggle); }
  void Toggle(bool on);
  void Refresh();
};
