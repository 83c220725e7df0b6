/*
 * Answers each request for rankings with an empty result, after fetching the asking player's
 * account.
 */
#include "net/messages/rankings.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"

namespace {

// There are none yet.
network::GetRankings::Result GetRankings(WorldPlayer& me, const network::GetRankings&) {
  me.Me();
  return {};
}

const Handlers handlers{GetRankings};

}  // namespace
