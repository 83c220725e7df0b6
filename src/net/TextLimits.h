#pragma once

namespace google::protobuf {
class Message;
}

constexpr int mostEntries = 30'000;  // of one list: a merge names each unit of a stack

// Whether no text and no list of a request is longer than the game ever sends it. The servers ask this of all that
// comes in, so their handlers don't have to.
bool IsWithinLimits(const google::protobuf::Message& request);
