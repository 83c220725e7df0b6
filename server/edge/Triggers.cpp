#include "server/edge/Triggers.h"

#include "engine/base/Log.h"
#include "net/messages/field.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"

static auto& ByType() {
  static std::map<int, decltype(TriggerHandlers::Entry::handler)> all;
  return all;
}

static void Trigger(EdgePlayer& me, const network::GameEventTriggered& event) {
  auto found = ByType().find(event.type());
  if (found == ByType().end() || !me.room) return LogInfo("Nothing answers the game event {}", event.type());
  found->second(me, event);
}

const Handlers handlers{Trigger};

TriggerHandlers::TriggerHandlers(std::initializer_list<Entry> entries) {
  for (auto [type, handler] : entries) {
    if (!ByType().emplace(type, handler).second) StopForTwo("handlers for the game event", type);
  }
}
