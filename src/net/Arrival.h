#pragma once
// Only for the connections' own .cpp files.
#include <memory>

#include "net/messages/packet.pb.h"

struct Arrival {
  network::Packet packet;
  std::unique_ptr<google::protobuf::Message> message;  // if it was taken out of the packet already
};
