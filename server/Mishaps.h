#pragma once
// What goes wrong on purpose, so that a test sees what the client makes of it. All by the type of the request.
#include <map>
#include <set>
#include <string>

#include "server/Handlers.h"

struct Mishaps {
  static constexpr int anyRequest = 0;  // in place of a type

  std::map<int, Refusal> refusals;  // the next such request is refused, and nothing is done
  std::set<int> losses;             // the next one is done, but its reply never arrives
  std::map<int, int> heard;         // how many have come
  std::map<int, Refusal> refused;   // the last of those that were not refused on purpose
  int answered = 0;                 // the type of what is being answered right now

  // As HandlerTable::Answer, but for these.
  std::string Answer(const HandlerTable& handlers, Peer& me, const network::Packet& packet,
                     const HandlerTable::Refused& explain);
};
