// The rewards of goals, and progress that only the client sees.
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/progress.pb.h"
#include "net/records/Parameters.h"
#include "rules/Goals.h"
#include "server/Players.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"

using network::GetAchievementReward;
using network::TAchievement;

constexpr int handedOver = 1;  // `Param2` of a goal to get something

// Nobody is believed about what the servers count themselves.
static bool MayBeReported(const ResourceAchievement& goal) {
  auto isCounted = [](Tag tag) {
    bool isDeed = tag >= Tag::ACH_WIN && tag <= Tag::ACH_SPAWN_PET_LEVEL_EXP && tag != Tag::ACH_RECOMMEND_SHOP_ITEM;
    return isDeed || tag == Tag::CONQUER || tag == Tag::MAIN_QUEST || tag == Tag::ACH_DAILY_REWARD ||
           tag == Tag::ACH_WEEKLY_REWARD;
  };
  return goal.ContainsTag(Tag::CLIENT_ACHIEVEMENT) ||
         (goal.subIDs.empty() && std::ranges::none_of(goal.tags, isCounted));
}

static void Report(WorldPlayer& player, const network::AchievementUpdated& report) {
  Account& me = player.Me();
  auto advance = [&](const ResourceAchievement* goal) {
    if (goal && MayBeReported(*goal)) AdvanceGoal(me, *goal);
  };
  advance(ResourceAchievement::Get(report.achievement().id()));
  if (auto tag = ParseEnum<Tag>(report.tag()))
    std::ranges::for_each(ResourceManager::Get().GetAchievementsByTag(*tag), advance);
}

static GetAchievementReward::Result Claim(WorldPlayer& player, const GetAchievementReward& request) {
  Account& me = player.Me();
  const ResourceAchievement* goal = ResourceAchievement::Get(request.id());
  if (!goal || !IsRunning(goal->startAt, goal->untilAt)) throw Refusal{StatusCode::NOT_EXIST_ACHIEVEMENT};
  GetAchievementReward::Result result;
  Claiming claim{{player, me, *goal, request, result}};
  if (!FollowRule(claim)) ClaimByTable(claim);
  return result;
}

const Handlers handlers{Report, Claim};

void ClaimByTable(Claiming& claim) {
  if (claim.request.special()) throw Refusal{StatusCode::CANNOT_DO_NOW};
  const ResourceItem* box = ResourceItem::Get(claim.row.rewardItemID);
  const AddItemGroup* chosen =
      box ? box->AddItemGroupsByID(AchievementOf(claim.me, claim.row.id).reward_id()) : nullptr;
  CloseGoal(claim);
  const std::vector<AddItem>& own = claim.row.addItems;
  claim.Show(Give(claim.me, chosen                             ? chosen->addItems.Values()
                            : box && box->addItems.Count() > 0 ? box->addItems.Values()
                                                               : own));
}

void CloseGoal(Claiming& claim) {
  Account& me = claim.me;
  const ResourceAchievement& goal = claim.row;
  TAchievement& own = AchievementOf(me, goal.id);
  if (claim.request.buy() && own.state() == GoalState::DOING && goal.cashPrice > 0) {
    Pay(me, ItemIDs::RUBY, goal.cashPrice);
    AdvanceGoal(me, goal, TargetOf(goal) - GoalProgress(own));
  }
  Demand(MayClaim(me, goal));
  own.set_state(GoalState::GOT_REWARD);
  if (goal.ContainsTag(Tag::ACH_GOT_ITEM) && goal.param2 == handedOver)
    Pay(me, {{goal.param1, std::min<int64_t>(CountOf(me, goal.param1), TargetOf(goal))}});
  if (goal.ContainsTag(Tag::REPEAT)) {
    GoalProgress.Set(own, std::max(GoalProgress(own) - TargetOf(goal), 0));
    own.set_state(GoalProgress(own) >= TargetOf(goal) ? GoalState::COMPLETED : GoalState::DOING);
  }
  const ResourceAchievement* quest = goal.IsMission() ? nullptr : ResourceAchievement::Get(goal.mainID);
  if (quest) AdvanceGoal(me, *quest);
  if (goal.type == AchievementType::DAILY || goal.type == AchievementType::MISSION_DAILY)
    CountDeed(me, {Tag::ACH_DAILY_REWARD, goal.id});
  if (goal.type == AchievementType::WEEKLY) CountDeed(me, {Tag::ACH_WEEKLY_REWARD, goal.id});
}
