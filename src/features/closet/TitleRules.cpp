/*
 * Sorts the visible titles into lists of maps and works out how far the player is with the
 * achievements behind them. TitleData finds a place for each title through its achievement: the
 * home map of a monster, a map the achievement names, or no map at all. The free functions serve
 * the display of a single title: its progress, its step in a chain of achievements, and the text
 * of its stats.
 */
#include "features/closet/TitleRules.h"

#include "core/NumberTexts.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "features/progression/achievements/AchievementRules.h"
#include "shell/player/MyPlayer.h"

namespace {

struct TitlePlace {
  const ResourceMap* map = nullptr;  // null: it is in no group
  TitleData::List list = TitleData::DUNGEON;
  bool isOther = false;
};

TitlePlace PlaceOfMonster(int unitID) {
  const ResourceUnit* monster = ResourceUnit::Get(unitID);
  const ResourceMap* map = monster ? ResourceMap::Get(monster->spawnMainMapID) : nullptr;
  if (!map || map->type != MapType::DUNGEON) return {};
  // Relies on the order of List, where each hard list follows its plain one: a hard map with a
  // world of 1 or more gives WORLD + 1, which is WORLD_HARD.
  return {map, TitleData::List((map->world < 1 ? TitleData::NORMAL : TitleData::WORLD) + map->ContainsTag(Tag::HARD))};
}

TitlePlace PlaceOf(const ResourceItem& title) {
  const ResourceAchievement* goal = ResourceAchievement::Get(title.achievementID);
  if (goal && goal->ContainsTag(Tag::ACH_DEFEAT_MONSTER)) return PlaceOfMonster(goal->param1);
  if (!goal || goal->ContainsTag(Tag::ACH_WEEKLY_RANKING_ALL_HIGHEST)) return {.isOther = true};
  const ResourceMap* map = ResourceMap::Get(goal->currentMapID);
  if (!map) map = ResourceMap::Get(goal->param1);
  // Titles of a part of a map are grouped under the parent map.
  if (map && map->parentMapID > 0) map = ResourceMap::Get(map->parentMapID);
  // A hidden map sends the title to the others. With no map found it is not one of those, so it
  // counts towards the maximum but stands in no list.
  if (!map || !map->visible) return {.isOther = map != nullptr};
  return {map};
}

std::string StatBlock(const char* heading, const AddStats& stats) {
  if (stats.Empty()) return "";
  std::string text = L(heading) + "\n";
  for (auto& stat : stats.Stats())
    text += L(Utility::SFormat("UnitStat_{0}", int(stat.key))) + " " + Utility::ToStatString(stat.key, stat.Get(1, 1)) +
            "\n";
  return text;
}

}  // namespace

TitleData::TitleData() {
  const auto& all = ResourceManager::Get().GetItemsByType(ItemType::TITLE);
  ItemRows titles(all.begin(), all.end());
  std::ranges::stable_sort(titles, {}, &ResourceItem::order);
  for (const ResourceItem* title : titles) {
    if (!title->visible) continue;
    const bool isOwned = bool(GetOwnedLook(title->id));
    const TitlePlace place = PlaceOf(*title);
    gotCount += isOwned;
    maxCount += !place.isOther;
    if (place.isOther && isOwned) others.push_back(title);
    if (!place.map) continue;
    std::vector<TitleGroup>& list = groups[place.list];
    // A group is made when its first title comes up, so the groups follow the order of the sorted
    // titles.
    auto group = std::ranges::find(list, place.map, &TitleGroup::map);
    (group == list.end() ? list.emplace_back(place.map) : *group).titles.push_back(title);
  }
}

float GetGoalShare(const ResourceAchievement& goal) {
  if (MyPlayer::Get()->IsAchievementCompletedOrGotReward(goal.id)) return 1;
  // A required amount of 0 is raised to 1 to avoid dividing by zero; 3 of 4 gives 0.75.
  return Clamp01(float(GetGoalProgress(goal)) / float(std::max(goal.completeParam1, 1)));
}

ChainStep GetChainStep(const ResourceAchievement& last) {
  constexpr int longest = 1000;  // ends a chain that is a ring
  ChainStep chain{&last};
  // Walks from the last achievement back to the first, so the earliest one with an untaken reward
  // is the one that remains in goal. For A, B, C with only A taken, B becomes the goal, then A
  // raises step, which ends as step 2 of 3. If all before the last are taken, goal stays at the
  // last.
  for (const ResourceAchievement* goal = &last; chain.steps < longest; chain.steps++) {
    goal = ResourceAchievement::Get(goal->parentID > 0 ? goal->parentID : goal->clientParentID);
    if (!goal) break;
    if (MyPlayer::Get()->IsAchievementGotReward(goal->id))
      chain.step++;
    else
      chain.goal = goal;
  }
  return chain;
}

std::string GetTitleStatText(const ResourceItem& title) {
  std::string text =
      StatBlock("Popup_Closet_OpenStats", title.addStats) + StatBlock("Popup_Closet_EquipEffect", title.equipAddStats);
  // For a title without stats nothing is found, and npos + 1 wraps to 0, so erase leaves an empty
  // text.
  return text.erase(text.find_last_not_of(" \n") + 1);
}
