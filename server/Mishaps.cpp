#include "server/Mishaps.h"

#include "net/messages/packet.pb.h"

std::string Mishaps::Answer(const HandlerTable& handlers, Peer& me, const network::Packet& packet,
                            const HandlerTable::Refused& explain) {
  heard[packet.type()]++;
  const int orAny = packet.id() != 0 ? anyRequest : packet.type();  // what wants no reply is no request
  for (int type : {int(packet.type()), orAny}) {
    if (auto refusal = refusals.extract(type)) return Refuse(packet, refusal.mapped().status, refusal.mapped().textKey);
  }
  answered = packet.type();
  std::string reply = handlers.Answer(me, packet, [&](const Refusal& refusal) {
    refused[packet.type()] = refusal;
    return explain(refusal);
  });
  answered = 0;
  return losses.erase(packet.type()) || losses.erase(orAny) ? "" : reply;
}
