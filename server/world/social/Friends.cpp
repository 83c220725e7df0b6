#include "net/messages/social.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"

namespace {

// There are none yet.
network::GetFriends::Result GetFriends(WorldPlayer& me, const network::GetFriends&) {
  me.Me();
  return {};
}

const Handlers handlers{GetFriends};

}  // namespace
