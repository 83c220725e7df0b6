#include <algorithm>

#include "net/messages/players.pb.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/accounts.pb.h"

namespace {

constexpr int disabled = -1, doing = 0, completed = 100, gotReward = 101;

network::TAchievement& Find(Account& account, int id) {
  auto& all = *account.Record().mutable_achievements();
  auto found = std::ranges::find(all, id, &network::TAchievement::id);
  if (found != all.end()) return *found;
  network::TAchievement& added = *all.Add();
  added.set_id(id);
  return added;
}

// What only the client sees counts at once.
void Report(WorldPlayer& me, const network::AchievementUpdated& report) {
  if (report.achievement().id() == 0) return;  // by tag: only the table knows whom that concerns
  network::TAchievement& achievement = Find(me.Me(), report.achievement().id());
  achievement.set_param1(report.achievement().param1());
  achievement.set_state(std::max(achievement.state(), completed));
}

network::GetAchievementReward::Result TakeReward(WorldPlayer& me, const network::GetAchievementReward& request) {
  network::TAchievement& achievement = Find(me.Me(), request.id());
  if (achievement.state() != completed) throw Refusal{StatusCode::CANNOT_DO_NOW};
  achievement.set_state(gotReward);
  return {};
}

network::StartAchievement::Result Start(WorldPlayer& me, const network::StartAchievement& request) {
  Find(me.Me(), request.id()).set_state(doing);
  return {};
}

network::DisableAchievement::Result GiveUp(WorldPlayer& me, const network::DisableAchievement& request) {
  Find(me.Me(), request.id()).set_state(disabled);
  return {};
}

const Handlers handlers{Report, TakeReward, Start, GiveUp};

}  // namespace
