#include "engine/object/Component.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Routine.h"
#include "engine/object/Hooks.h"
#include "engine/object/Making.h"
#include "engine/object/Node.h"

namespace {

// Who hears of its own life right now, the innermost last. Its hooks may do anything to it: what they put to sleep or
// destroy hears so at once, what they wake when they have returned.
struct Hearing {
  const Component* component;
  bool owesDeactivated = false;
};
auto& hearings = *new std::vector<Hearing>;

bool IsHearing(const Component* component) {
  return std::ranges::find(hearings, component, &Hearing::component) != hearings.end();
}

// True once for each time that it falls asleep.
bool MustHearDeactivated(const Component* component) {
  auto owing = std::ranges::find_if(
      hearings, [&](const Hearing& one) { return one.component == component && one.owesDeactivated; });
  return owing != hearings.end() && std::exchange(owing->owesDeactivated, false);
}

}  // namespace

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
  if (created || !Alive() || IsHearing(this)) return;
  created = true;
  Guard(TypeName(), "Created", [&] { Created(); });
}

void Component::Activate() {
  constexpr int mostTimes = 10;
  for (int times = 0; !active && created && enabled && node->active && !IsHearing(this); times++) {
    if (times == mostTimes) {
      enabled = false;
      return LogError("{} on {} puts itself to sleep and wakes itself: it is switched off", TypeName(), node->name);
    }
    active = true;
    Hooks::Add(this);
    if (!started) Hooks::AddStart(this);
    hearings.push_back({this});
    Guard(TypeName(), "Activated", [&] { Activated(); });
    hearings.pop_back();
  }
}

void Component::Deactivate() {
  if (!active) return;
  active = false;
  Hooks::Remove(this);
  hearings.push_back({.component = this, .owesDeactivated = true});
  StopRoutines();
  LetGo();
  if (MustHearDeactivated(this)) Guard(TypeName(), "Deactivated", [&] { Deactivated(); });
  hearings.pop_back();
  Activate();  // if it was woken meanwhile
}

void Component::End() {
  if (!Alive()) return;
  hearings.push_back({this});  // nothing wakes it any more
  Deactivate();
  if (MustHearDeactivated(this)) Guard(TypeName(), "Deactivated", [&] { Deactivated(); });  // it ends as it lets go
  if (std::exchange(created, false)) Guard(TypeName(), "Destroyed", [&] { Destroyed(); });
  hearings.pop_back();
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
