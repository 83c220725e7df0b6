/*
 * Takes a component through its life: created once, woken and put to sleep as often as needed,
 * then ended. The flags change before the hook they belong to runs, so a hook that calls back in
 * finds the new state. While isHearing is set, waking is held back, but sleeping and ending still
 * take effect at once.
 */
#include "engine/object/Component.h"

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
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
  if (created || !Alive() || isHearing) return;
  created = true;
  Guard(TypeName(), "Created", [&] { Created(); });
}

void Component::Activate() {
  constexpr int mostTimes = 10;
  // Activated may put the component to sleep and wake it again. isHearing holds that wake-up back,
  // and the next round of this loop does it.
  for (int times = 0; !active && created && enabled && node->active && !isHearing; times++) {
    if (times == mostTimes) {
      enabled = false;
      return LogError("{} on {} puts itself to sleep and wakes itself: it is switched off", TypeName(), node->name);
    }
    active = true;
    Hooks::Add(this);
    if (!started) Hooks::AddStart(this);
    isHearing = true;
    Guard(TypeName(), "Activated", [&] { Activated(); });
    isHearing = false;
  }
}

void Component::Deactivate() {
  if (!active) return;
  active = false;
  Hooks::Remove(this);
  const bool wasHearing = isHearing;
  isHearing = owesDeactivated = true;
  StopRoutines();
  LetGo();
  TellDeactivated();
  // Inside Activated this stays true, so the next line does nothing and the loop in Activate goes
  // on instead.
  isHearing = wasHearing;
  Activate();  // if it was woken meanwhile
}

void Component::TellDeactivated() {
  // If StopRoutines or LetGo leads to its end, End gets here first and the later call from
  // Deactivate finds nothing owed.
  if (!owesDeactivated) return;
  owesDeactivated = false;
  Guard(TypeName(), "Deactivated", [&] { Deactivated(); });
}

void Component::End() {
  if (!Alive()) return;
  isHearing = true;  // nothing wakes it any more
  Deactivate();
  TellDeactivated();  // it ends as it lets go
  if (std::exchange(created, false)) Guard(TypeName(), "Destroyed", [&] { Destroyed(); });
  EndLife();
}

void Component::Destroy() {
  if (!Alive()) return;
  End();
  if (nodeOfLoneGrave) return;  // one of its hooks has done it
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
