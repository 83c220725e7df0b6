#include "net/Pushed.h"

#include "net/messages/packet.pb.h"

const network::Packet* PacketOf(const GameEvent& event, int type) {
  auto* packet = event.type == GameEventType::SOCKET_GOT_PACKET ? event.args[0].As<network::Packet>() : nullptr;
  return packet && packet->type() == type ? packet : nullptr;
}
