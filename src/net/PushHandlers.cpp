#include "net/PushHandlers.h"

#include "engine/base/Guard.h"
#include "net/messages/packet.pb.h"

std::vector<PushHandlers::Handler>& PushHandlers::All() {
  static std::vector<Handler> handlers;
  return handlers;
}

void PushHandlers::Handle(const network::Packet& packet) {
  for (const Handler& handler : All()) {
    if (handler.type == packet.type()) Guard("PushHandlers", "a push", [&] { handler.call(packet); });
  }
}
