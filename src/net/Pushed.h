#pragma once
// What a server has just said, for who hears of it by an event:
//
//   if (auto got = Pushed<network::ShowGotItems>(event)) ...
#include <optional>

#include "core/EventBus.h"
#include "net/Envelope.h"

const network::Packet* PacketOf(const GameEvent& event, int type);  // null when the event is about something else

template <class Record>
std::optional<Record> Pushed(const GameEvent& event) {
  static const int type = Utility::TypeOf(Record());
  const network::Packet* packet = PacketOf(event, type);
  return packet ? std::optional(Utility::Get<Record>(*packet)) : std::nullopt;
}
