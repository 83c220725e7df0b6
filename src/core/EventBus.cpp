#include "core/EventBus.h"

#include <algorithm>
#include <chrono>

#include "core/Random.h"
#include "engine/base/Guard.h"

namespace {

bool IsGone(const std::shared_ptr<EventListener*>& listener) { return !*listener || !(*listener)->IsListening(); }

void Add(auto& listeners, const std::shared_ptr<EventListener*>& listener) {
  if (std::ranges::find(listeners, listener) != listeners.end()) return;
  // Of what is seldom told, nobody else would notice who is gone.
  if (listeners.size() == listeners.capacity()) std::erase_if(listeners, IsGone);
  listeners.push_back(listener);
}

}  // namespace

void EventPublisher::AddListener(EventListener* listener) { Add(general, listener->self); }

void EventPublisher::AddGameEventListener(GameEventType type, EventListener* listener) {
  std::erase(general, listener->self);
  Add(byType[type], listener->self);
}

void EventPublisher::RemoveListener(EventListener* listener) {
  std::erase(general, listener->self);
  for (auto& [type, listeners] : byType) std::erase(listeners, listener->self);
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
  std::erase_if(listeners, IsGone);
  for (auto& listener : Listeners(listeners)) {
    if (IsGone(listener)) continue;
    try {
      (*listener)->HandleEvent(event);
    } catch (...) {
      LogCaught("an event listener", std::string(NameOf(event.type)).c_str());
    }
  }
}
