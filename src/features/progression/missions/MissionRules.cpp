/*
 * Decides which missions are listed, what they give and which tab deserves attention. The lists
 * and the news read the records of MyPlayer and match them with the resource tables. NewsOf
 * gathers the state of one tab; Missions::HasNew joins the tabs for the badge and the mission
 * givers, while VisitStartingTab weighs them to choose where the screen opens. News that falls
 * into a waiting period goes through Limited, which also arranges for listeners to be told when
 * the wait ends.
 */
#include "features/progression/missions/MissionRules.h"

#include <set>

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/TimedCalls.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "rules/Goals.h"
#include "rules/Missions.h"
#include "rules/Offers.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/AccountWatch.h"

using enum AchievementType;

// Needs a signed-in player. Code that can run without one, such as a badge or a timed call, must
// test MyPlayer::Get() first.
static const MyPlayer& Me() { return *MyPlayer::Get(); }
static const ResourceManager& Tables() { return ResourceManager::Get(); }

static bool IsShown(const ResourceAchievement* one) { return one && one->visible && Utility::CheckStartUntilAt(*one); }

static bool IsOpen(int id) { return !Me().IsAchievementDisabled(id) && !Me().IsAchievementGotReward(id); }

// Returns the first match in the order of the records, or null, so where several fit the order of
// the table decides.
template <class Record, class Test>
static const Record* FindFirst(const RecordList<Record>& records, Test test) {
  auto found = std::ranges::find_if(records, test);
  return found == records.end() ? nullptr : *found;
}

// --- What is listed

MissionList GetMissions(bool isSpecial) {
  const int lowest = OfMissionGrade(Me(), "MissionDailyMinGrade"),
            highest = OfMissionGrade(Me(), "MissionDailyMaxGrade");
  MissionList missions;
  for (const AchievementPtr& own : Me().GetAchievementsByType(isSpecial ? MISSION_EVENT : MISSION_DAILY)) {
    const ResourceAchievement* one = ResourceAchievement::Get(own->id());
    if (!IsShown(one) || IsLockedByParent(Me(), *one) || !IsOpen(one->id)) continue;
    const bool isInHand = Me().IsAchievementDoing(one->id) || Me().IsAchievementCompleted(one->id);
    // The grade range limits just the daily missions not yet begun. With a range of 2 to 4, a
    // grade 1 mission that is running or completed stays listed, so that it can still be finished
    // and claimed.
    if (isInHand || isSpecial || (one->grade >= lowest && one->grade <= highest)) missions.push_back(one);
  }
  return missions;
}

// A completed mission ends the search at once, while a running one is merely remembered: with
// running, completed, running the result is 1; without the completed one it is the last running
// index.
int FindMissionInHand(const MissionList& missions) {
  int found = -1;
  for (int index = 0; index < std::ssize(missions); index++) {
    if (Me().IsAchievementCompleted(At(missions, index)->id)) return index;
    if (Me().IsAchievementDoing(At(missions, index)->id)) found = index;
  }
  return found;
}

const ResourceAchievement* GetPromotion() {
  return FindFirst(Tables().GetAchievementsByType(MISSION_PROMOTE),
                   [](auto* one) { return IsShown(one) && one->grade == MissionGradeOf(Me()); });
}

const ResourceItem* GetDailyChangeOffer() {
  const ResourceItem *forAdvert = nullptr, *paid = nullptr;
  for (const ResourceItem* one : Tables().GetItemsByTag(Tag::UTILITY_RESET_MISSION_DAILY)) {
    const bool isForAdvert =
        one->visible && one->buyable && Utility::CheckStartUntilAt(*one) && one->ContainsTag(Tag::AD_SHOP);
    (isForAdvert ? forAdvert : paid) = one;
  }
  if (!forAdvert) return paid;
  // The advert offer gives way once today's purchases of it are used up. The paid one may be null,
  // and then there is no offer.
  return PurchasesToday(Me(), *forAdvert, worldClock.ServerDateTime()).left > 0 ? forAdvert : paid;
}

ServerMoment GetLimitEnd(int limitItemID) {
  const ItemPtr& limit = Me().GetItemByDataID(limitItemID);
  const ServerMoment end(worldClock, limit ? limit->until_at() : 0);
  // A missing limit item counts as time 0, which is past. Past ends become an empty moment, so
  // callers can test the result as a condition.
  return end.IsAhead() ? end : ServerMoment();
}

std::vector<AddItem> GetMissionRewards(const ResourceAchievement& mission) {
  // Rewards come from the first source that has any: the group dealt to this player by reward_id,
  // then the lines of the box itself, then the mission's own lines. Other types of missions have
  // no box here and go straight to their own.
  const bool isDealt = mission.type == MISSION_DAILY || mission.type == MISSION_EVENT;
  const ResourceItem* box = isDealt ? ResourceItem::Get(mission.rewardItemID) : nullptr;
  const AddItemGroup* dealt =
      box ? box->AddItemGroupsByID(Me().GetOrCreateAchievementByDataID(mission.id)->reward_id()) : nullptr;
  const std::vector<AddItem>& own = mission.addItems;
  std::vector<AddItem> rewards;
  for (const AddItem& line : dealt                              ? dealt->addItems.Values()
                             : box && box->addItems.Count() > 0 ? box->addItems.Values()
                                                                : own) {
    // A chainID below 1 means any chain; other lines are kept just when they name the selected
    // one.
    if (line.chainID < 1 || line.chainID == selectedChainID.Get()) rewards.push_back(line);
  }
  return rewards;
}

bool JoinMapAvailable(int achID) {
  const ResourceAchievement* mission = ResourceAchievement::Get(achID);
  const ResourceMap* map = mission ? ResourceMap::Get(mission->mapID) : nullptr;
  // The map must name this mission in return, so a mission that merely points at a map does not
  // open it.
  if (!map || map->missionAchievementID != achID || !IsMissionOn(Me(), *map, worldClock.ServerDateTime())) return false;
  const ResourceItem* ticket = ResourceItem::Get(map->ticket);
  // A ticket is demanded only if the map's item exists and is of the type TICKET; then the player
  // must hold at least one.
  return !ticket || ticket->type != ItemType::TICKET || MyPlayer::Get()->GetItemCount(ticket->id) > 0;
}

// --- The mission level and the day

const ResourceAchievement* GetClaimableLevelReward() {
  return FindFirst(Tables().GetAchievementsByTag(Tag::ACH_PLAYER_MISSION_LEVEL), [](auto* one) {
    return one->visible && one->param1 <= Me().Public().mission_level() && Me().IsAchievementCompleted(one->id);
  });
}

// Takes the first row above the player's level, which is the nearest one as long as the table
// ascends: at level 5, rows 3, 5 and 10 give 10.
const ResourceAchievement* GetNextLevelReward() {
  return FindFirst(Tables().GetAchievementsByTag(Tag::ACH_PLAYER_MISSION_LEVEL),
                   [](auto* one) { return one->visible && one->param1 > Me().Public().mission_level(); });
}

MissionTally CountSpecialMissions() {
  MissionTally tally;
  for (const AchievementPtr& own : Me().GetAchievementsByType(MISSION_EVENT)) {
    // Disabled missions do not count towards the total. The comparisons yield true or false, which
    // add 1 or 0.
    tally.total += !Me().IsAchievementDisabled(own->id());
    tally.done += Me().IsAchievementGotReward(own->id());
  }
  return tally;
}

MissionTally CountDailyMissions() {
  // The total is the day's allowance and not the number of records, so it holds even before the
  // missions have been dealt.
  MissionTally tally{.total = DailyMissionsADay(Me())};
  for (const AchievementPtr& own : Me().GetAchievementsByType(MISSION_DAILY))
    tally.done += Me().IsAchievementGotReward(own->id());
  return tally;
}

// --- News

namespace {

// Adds one mission to the flags and never clears any, so the order of missions does not matter.
// With Unchecked, a ready mission that the player has looked at adds nothing.
void AddNews(MissionNews& news, int id, ReadyNews told) {
  news.completed |= Me().IsAchievementCompleted(id);
  news.doing |= Me().IsAchievementDoing(id);
  news.ready |= Me().IsAchievementReady(id) && (told == ReadyNews::All || !checkedMissions.Contains(id));
}

// Nothing is ready during a wait, and all who show news hear of its end.
MissionNews Limited(MissionNews news, int limitItemID, const char* name) {
  const ServerMoment end = GetLimitEnd(limitItemID);
  if (!end) return news;
  // Runs later, when the player may have signed out, hence the test. The event it sends is one
  // that the mission badge listens to, so the badge is worked out again.
  auto tell = [limitItemID] {
    if (MyPlayer::Get())
      gameEvents.DispatchEvent(GameEventType::MY_PLAYER_ITEM_UPDATED, limitItemID, Me().GetOrCreateItem(limitItemID));
  };
  // Filed under a fixed name, so that asking for news repeatedly replaces the one entry instead of
  // adding more.
  untilAtCallbacks[name] = {int64_t(end.Time()), tell};
  news.ready = false;
  return news;
}

MissionNews NewsOf(MissionTab tab) {
  if (tab == MissionTab::DASHBOARD) return {.completed = HasNewInDashboard()};
  MissionNews news =
      tab == MissionTab::PROMOTE ? HasNewInPromote(ReadyNews::Unchecked) : HasNewInMission(tab, ReadyNews::Unchecked);
  // While a mission of the tab is running, others that are merely ready are no news.
  news.ready &= !news.doing;
  return news;
}

bool HasMissionBadge() {
  const MissionNews news = Missions::HasNew();
  return news.completed || news.ready;
}

using enum GameEventType;
const BadgeSource badge("Mission", {MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED, MY_ACHIEVEMENT_UPDATED},
                        HasMissionBadge);
// The value itself is not needed; initializing it hands HasNew to the mission givers at program
// start.
const bool tellsGivers = Mission_NPC::news.Fill(Missions::HasNew);

}  // namespace

MissionNews HasNewInMission(MissionTab tab, ReadyNews told) {
  const bool isSpecial = tab == MissionTab::SPECIAL;
  MissionNews news;
  for (const ResourceAchievement* one : GetMissions(isSpecial)) AddNews(news, one->id, told);
  // The wait applies to daily missions alone, so special ones keep their ready flag.
  return isSpecial ? news : Limited(news, ItemIDs::MISSION_DAILY_LIMIT, "MISSION_DAILY_LIMIT");
}

MissionNews HasNewInPromote(ReadyNews told) {
  MissionNews news;
  for (const AchievementPtr& own : Me().GetAchievementsByType(MISSION_PROMOTE)) {
    const ResourceAchievement* one = ResourceAchievement::Get(own->id());
    if (IsShown(one) && one->grade == MissionGradeOf(Me())) AddNews(news, one->id, told);
  }
  return Limited(news, ItemIDs::MISSION_PROMOTE_LIMIT, "MISSION_PROMOTE_LIMIT");
}

bool HasNewInDashboard() { return GetClaimableLevelReward() != nullptr; }

MissionNews Missions::HasNew() {
  MissionNews all;
  // The badge may ask while nobody is signed in, and the calls below would then read through a
  // null player.
  if (!MyPlayer::Get()) return all;
  for (MissionTab tab : {MissionTab::DASHBOARD, MissionTab::SPECIAL, MissionTab::DAILY, MissionTab::PROMOTE}) {
    const MissionNews news = NewsOf(tab);
    all = {all.completed || news.completed, all.doing || news.doing, all.ready || news.ready};
  }
  return all;
}

bool IsTabMarked(MissionTab tab) {
  const MissionNews news = NewsOf(tab);
  return news.completed || news.ready;
}

namespace {

// Since a mission was completed there: what is merely ready draws the screen to such a tab no more.
OfAccount<std::set<MissionTab>> visited;

// Completed missions come first, then running ones, then ready ones, except that a ready promotion
// not yet visited outranks nearly everything. If that tab was visited and a daily mission is
// running, DAILY is chosen; with nothing at all, DASHBOARD.
MissionTab ChooseTab(const MissionNews& promotion, const MissionNews& special, const MissionNews& daily) {
  using enum MissionTab;
  if (promotion.completed || (promotion.ready && !visited->contains(PROMOTE))) return PROMOTE;
  if (special.completed) return SPECIAL;
  if (daily.completed) return DAILY;
  if (promotion.doing) return PROMOTE;
  if (daily.doing) return DAILY;
  if (special.ready && !visited->contains(SPECIAL)) return SPECIAL;
  return daily.ready ? DAILY : DASHBOARD;
}

}  // namespace

MissionTab VisitStartingTab() {
  using enum ReadyNews;
  // Looked-at missions are included here, since the visited set is what limits repeated pulls. At
  // grade 1 daily missions are left out altogether.
  const MissionNews promotion = HasNewInPromote(All), special = HasNewInMission(MissionTab::SPECIAL, All),
                    daily = MissionGradeOf(Me()) > 1 ? HasNewInMission(MissionTab::DAILY, All) : MissionNews();
  const MissionTab tab = ChooseTab(promotion, special, daily);
  visited->insert(tab);
  // Must follow the insert, which may have just added the same tab. Forgetting a tab with a
  // completed mission lets the next ready mission draw the screen there again; if both are
  // completed, just the promotion is forgotten.
  if (promotion.completed || special.completed)
    visited->erase(promotion.completed ? MissionTab::PROMOTE : MissionTab::SPECIAL);
  return tab;
}

std::string GetMissionGradeName(int grade) { return L(Utility::SFormat("RAROREV_GRADE_{0}", grade)); }
