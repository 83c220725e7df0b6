#include "core/EventBus.h"

#include <algorithm>
#include <chrono>

#include "core/Random.h"
#include "engine/base/Guard.h"

void EventPublisher::AddListener(EventListener* listener) {
  if (std::ranges::find(general, listener->self) == general.end()) general.push_back(listener->self);
}

void EventPublisher::AddGameEventListener(GameEventType type, EventListener* listener) {
  std::erase(general, listener->self);
  Listeners& listeners = byType[type];
  if (std::ranges::find(listeners, listener->self) == listeners.end()) listeners.push_back(listener->self);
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
  auto isGone = [](auto& listener) { return !*listener || !(*listener)->IsListening(); };
  std::erase_if(listeners, isGone);
  for (auto& listener : Listeners(listeners)) {
    if (isGone(listener)) continue;
    try {
      (*listener)->HandleEvent(event);
    } catch (...) {
      LogCaught("an event listener", std::string(NameOf(event.type)).c_str());
    }
  }
}
