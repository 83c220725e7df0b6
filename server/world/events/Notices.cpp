#include "net/messages/notices.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"

namespace {

// There are none yet.
network::GetNotices::Result GetNotices(WorldPlayer& me, const network::GetNotices&) {
  me.Me();
  return {};
}

const Handlers handlers{GetNotices};

}  // namespace
