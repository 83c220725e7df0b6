#pragma once
// Only for the connections' own .cpp files.
#include "net/Link.h"
#include "net/messages/packet.pb.h"

struct Link::Arrival {
  network::Packet packet;
  std::unique_ptr<google::protobuf::Message> message;
};
