#include "server/Mishaps.h"

#include "net/messages/packet.pb.h"

std::string Mishaps::Answer(const HandlerTable& handlers, Peer& me, const network::Packet& packet,
                            const HandlerTable::Refused& refused) {
  heard[packet.type()]++;
  if (auto refusal = refusals.extract(packet.type())) return Refuse(packet, refusal.mapped());
  std::string reply = handlers.Answer(me, packet, refused);
  return losses.erase(packet.type()) ? "" : reply;
}
