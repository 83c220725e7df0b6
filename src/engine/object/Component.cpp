#include "engine/object/Component.h"

#include "engine/base/Guard.h"
#include "engine/frame/Routine.h"
#include "engine/object/Hooks.h"
#include "engine/object/Making.h"
#include "engine/object/Node.h"

Component::Component() : node(making.node), type(making.type) {}

const char* Component::TypeName() const { return type->name.c_str(); }

void Component::SetEnabled(bool on) {
  if (enabled == on || !Alive()) return;
  enabled = on;
  if (!on) {
    Deactivate();
  } else if (node->active) {
    Create();
    Activate();
  }
}

void Component::Create() {
  if (created || !Alive()) return;
  created = true;
  Guard(TypeName(), "Created", [&] { Created(); });
}

void Component::Activate() {
  if (active || !created || !enabled || !node->active || !Alive()) return;
  active = true;
  Hooks::Add(this);
  if (!started) Hooks::AddStart(this);
  Guard(TypeName(), "Activated", [&] { Activated(); });
}

void Component::Deactivate() {
  if (!active) return;
  active = false;
  Hooks::Remove(this);
  StopRoutines();
  LetGo();
  Guard(TypeName(), "Deactivated", [&] { Deactivated(); });
}

void Component::End() {
  if (!Alive()) return;
  if (created) Guard(TypeName(), "Destroyed", [&] { Destroyed(); });
  EndLife();
}

void Component::Destroy() {
  if (!Alive()) return;
  Deactivate();
  End();
  nodeOfLoneGrave = Keep(node);
  node->Bury(this);
}

void Component::Release() {
  if (nodeOfLoneGrave) {
    delete this;
  } else {
    node->Release();
  }
}
