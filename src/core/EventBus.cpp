/*
 * Hands game events to listeners through shared cells. Each listener has a cell with its own
 * address, its destructor nulls that cell, and publishers store the cells, so a listener may die
 * without being removed. Dispatch walks a snapshot of each list, so handlers may add, remove or
 * dispatch again in the middle of a delivery. The two globals below serve all publishers and have
 * no lock.
 */
#include "core/EventBus.h"

#include <algorithm>
#include <chrono>

#include "core/Random.h"
#include "engine/base/Guard.h"

namespace {

using Listener = std::shared_ptr<EventListener*>;

int delivering = 0;             // how many deliveries run, one inside the other
std::vector<Listener> dropped;  // from a list since they began: they may still come to them

bool IsGone(EventListener* listener) { return !listener || !listener->IsListening(); }

template <class Condition>
void Drop(std::vector<Listener>& listeners, Condition isOut) {
  std::erase_if(listeners, [&](const Listener& one) {
    const bool leaves = isOut(one);
    // Deliver's snapshots hold raw pointers to cells, so a cell that leaves a list during a
    // delivery must stay alive here, even when its listener is already destroyed.
    if (leaves && delivering > 0) dropped.push_back(one);
    return leaves;
  });
}
void DropGone(std::vector<Listener>& listeners) {
  Drop(listeners, [](const Listener& one) { return IsGone(*one); });
}

void Add(std::vector<Listener>& listeners, const Listener& listener) {
  if (std::ranges::find(listeners, listener) != listeners.end()) return;
  // Of what is seldom told, nobody else would notice who is gone.
  if (listeners.size() == listeners.capacity()) DropGone(listeners);
  listeners.push_back(listener);
}

}  // namespace

EventPublisher::EventPublisher() = default;
EventPublisher::~EventPublisher() = default;

void EventPublisher::AddListener(EventListener* listener) { Add(general, listener->self); }

void EventPublisher::AddGameEventListener(GameEventType type, EventListener* listener) {
  Drop(general, [&](const Listener& one) { return one == listener->self; });
  Add(byType[type], listener->self);
}

void EventPublisher::RemoveListener(EventListener* listener) {
  auto isIt = [&](const Listener& one) { return one == listener->self; };
  Drop(general, isIt);
  for (auto& [type, listeners] : byType) Drop(listeners, isIt);
}

void EventPublisher::DispatchEvent(const GameEvent& event) {
  using Watch = std::chrono::steady_clock;
  bool isSample =
      trace && event.type != GameEventType::SOCKET_GOT_PACKET && Utility::RandomRange(0.0f, 1.0f) < traceShare;
  auto start = isSample ? Watch::now() : Watch::time_point();
  Deliver(general, event);
  if (auto found = byType.find(event.type); found != byType.end()) Deliver(found->second, event);
  if (isSample) trace(event.type, std::chrono::duration<double>(Watch::now() - start).count());
}

void EventPublisher::Deliver(Listeners& listeners, const GameEvent& event) {
  // A handler may grow or shrink `listeners`, which would invalidate iterators into it.
  std::vector<EventListener**> now(listeners.size());
  std::ranges::transform(listeners, now.begin(), &Listener::get);
  bool someAreGone = false;
  delivering++;
  for (EventListener** listener : now) {
    if (IsGone(*listener)) {
      someAreGone = true;
      continue;
    }
    // One listener that throws does not keep the event from those after it.
    try {
      (*listener)->HandleEvent(event);
    } catch (...) {
      LogCaught("an event listener", std::string(NameOf(event.type)).c_str());
    }
  }
  if (someAreGone) DropGone(listeners);
  // Only the outermost delivery clears. When a handler dispatches again the count goes 1, 2, 1, 0,
  // and the outer snapshot still needs its cells after the inner one is done.
  if (--delivering == 0) dropped.clear();
}
