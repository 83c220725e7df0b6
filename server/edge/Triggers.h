#pragma once
// What players tell the edge server about a game within a room, by GameEventTypes. A subject lists what it answers:
//   const TriggerHandlers triggers{{GameEventTypes::TUTORIAL_SPAWN_UNITS, Spawn}};
#include <initializer_list>

#include "net/messages/Names.h"

class EdgePlayer;

class TriggerHandlers {
 public:
  struct Entry {
    int type;
    void (*handler)(EdgePlayer&, const network::GameEventTriggered&);
  };
  TriggerHandlers(std::initializer_list<Entry> entries);
};
