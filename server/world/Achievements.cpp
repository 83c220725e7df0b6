/*
 * Moves achievements through their states as the client asks: a report completes one, taking the
 * reward closes it, and others start it or give it up. The state in the account's record decides
 * whether a reward is due.
 */
#include <algorithm>

#include "data/ResourceAchievement.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "server/Goals.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/accounts.pb.h"

namespace {

// The order of the numbers matters, as Report keeps the larger state.
constexpr int disabled = -1, doing = 0, completed = 100, gotReward = 101;

// What only the client sees counts at once.
void Report(WorldPlayer& me, const network::AchievementUpdated& report) {
  if (report.achievement().id() == 0) return;  // by tag: only the table knows whom that concerns
  network::TAchievement& achievement = AchievementOf(me.Me(), report.achievement().id());
  achievement.set_param1(report.achievement().param1());
  // From 0 or -1 this becomes 100, but 101 stays, so a repeated report does not make a taken
  // reward due again.
  achievement.set_state(std::max(achievement.state(), completed));
}

network::GetAchievementReward::Result TakeReward(WorldPlayer& me, const network::GetAchievementReward& request) {
  network::TAchievement& achievement = AchievementOf(me.Me(), request.id());
  if (achievement.state() != completed) throw Refusal{StatusCode::CANNOT_DO_NOW};
  // Set before the items are added, so that the same request sent again is refused.
  achievement.set_state(gotReward);
  CountStep(me.Me(), request.id());
  network::GetAchievementReward::Result result;
  const ResourceAchievement* goal = ResourceAchievement::Get(request.id());
  // Without a row in the table the state still changes, but the reply lists no items.
  if (!goal) return result;
  for (const AddItem& line : goal->addItems) {
    me.Me().Add(line.id, line.count);
    network::TItem& item = *result.add_add_items();
    item.set_data_id(line.id);
    item.set_count(line.count);
  }
  return result;
}

network::StartAchievement::Result Start(WorldPlayer& me, const network::StartAchievement& request) {
  AchievementOf(me.Me(), request.id()).set_state(doing);
  return {};
}

network::DisableAchievement::Result GiveUp(WorldPlayer& me, const network::DisableAchievement& request) {
  AchievementOf(me.Me(), request.id()).set_state(disabled);
  return {};
}

const Handlers handlers{Report, TakeReward, Start, GiveUp};

}  // namespace
