/*
 * Limits how fast a player makes requests: each pushes the player's time half a second on, and one
 * is refused while that time is over 25 seconds ahead.
 */
#include "server/model/Pace.h"

#include <map>

#include "core/Clock.h"
#include "net/messages/players.pb.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Subjects.h"

namespace {

std::map<int64_t, double> spentUntil;  // by player; runs ahead of the clock with each request

const OnServersStart onServersStart{[](LocalServers&) { spentUntil.clear(); }};

}  // namespace

void KeepPace(Account& account) {
  constexpr double eachSecond = 2, secondsSavedUp = 25;
  const double now = Utility::GetSystemTime(), latest = now + secondsSavedUp;
  // Times behind the clock hold nothing worth keeping. Accepted requests end at most half a second
  // past the latest, so anything beyond a full second means the clock went back.
  std::erase_if(spentUntil, [&](auto& one) { return one.second < now || one.second > latest + 1; });  // the clock jumps
  double& until = spentUntil.try_emplace(account.Player().id(), now).first->second;
  if (until > latest) throw Refusal{StatusCode::CANNOT_DO_NOW};
  until += 1 / eachSecond;
}
