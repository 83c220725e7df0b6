#pragma once
// What a request has changed. Servers may tell so only after their reply; until then the player's records, and every
// price and button that goes by them, are those of before. Ask waits for it.
#include <functional>

#include "engine/frame/Routine.h"

namespace google::protobuf {
class Message;
}

// To be called before the request goes out: then it knows when the player's records have changed that it names, pays
// with or is known to change (net/RequestKinds.cpp).
std::function<bool()> NewsOf(const google::protobuf::Message& request);
// Until that is so, or nothing has come for some seconds.
Routine News(std::function<bool()> isTold);
