#pragma once
#include "engine/base/Guard.h"
#include "engine/object/Component.h"

// Calls a component as a TouchHandler or KeyboardHandler, if it lives and is one.
template <class Handler, class Call>
void Tell(const Ref<Component>& component, const char* what, Call&& call) {
  auto* handler = dynamic_cast<Handler*>(component.Get());
  if (handler) Guard(component->TypeName(), what, [&] { call(*handler); });
}
