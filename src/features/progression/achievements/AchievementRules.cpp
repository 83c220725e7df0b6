/*
 * Tests the rows of the achievement table against the state of the player to tell what a category
 * lists, how much of it is rewarded and whether a reward waits. The list, the share and the claim
 * test each combine the filters for book, chain and reached levels differently, so a change to one
 * filter is felt in several places. Pinning, the achievement level and claiming are handled here,
 * too. The two badge sources at the end build on the same functions and check that there is a
 * player; the other functions that read the player take one for granted.
 */
#include "features/progression/achievements/AchievementRules.h"

#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "net/AchIDs.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "platform/PlatformManager.h"
#include "rules/Goals.h"
#include "rules/ItemParams.h"
#include "shell/Ask.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"

namespace {

bool IsInBook(const ResourceAchievement& one) { return one.visible && one.type == AchievementType::NORMAL; }
// A chain ID below 1 stands for no particular chain, so such a row passes whichever chain is
// selected.
bool IsOfThisChain(const ResourceAchievement& one) { return one.chainID < 1 || one.chainID == selectedChainID.Get(); }

// The book looks at the level of the player and of the world, the lobby at that of the realm, too.
bool IsReached(const ResourceAchievement& one, bool testsRealm) {
  const MyPlayer& me = *MyPlayer::Get();
  // A `most` of 0 means no upper limit: with least 10 and most 0, levels 10 and 500 both fit,
  // while with most 20 level 21 does not.
  auto fits = [](int level, int least, int most) { return level >= least && (most == 0 || level <= most); };
  // A row without a parent is open from the start. Otherwise the taken reward of either parent is
  // enough.
  return (one.parentID == 0 || me.IsAchievementGotReward(one.parentID) ||
          me.IsAchievementGotReward(one.clientParentID)) &&
         fits(me.Level(), one.minLevel, one.maxLevel) && fits(me.WorldLevel(), one.minWorldLevel, one.maxWorldLevel) &&
         (!testsRealm || fits(me.RealmLevel(), one.minRealmLevel, one.maxRealmLevel));
}

constexpr int rewardedRank = 2;

// Lower ranks come first. The order of the tests matters: a rewarded goal gets 2 even while
// pinned, which lets the list unpin it, and a pinned goal gets -1 whether or not it is completed.
int RankInList(const ResourceAchievement& one) {
  const MyPlayer& me = *MyPlayer::Get();
  const AchievementPtr& own = me.GetAchievementByResource(&one);
  if (me.IsAchievementGotReward(own)) return rewardedRank;
  if (trackedAchIDs.Contains(one.id)) return -1;
  if (!me.IsAchievementCompleted(own)) return 1;
  return one.id == AchIDs::CONTENTS_GUIDE_ACHIEVEMENT ? -1 : 0;
}

}  // namespace

std::vector<const ResourceAchievement*> GetListedAchievements(int category) {
  std::vector<std::tuple<int, int, int, const ResourceAchievement*>> keyed;
  for (const ResourceAchievement* one : ResourceManager::Get().GetAchievementsByCategory(category)) {
    if (!IsInBook(*one) || !IsOfThisChain(*one) || !IsReached(*one, false)) continue;
    const int rank = RankInList(*one);
    // Building the list also changes state: a rewarded goal loses its pin here.
    if (rank == rewardedRank) trackedAchIDs.Remove(one->id);
    // Sorted by rank, then order, then ID. As IDs differ between rows, the pointer at the end does
    // not decide the order.
    keyed.emplace_back(rank, one->order, one->id, one);
  }
  std::ranges::sort(keyed);
  auto listed = keyed | std::views::elements<3>;
  return {listed.begin(), listed.end()};
}

// Both counts use the same filter, but levels and parents are not tested. With 3 of 12 rewarded
// the share is 0.25, even if only 5 of the 12 are listed yet.
float GetRewardedShare(int category) {
  const MyPlayer& me = *MyPlayer::Get();
  auto counts = [](const ResourceAchievement* one) { return one && IsInBook(*one) && IsOfThisChain(*one); };
  auto isRewarded = [&](const AchievementPtr& own) {
    const ResourceAchievement* one = ResourceAchievement::Get(own->id());
    return counts(one) && me.IsAchievementGotReward(one);
  };
  return Ratio(float(std::ranges::count_if(me.GetAchievementsByCategory(category), isRewarded)),
               float(std::ranges::count_if(ResourceManager::Get().GetAchievementsByCategory(category), counts)));
}

bool HasClaimableAchievement(int category, bool testsRealm) {
  const MyPlayer& me = *MyPlayer::Get();
  return std::ranges::any_of(me.GetAchievementsByCategory(category), [&](const AchievementPtr& own) {
    const ResourceAchievement* one =
        me.IsAchievementCompleted(own->id()) ? ResourceAchievement::Get(own->id()) : nullptr;
    return one && IsInBook(*one) && IsReached(*one, testsRealm);
  });
}

void PinOrUnpin(int goalID) {
  const bool wasPinned = trackedAchIDs.Contains(goalID);
  wasPinned ? trackedAchIDs.Remove(goalID) : trackedAchIDs.Add(goalID);
  Utility::ToToast(wasPinned ? "Panel_BulletinBoard_RemoveToast" : "Panel_BulletinBoard_AddToast");
}

int GetGoalProgress(const ResourceAchievement& goal) {
  const MyPlayer& me = *MyPlayer::Get();
  const AchievementPtr& own = me.GetAchievementByDataID(goal.id);
  // A completed goal reports its target whatever its counter says, and one without a record
  // reports 0.
  return me.IsAchievementCompleted(goal.id) ? goal.completeParam1 : own ? GoalProgress(*own) : 0;
}

// Without the level item the player stands at level 1 with 0 points. The points are cut to the
// range of an int, and a missing table row leaves `need` at 0, with which CanRise is false.
AchievementLevel AchievementLevel::Mine() {
  const ItemPtr& own = MyPlayer::Get()->GetItemByDataID(ItemIDs::ACHIEVEMENT_LEVEL);
  const ResourceItem* row = ResourceItem::Get(ItemIDs::ACHIEVEMENT_LEVEL);
  const int level = own ? own->level() : 1;
  return {level, own ? Saturate<int>(own->exp()) : 0, row ? PointsForNext(*row, level) : 0};
}

float AchievementLevel::Share() const { return std::clamp(float(points) / float(std::max(need, 1)), 0.0f, 1.0f); }

void ClaimAchievement(Component* asker, int id) {
  if (MyPlayer::Get()->SkipRefreshEdge()) return;
  auto claimed = [id] { PlatformManager::LogEvent("Achievement_Reward", {{"Item_Id", id}}); };
  if (auto* goal = ResourceAchievement::Get(id))
    Claim(asker, *goal, {.done = claimed, .view = ClaimView::List, .outlives = true});
}

static bool HasAchievementLevelUp() {
  // Without a player the default holds 0 points, which is below the least need of 1, so no badge
  // shows.
  const AchievementLevel mine = MyPlayer::Get() ? AchievementLevel::Mine() : AchievementLevel();
  return mine.points >= std::max(mine.need, 1);
}

static bool HasAchCompleted() {
  // The end of iota is left out, hence the + 1: categories 1 to 5 are tried. Here the realm level
  // is tested as well.
  return MyPlayer::Get() && std::ranges::any_of(std::views::iota(1, achievementCategories + 1),
                                                [](int category) { return HasClaimableAchievement(category, true); });
}

using enum GameEventType;
const BadgeSource levelUp("Achievements", {MY_PLAYER_ITEM_UPDATED}, HasAchievementLevelUp);
const BadgeSource completed("Achievements", {MY_ACHIEVEMENT_UPDATED}, HasAchCompleted);
