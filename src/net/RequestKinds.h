#pragma once
// What belongs to a kind of request, whoever sends it. Ask goes by it (shell/Ask.h), so that no screen can forget it.

namespace google::protobuf {
class Message;
}

struct RequestKind {
  int type;                      // a Packet.Type
  bool isLookUp = false;         // it changes nothing, and may be lost without a word
  bool changesPlayer = true;     // what the player has: a server may tell it after its reply
  bool skipRefreshEdge = false;  // see RequestOptions
};
RequestKind KindOf(const google::protobuf::Message& request);
