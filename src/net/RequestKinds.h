#pragma once
// What belongs to a kind of request, whoever sends it. Ask goes by it (shell/Ask.h), so that no screen can forget it.

namespace google::protobuf {
class Message;
}

struct RequestKind {
  int type;                      // a Packet.Type
  bool isLookUp = false;         // it changes nothing, and may be lost without a word
  bool skipRefreshEdge = false;  // see RequestOptions
  // What it changes beside the items and goals that it names: see NewsOf
  int changes = 0;             // the data id of a record
  bool changesPlayer = false;  // the player's own
};
RequestKind KindOf(const google::protobuf::Message& request);
