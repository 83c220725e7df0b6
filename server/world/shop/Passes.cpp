// Passes with levels, roads of goals, and the pass of the day.
#include "rules/Passes.h"

#include <nlohmann/json.hpp>

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/records/Parameters.h"
#include "rules/Offers.h"
#include "server/LocalServers.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/model/Mail.h"
#include "server/model/Periods.h"
#include "server/model/Variables.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

constexpr int oneStep = 1;  // BuyCashItem's `param1`

const ResourceManager& Tables() { return ResourceManager::Get(); }
const auto& MissionsOf(const ResourceItem& pass) { return Tables().GetAchievementsBySeasonID(pass.id); }
bool IsShared(const ResourceItem& pass) { return pass.globvarMinLongValue.Has(); }

std::vector<const ResourceItem*> PassesThatRun(bool run) {
  std::vector<const ResourceItem*> passes;
  for (ItemType type : {ItemType::SEASON_PASS, ItemType::EVENT_PASS}) {
    for (const ResourceItem* pass : Tables().GetItemsByType(type)) {
      if (IsRunning(pass->startAt, pass->untilAt) == run) passes.push_back(pass);
    }
  }
  return passes;
}
std::vector<const ResourceItem*> RunningPasses() { return PassesThatRun(true); }

// A level for each of its missions that is done, or for each goal that all players together have reached.
TItem& Climb(Account& account, const ResourceItem& pass) {
  int level = 0;
  for (const ResourceAchievement* mission : MissionsOf(pass)) level += HasAchieved(account, mission->id);
  for (auto [key, goal] : pass.globvarMinLongValue.Entries())
    level += GetVariable(account.accounts, ofAllPlayers, pass.globvarID) >= goal;
  TItem& own = RecordOf(account, pass.id);
  own.set_level(std::min(level, pass.maxLevel));
  return own;
}

void PostRewards(Account& account, const Gifts& rewards) {
  if (!rewards.empty()) SendMail(account, {.text = "Mail_PassRewards", .gifts = {rewards.begin(), rewards.end()}});
}

Gifts RewardsOf(Account& account, const ResourceItem& pass, int track, int taken, int reached) {
  Gifts rewards;
  const AddItemGroup* group = Utility::TryGet(pass.addItemGroups, track);
  for (int step = taken; group && step < reached; step++) {
    if (const AddItem* reward = group->addItems.GetSafe(step)) rewards.MergeFrom(Draw(account, {*reward}));
  }
  return rewards;
}

// What was reached and not taken, when the pass ends or begins anew
void SendRewards(Account& account, const ResourceItem& pass) {
  const TItem* known = account.ItemRecord(pass.id);
  if (!known || known->level() < 1) return;
  TItem& own = RecordOf(account, pass.id);
  Gifts rewards;
  for (int track = 0; track < std::ssize(pass.addItemGroups); track++) {
    const int taken = RewardsTaken(own, track);
    if (!HasTrack(own, track) || taken >= own.level()) continue;
    rewards.MergeFrom(RewardsOf(account, pass, track, taken, own.level()));
    SetRewardsTaken(own, track, own.level());
  }
  PostRewards(account, rewards);
}

// The same for a road's goals, which have their own rewards
void SendRewards(Account& account, const std::vector<const ResourceAchievement*>& goals) {
  Gifts untaken;
  for (const ResourceAchievement* goal : goals) {
    if (!goal || StateOfGoal(account, goal->id) != GoalState::COMPLETED) continue;
    untaken.MergeFrom(Draw(account, goal->addItems));
    AchievementOf(account, goal->id).set_state(GoalState::GOT_REWARD);
  }
  PostRewards(account, untaken);
}

void ClimbAll(Account& account) {
  for (const ResourceItem* pass : RunningPasses()) Climb(account, *pass);
  for (const ResourceItem* pass : PassesThatRun(false)) SendRewards(account, *pass);
}

void ClaimNext(Using& use) {
  if (!IsRunning(use.row.startAt, use.row.untilAt)) throw Refusal{StatusCode::CANNOT_DO_NOW};
  TItem& own = Climb(use.me, use.row);
  const int track = use.request.param1(), taken = RewardsTaken(own, track);
  const AddItemGroup* rewards = Utility::TryGet(use.row.addItemGroups, track);
  const AddItem* reward = rewards && taken < own.level() ? rewards->addItems.GetSafe(taken) : nullptr;
  if (!reward || !HasTrack(own, track)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoReward"};
  SetRewardsTaken(own, track, taken + 1);
  use.Show(Give(use.me, std::vector{*reward}));
}

void BuyStep(Buying& purchase) {
  const ResourceItem& pass = purchase.row;
  TItem& own = Climb(purchase.me, pass);
  const int price = StepPriceOf(pass, own);
  auto next = std::ranges::find_if(MissionsOf(pass), [&](auto* one) { return !HasAchieved(purchase.me, one->id); });
  if (price < 1 || next == MissionsOf(pass).end() || !IsRunning(pass.startAt, pass.untilAt))
    throw Refusal{StatusCode::NOT_BUYABLE};
  Pay(purchase.me, ItemIDs::RUBY, price);
  AdvanceGoal(purchase.me, **next, TargetOf(**next));
  own.set_count(own.count() + 1);
  Climb(purchase.me, pass);
}

bool WasPaidLastMonth(const Buying& purchase) {
  const auto receipt = nlohmann::json::parse(purchase.request.receipt(), nullptr, false);
  const double paidAt = receipt.is_object() ? receipt.value("paidAt", Utility::GetSystemTime()) : 0;
  return DateManager::GetYearMonthInteger(Utility::FromSeconds(paidAt)) <
         DateManager::GetYearMonthInteger(ServerDate());
}

// One of a month that has ended before the payment came brings what was reached in it.
void BuyTrack(Buying& purchase) {
  const PaidTrack track = TrackOf(purchase.row);
  PayForPurchase(purchase);
  TItem& own = RecordOf(purchase.me, track.pass->id);
  if (own.exp() > 0 && WasPaidLastMonth(purchase))
    PostRewards(purchase.me, RewardsOf(purchase.me, *track.pass, track.number, 0, own.exp()));
  else
    OpenTrack(own, track.number);
  purchase.Show(Give(purchase.me, purchase.row.addItems));
}

bool IsTrack(const ResourceItem& row) { return TrackOf(row).pass; }

// The goals of a paid track are those of its permit.
void ClaimStep(Claiming& claim) {
  for (const ResourceItem* pass : Tables().GetItemsByTag(Tag::GAME_PASS_WORKS_ONLY_ACH)) {
    for (auto [track, permitID] : pass->targetItemID.Entries()) {
      const ResourceItem* permit = ResourceItem::Get(permitID);
      const bool isPaid = permit && std::ranges::count(permit->achievementIDs, claim.row.id) > 0;
      if (isPaid && CountOf(claim.me, permitID) < 1) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoReward"};
    }
  }
  ClaimByTable(claim);
}

// --- The daily pass: each of its goals has a second gift, for who has paid.

bool HasSecondGift(Account& account, const ResourceAchievement& goal) {
  const network::TAchievement* own = account.GoalRecord(goal.id);
  return own && own->state() >= GoalState::COMPLETED && PassRewardTaken(*own) == 0 &&
         CountOf(account, ItemIDs::UTILITY_DAILY_RAROREV_PASS_BONUS) > 0;
}

void ClaimDailyStep(Claiming& claim) {
  if (!claim.request.special()) return ClaimByTable(claim);
  if (!HasSecondGift(claim.me, claim.row)) throw Refusal{StatusCode::CANNOT_DO_NOW};
  PassRewardTaken.Set(AchievementOf(claim.me, claim.row.id), 1);
  claim.Show(Give(claim.me, claim.row.specialAddItems));
}

void SendSecondGifts(Account& account) {
  Gifts untaken;
  for (const ResourceAchievement* goal : Tables().GetAchievementsByType(AchievementType::RAROREV_PASS)) {
    if (!HasSecondGift(account, *goal)) continue;
    untaken.MergeFrom(Draw(account, goal->specialAddItems));
    PassRewardTaken.Set(AchievementOf(account, goal->id), 1);
  }
  PostRewards(account, untaken);
}

void BeginDailyPass(Account& account, const NewDay& day) {
  SendSecondGifts(account);
  if (day.daysSince > 0) SendRewards(account, Tables().GetAchievementsByType(AchievementType::RAROREV_PASS));
  RestartGoals(account, AchievementType::RAROREV_PASS);
}

// --- What was paid for and reached comes by mail when the payment's time is over.

// Of a free track or of a permit: the row that names their goals
void SendRewardsOfRoad(Account& account, const ResourceItem& track) {
  std::vector<const ResourceAchievement*> goals;
  for (int goalID : track.achievementIDs) goals.push_back(ResourceAchievement::Get(goalID));
  SendRewards(account, goals);
}

// A road takes no reached reward with it. One of each year begins anew: RecurringGoals.cpp.
void EndRoads(Account& account) {
  for (const ResourceItem* road : Tables().GetItemsByTag(Tag::GAME_PASS_WORKS_ONLY_ACH)) {
    if (!IsRunning(road->startAt, road->untilAt)) SendRewardsOfRoad(account, *road);
  }
}

void EndPayment(Account& account, const TItem& ended) {
  if (ended.data_id() == ItemIDs::UTILITY_DAILY_RAROREV_PASS_BONUS) return SendSecondGifts(account);
  for (const ResourceItem* pass : Tables().GetItemsByTag(Tag::GAME_PASS_WORKS_ONLY_ACH)) {
    for (auto [track, permitID] : pass->targetItemID.Entries()) {
      if (permitID == ended.data_id()) SendRewardsOfRoad(account, *ResourceItem::Get(permitID));
    }
  }
}

// --- Seasons: a pass tagged MONTHLY begins anew each month.

void BeginSeason(Account& account, const NewDay& day) {
  for (const ResourceItem* pass : RunningPasses()) {
    if (!day.isNewMonth || day.daysSince == 0 || !pass->ContainsTag(Tag::MONTHLY)) continue;
    SendRewards(account, *pass);
    TItem& own = RecordOf(account, pass->id);
    own.set_exp(HasTrack(own, 1) ? 0 : own.level());  // for a payment that is still on its way
    BeginAnew(own);
    for (const ResourceAchievement* mission : MissionsOf(*pass)) RestartGoal(account, *mission);
  }
  ClimbAll(account);
}

// Shared goals count defeated monsters. The residents do their share each day.
void CountResidents(LocalServers& servers, const NewDay& day) {
  const int each = GameData::Get().GetInt("SharedPassResidentsPerDay", 0), dayOfMonth = day.date % 100;
  for (const ResourceItem* pass : RunningPasses()) {
    if (!IsShared(*pass)) continue;
    if (day.isNewMonth && pass->ContainsTag(Tag::MONTHLY)) {
      for (Account& account : servers.accounts.All()) {  // also who has not been here since: the rewards come by mail
        const TItem* known = account.ItemRecord(pass->id);
        if (!known) continue;
        const int reached = known->level();  // maybe in a better month, since which the player is away
        TItem& own = Climb(account, *pass);
        own.set_level(std::max(own.level(), reached));
      }
      SetVariable(servers.accounts, ofAllPlayers, pass->globvarID, each * dayOfMonth);
    } else {
      AddToVariable(servers.accounts, ofAllPlayers, pass->globvarID, int64_t(each) * day.daysSince);
    }
  }
}

void CountDefeat(Account& account, const Deed& deed) {
  if (deed.isShared) return;
  const ResourceItem* pass = Tables().ResEventPass(ServerDate());
  if (pass && IsShared(*pass)) AddToVariable(account.accounts, ofAllPlayers, pass->globvarID, deed.count);
}

const RulesByKind rules{{IsPass, ClaimNext},
                        {IsTrack, BuyTrack},
                        {IsPass, BuyStep, {oneStep}},
                        {AchievementType::SEASON, ClaimStep},
                        {AchievementType::RAROREV_PASS, ClaimDailyStep}};
const OnNewDay onNewDay{BeginSeason}, ofDailyPass{BeginDailyPass};
const OnEverySecond onEverySecond{ClimbAll}, ofRoads{EndRoads};
const OnSignOut onSignOut{ClimbAll};  // with what was done in the last second
const OnExpired onExpired{EndPayment};
const OnServersNewDay onServersNewDay{CountResidents};
const DeedListeners listeners{{Tag::ACH_DEFEAT_MONSTER, CountDefeat}};

// A third of the way on each
const Prepared veteran("veteran", [](Account& account) {
  for (const ResourceItem* pass : RunningPasses()) {
    const auto& missions = MissionsOf(*pass);
    for (const ResourceAchievement* mission : missions)
      AdvanceGoal(account, *mission, TargetOf(*missions[missions.size() / 3]) * 3 / 4);
  }
});

}  // namespace
