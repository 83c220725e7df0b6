/*
 * Keeps, for each frame hook and update order, a list of the components that want that hook, and
 * calls them in that sequence. Add notes each component's place in `hookPlaces`, which lets Remove
 * blank the slot without a search; Run closes the gaps and renumbers the rest. Components waiting
 * for their first Started stand in a separate queue, which RunStarts empties.
 */
#include "engine/object/Hooks.h"

#include <array>

#include "engine/base/Guard.h"
#include "engine/object/Node.h"

namespace {

// Components may be added and removed while the list runs: removed ones leave a gap, new ones wait for the next run.
struct List {
  std::vector<Component*> components;
  int gaps = 0;
};

std::array<std::array<List, size_t(UpdateOrder::Count)>, HookCount> lists;
std::vector<Ref<Component>> starts;

}  // namespace

void Hooks::Add(Component* component) {
  for (int hook = 0; hook < HookCount; hook++) {
    // Bit n of `hooks` stands for hook n: with a value of 5 the component enters the lists 0 and
    // 2.
    if (!(component->type->hooks >> hook & 1)) continue;
    auto& list = lists[hook][size_t(component->type->order)].components;
    component->hookPlaces[hook] = int(list.size());
    list.push_back(component);
  }
}

void Hooks::Remove(Component* component) {
  for (int hook = 0; hook < HookCount; hook++) {
    int& place = component->hookPlaces[hook];
    if (place < 0) continue;
    List& list = lists[hook][size_t(component->type->order)];
    list.components[place] = nullptr;
    list.gaps++;
    place = -1;
  }
}

void Hooks::Run(int hook, const char* name, void (Component::*call)()) {
  for (List& list : lists[hook]) {
    // Gaps are closed before the calls, so Remove's places stay right. [A, null, C] becomes [A,
    // C], and C's place goes from 2 to 1.
    if (list.gaps > 0) {
      size_t kept = 0;
      for (Component* component : list.components) {
        if (!component) continue;
        component->hookPlaces[hook] = int(kept);
        list.components[kept++] = component;
      }
      list.components.resize(kept);
      list.gaps = 0;
    }
    // Walks by index, because a hook may add components and make the vector move its storage.
    for (size_t i = 0, count = list.components.size(); i < count; i++) {
      if (Component* component = list.components[i]) {
        Guard(component->TypeName(), name, [&] { (component->*call)(); });
      }
    }
  }
}

void Hooks::RunUpdate() { Run(HookUpdate, "Update", &Component::Update); }
void Hooks::RunLateUpdate() { Run(HookLateUpdate, "LateUpdate", &Component::LateUpdate); }
void Hooks::RunPhysicsStep() { Run(HookPhysicsStep, "PhysicsStep", &Component::PhysicsStep); }
void Hooks::RunFollow() { Run(HookFollow, "Follow", &Component::Follow); }

void Hooks::AddStart(Component* component) { starts.push_back(component); }

bool Hooks::RunStarts() {
  if (starts.empty()) return false;
  // Emptied first, so what a Started call adds waits for the next RunStarts.
  for (Ref<Component> component : std::exchange(starts, {})) {
    if (!component || !component->active || component->started)
      continue;  // an inactive one is listed again when it wakes
    component->started = true;
    Guard(component->TypeName(), "Started", [&] { component->Started(); });
  }
  return true;
}
