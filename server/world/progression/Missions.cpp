// Missions are offered, and run only once they are started: each special one once, the promotion of the player's grade,
// and every day a few daily ones that the dice deal.
#include "rules/Missions.h"

#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/AchIDs.h"
#include "net/messages/progress.pb.h"
#include "rules/Dice.h"
#include "rules/Goals.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/accounts.pb.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"

namespace {

using enum AchievementType;
using Missions = std::vector<const ResourceAchievement*>;

// The result is a list of its own, so callers may change the state of the missions while they go
// through it.
Missions MissionsIn(int state, Account& account, AchievementType type) {
  Missions found;
  for (const ResourceAchievement* mission : ResourceManager::Get().GetAchievementsByType(type)) {
    if (StateOfGoal(account, mission->id) == state) found.push_back(mission);
  }
  return found;
}

// Steps follow their mission. Those that are disabled already are skipped when disabling; any
// other state restarts every step, so that progress begins anew.
void SetSteps(Account& account, const ResourceAchievement& mission, int state) {
  for (int id : mission.subIDs) {
    const ResourceAchievement* step = ResourceAchievement::Get(id);
    if (step && (state != GoalState::DISABLED || StateOfGoal(account, id) != state)) RestartGoal(account, *step, state);
  }
}

// A disabled mission is back in the pile from which OfferPromotion, DealDailies and OfferMissions
// take theirs, so it can be offered again.
void Withdraw(Account& account, const ResourceAchievement& mission) {
  RestartGoal(account, mission, GoalState::DISABLED);
  SetSteps(account, mission, GoalState::DISABLED);
}

// --- Waiting times

int LimitItemOf(const ResourceAchievement& mission) {
  // 0 stands for no waiting time, and Fail then sets no limit: that is the case for the special
  // missions.
  return mission.type == MISSION_DAILY     ? ItemIDs::MISSION_DAILY_LIMIT
         : mission.type == MISSION_PROMOTE ? ItemIDs::MISSION_PROMOTE_LIMIT
                                           : 0;
}

uint32_t PauseAfterFailure() { return uint32_t(GameData::Get().GetInt("MissionFailCooltimeSeconds", 0)); }

void LimitUntil(Account& account, int limitItemID, uint32_t until) {
  network::TItem& limit = RecordOf(account, limitItemID);
  limit.set_count(1);
  // The later time wins, so a short pause after a failure can't cut short a wait that lasts until
  // tomorrow.
  limit.set_until_at(std::max(limit.until_at(), until));
}

bool IsDayDone(Account& account) {
  // A daily mission counts for the day while its reward is marked as taken. BeginDay withdraws
  // those, and with that the count is back at none.
  return std::ssize(MissionsIn(GoalState::GOT_REWARD, account, MISSION_DAILY)) >= DailyMissionsADay(account);
}

// A promotion or a gift may allow more when the day was over already.
void ReopenDay(Account& account) {
  const network::TItem* limit = account.ItemRecord(ItemIDs::MISSION_DAILY_LIMIT);
  // Only a wait that reaches further than a failure could make it is taken for the end of the day.
  // With a pause of 600 seconds, one that ends 601 seconds from now is reopened, and one that ends
  // in 600 is left to run out.
  const bool awaitsTomorrow = limit && limit->until_at() > ServerSeconds() + PauseAfterFailure();
  if (awaitsTomorrow && !IsDayDone(account))
    RecordOf(account, ItemIDs::MISSION_DAILY_LIMIT).set_until_at(ServerSeconds());
}

// No other one outlasts the day, unless the clock was set back.
void EndLongerWaits(Account& account) {
  for (int id : {ItemIDs::MISSION_DAILY_LIMIT, ItemIDs::MISSION_PROMOTE_LIMIT}) {
    network::TItem* limit = account.FindItemByDataID(id);
    // A wait can only become shorter here: one that has 200 seconds left keeps them with a pause
    // of 600, one with 5000 left is cut to 600.
    if (limit) limit->set_until_at(std::min(limit->until_at(), ServerSeconds() + PauseAfterFailure()));
  }
}

// --- Offers

bool IsInSeason(const ResourceAchievement& mission) {
  return mission.visible && IsRunning(mission.startAt, mission.untilAt);
}

void Offer(Account& account, const ResourceAchievement& mission) {
  AchievementOf(account, mission.id).set_state(GoalState::READY);
  // The reward is drawn when the mission is offered, by the percent of each group, and its id is
  // kept. So it is fixed before the player decides, and claiming doesn't roll again. Without a box
  // or a group no id is set.
  const ResourceItem* box = ResourceItem::Get(mission.rewardItemID);
  const AddItemGroup* reward =
      box ? Dice::Pick(box->addItemGroups, [](auto& group) { return group.percent; }) : nullptr;
  if (reward) AchievementOf(account, mission.id).set_reward_id(reward->id);
}

// Those in `putBack` come again only when there are no others.
void DealDailies(Account& account, const Missions& putBack = {}) {
  if (OfMissionGrade(account, "MissionDailyLimit") < 1) return;
  const int lowest = OfMissionGrade(account, "MissionDailyMinGrade"),
            highest = OfMissionGrade(account, "MissionDailyMaxGrade");
  auto fits = [&](auto* one) {
    return IsInSeason(*one) && one->grade >= lowest && one->grade <= highest && IsForLevelOf(account, *one) &&
           !IsLockedByParent(account, *one);
  };
  // Offers that no longer fit, say after a change of grade or season, go first, so that their
  // places are filled again below.
  for (const ResourceAchievement* offered : MissionsIn(GoalState::READY, account, MISSION_DAILY)) {
    if (!fits(offered)) Withdraw(account, *offered);
  }
  // Missions that are offered, running or waiting for their reward each hold a place; those with
  // the reward taken don't. With 3 offers, one of them running and one ready, a single new one is
  // dealt.
  int wanted = GameData::Get().GetInt("MissionDailyOffers", 3);
  for (int state : {GoalState::READY, GoalState::DOING, GoalState::COMPLETED})
    wanted -= int(MissionsIn(state, account, MISSION_DAILY).size());
  for (; wanted > 0; wanted--) {
    // The pile is read again for each place, since the offer just made has left it. With an old
    // list the same mission could be dealt twice.
    const Missions pile = MissionsIn(GoalState::DISABLED, account, MISSION_DAILY);
    auto* dealt = Dice::Pick(pile, [&](auto* one) { return fits(one) && std::ranges::count(putBack, one) == 0; });
    // Second try, with those put back allowed. If even that finds none, the places stay empty
    // until the next deal.
    if (!dealt) dealt = Dice::Pick(pile, fits);
    if (!dealt) return;
    Offer(account, **dealt);
  }
}

void OfferPromotion(Account& account) {
  // One pass does either of two things: a master gets the promotion of the grade from the disabled
  // ones, and who lacks mastery loses the one on offer. A promotion that is running is in neither
  // list and stays.
  const bool isMaster = !LackingMasteryOf(account);
  for (const ResourceAchievement* mission :
       MissionsIn(isMaster ? GoalState::DISABLED : GoalState::READY, account, MISSION_PROMOTE)) {
    if (!isMaster) Withdraw(account, *mission);
    if (isMaster && IsInSeason(*mission) && mission->grade == MissionGradeOf(account)) Offer(account, *mission);
  }
}

void OfferMissions(Account& account, const Missions& putBack = {}) {
  // Only disabled ones are looked at, so a special mission that was rewarded, and is not
  // withdrawn, doesn't come back.
  for (const ResourceAchievement* mission : MissionsIn(GoalState::DISABLED, account, MISSION_EVENT)) {
    if (IsInSeason(*mission)) Offer(account, *mission);
  }
  OfferPromotion(account);
  DealDailies(account, putBack);
}

void BeginStanding(Account& account) {
  network::TPlayerPublic& known = *account.Player().mutable_public_();
  // Runs at each sign-in as well, so the level is only raised to 1 where it was lower, never
  // reset.
  known.set_mission_level(std::max(known.mission_level(), 1));
  known.set_mission_grade(MissionGradeOf(account));
}

void Welcome(Account& account) {
  BeginStanding(account);
  OfferMissions(account);
}

// What runs or waits for its reward stays.
void BeginDay(Account& account, const NewDay&) {
  EndLongerWaits(account);
  // Untouched offers make room for a new hand, and the rewarded ones return to the pile, which
  // also lets IsDayDone count from nothing.
  for (int state : {GoalState::READY, GoalState::GOT_REWARD}) {
    for (const ResourceAchievement* mission : MissionsIn(state, account, MISSION_DAILY)) Withdraw(account, *mission);
  }
  OfferMissions(account);
}

// Trades all offers that were not started for new ones. The old hand is remembered before it is
// withdrawn and passed on as put back, so that the same missions return only if the pile has
// nothing else that fits.
void ChangeDailies(Buying& purchase) {
  const Missions offered = MissionsIn(GoalState::READY, purchase.me, MISSION_DAILY);
  // Checked before the payment, so that nobody pays for a change of nothing. The count must be 1,
  // because one purchase changes the whole hand.
  if (offered.empty() || purchase.request.cnt() != 1) throw Refusal{StatusCode::CANNOT_DO_NOW};
  PayForPurchase(purchase);
  for (const ResourceAchievement* mission : offered) Withdraw(purchase.me, *mission);
  DealDailies(purchase.me, offered);
}

// --- From the start to the reward

const ResourceAchievement& MissionIn(int state, Account& account, int id) {
  // Gate for requests that name a mission by id. Steps are refused, since they start and end only
  // along with the mission they belong to, and so is a mission in any other state than the one
  // asked for.
  const ResourceAchievement* mission = ResourceAchievement::Get(id);
  if (!mission) throw Refusal{StatusCode::NOT_EXIST_ACHIEVEMENT};
  bool isMission = mission->IsMission() && mission->type != MISSION_SUB;
  if (!isMission || StateOfGoal(account, id) != state) throw Refusal{StatusCode::CANNOT_DO_NOW};
  return *mission;
}

network::StartAchievement::Result Start(WorldPlayer& me, const network::StartAchievement& request) {
  const ResourceAchievement& mission = MissionIn(GoalState::READY, me.Me(), request.id());
  if (!IsInSeason(mission)) throw Refusal{StatusCode::CANNOT_DO_NOW};
  Demand(MayStart(me.Me(), mission, ServerDate()));
  network::TAchievement& own = AchievementOf(me.Me(), mission.id);
  own.set_state(GoalState::DOING);
  // Without a time limit until_at isn't set, and ExpireMissions passes over a time of 0.
  if (mission.timeLimitSeconds > 0) own.set_until_at(ServerSeconds() + uint32_t(mission.timeLimitSeconds));
  SetSteps(me.Me(), mission, GoalState::DOING);
  return {};
}

// `at` is when the mission failed, which may be long before it is noticed. If it ran out at 1000
// with a pause of 600 and this runs at 1700, the pause is over and no limit is set.
void Fail(Account& account, const ResourceAchievement& mission, uint32_t at) {
  const uint32_t until = at + PauseAfterFailure();
  if (LimitItemOf(mission) && until > ServerSeconds()) LimitUntil(account, LimitItemOf(mission), until);
  Withdraw(account, mission);
  // The failed mission is in the pile again by now, so it is named as put back to let others come
  // first.
  OfferMissions(account, {&mission});
}

network::DisableAchievement::Result GiveUp(WorldPlayer& me, const network::DisableAchievement& request) {
  Fail(me.Me(), MissionIn(GoalState::DOING, me.Me(), request.id()), ServerSeconds());
  return {};
}

// The client has a moment to give up by itself, since it may have something to say then.
void ExpireMissions(Account& account) {
  constexpr uint32_t grace = 5;
  // Fail changes goal records during the loop, so the size is read and the record fetched anew in
  // each round. Keep no iterator here, and don't use `own` after Fail.
  for (int i = 0; i < account.Record().achievements_size(); i++) {
    const network::TAchievement& own = account.Record().achievements(i);
    if (own.state() != GoalState::DOING || own.until_at() == 0 || own.until_at() + grace > ServerSeconds()) continue;
    const ResourceAchievement* mission = ResourceAchievement::Get(own.id());
    if (mission && mission->IsMission()) Fail(account, *mission, own.until_at());
  }
}

void ClaimDaily(Claiming& claim) {
  ClaimByTable(claim);
  // Checked after the claim, so that the mission just rewarded counts too. The wait ends at the
  // next full day: with 86400 seconds to a day, 100000 gives (1 + 1) * 86400 = 172800.
  if (IsDayDone(claim.me))
    LimitUntil(claim.me, ItemIDs::MISSION_DAILY_LIMIT, (ServerSeconds() / secondsOfDay + 1) * secondsOfDay);
  DealDailies(claim.me);
}

void ClaimPromotion(Claiming& claim) {
  ClaimByTable(claim);
  // Claiming the promotion of grade 2 leads to grade 3, or higher if the account's standing
  // already says so. It must be set before the offers, which depend on the grade.
  claim.me.Player().mutable_public_()->set_mission_grade(std::max(claim.row.grade + 1, MissionGradeOf(claim.me)));
  OfferMissions(claim.me);
}

// --- The mission level

void AddMissionExperience(Giving& giving) {
  Account& me = giving.me;
  const GameData& tunables = GameData::Get();
  int level = std::max(me.Player().public_().mission_level(), 1);
  // Added as doubles and then limited to the range of int, so a huge gift can't overflow.
  int experience = Saturate<int>(double(me.Player().private_().mission_exp()) + double(giving.count));
  // Each level takes its need from the experience and leaves the rest. If levels 1 and 2 need 100
  // and 150, then 270 lead from level 1 to level 3 with 20 left. A need of 0 or less ends the
  // climb, and experience then just piles up.
  for (int need; (need = tunables.GetMissionEXP(level)) > 0 && experience >= need; level++) experience -= need;
  me.Player().mutable_public_()->set_mission_level(level);
  me.Player().mutable_private_()->set_mission_exp(experience);
  // All rewards up to the new level are advanced by their full target, not just that of the last
  // level, because one gift can pass several levels.
  for (const ResourceAchievement* reward : ResourceManager::Get().GetAchievementsByTag(Tag::ACH_PLAYER_MISSION_LEVEL)) {
    if (reward->param1 <= level) AdvanceGoal(me, *reward, TargetOf(*reward));
  }
  CountDeed(me, {Tag::ACH_GOT_ITEM, giving.row.id, giving.count});
  *giving.given.Add() = giving.gift;
}

void PrepareVeteran(Account& account) {
  account.Player().mutable_public_()->set_mission_grade(3);
  const int offerID = AchIDs::RECOMMEND_SHOP_ITEM_BY_MISSION_GRADE_FIRST_TIME;  // for an earlier grade, long ago
  if (auto* offer = ResourceAchievement::Get(offerID)) RestartGoal(account, *offer, GoalState::GOT_REWARD);
  // Given as an item, so that AddMissionExperience turns it into levels and advances their
  // rewards.
  Give(account, ItemIDs::MISSION_EXP, 380);
}

const Handlers handlers{Start, GiveUp};
const RulesByKind rules{{MISSION_DAILY, ClaimDaily},
                        {MISSION_PROMOTE, ClaimPromotion},
                        {Tag::UTILITY_RESET_MISSION_DAILY, ChangeDailies},
                        {ItemIDs::MISSION_EXP, AddMissionExperience}};
const OnNewAccount onNewAccount{BeginStanding};
const OnNewDay onNewDay{BeginDay};
const OnSignIn onSignIn{Welcome};
// Checked every second, so mastery gained during play brings the promotion without a new sign-in.
const OnEverySecond onEverySecond{ExpireMissions}, reopenDay{ReopenDay}, promote{OfferPromotion};
const Prepared veteran("veteran", PrepareVeteran);

}  // namespace
