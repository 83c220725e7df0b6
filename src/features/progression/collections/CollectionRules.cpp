/*
 * Works out what the collection pages show: titles grouped by place, gear grouped into families,
 * the stats gear and achievements give, conquest items, and the texts for stat values. Rows come
 * from the resource tables, and the state of the player comes through Me(). Lists are returned as
 * copies that callers may change. CurrentStepOf finds the step of a title that matters now, and
 * ProgressOf turns such a step into numbers. Me() does not check for a player, so one must exist
 * before functions that use it are called; HasNew, which serves a badge, checks for itself.
 */
#include "features/progression/collections/CollectionRules.h"

#include <set>

#include "core/Constants.h"
#include "core/NumberTexts.h"
#include "data/AddItems.h"
#include "data/AddStats.h"
#include "data/Localizer.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"

namespace {

const MyPlayer& Me() { return *MyPlayer::Get(); }

// The sort is stable, so rows with the same `order` keep their place from the table.
ItemRows InOrder(ItemRows rows) {
  std::ranges::stable_sort(rows, {}, [](const ResourceItem* row) { return row->order; });
  return rows;
}

// Makes a copy, so that callers can sort and erase without touching the list of the manager.
ItemRows RowsOf(ItemType type) {
  const auto& rows = ResourceManager::Get().GetItemsByType(type);
  return {rows.begin(), rows.end()};
}

// False for a title that does not count among those that can be collected.
bool AddTitle(TitleCollection& all, const ResourceItem& title) {
  const ResourceAchievement* goal = ResourceAchievement::Get(title.achievementID);
  if (!goal) return false;
  if (goal->ContainsTag(Tag::ACH_DEFEAT_MONSTER)) {
    const ResourceUnit* monster = ResourceUnit::Get(goal->param1);
    const ResourceMap* home = monster ? ResourceMap::Get(monster->spawnMainMapID) : nullptr;
    // A monster from a dungeon map puts its title under that map, with a world below 1 among the
    // normal ones. Without such a home the title still counts but stands in no group.
    if (home && home->type == MapType::DUNGEON) (home->world < 1 ? all.normal : all.world).Of(home).push_back(&title);
    return true;
  }
  if (goal->ContainsTag(Tag::ACH_WEEKLY_RANKING_ALL_HIGHEST)) return false;
  const ResourceMap* map = ResourceMap::Get(goal->currentMapID);
  // The map is looked up by `currentMapID` first, and only if that finds none by `param1`.
  if (!map) map = ResourceMap::Get(goal->param1);
  // The two exits differ: a title without a map counts though no group holds it, while one of a
  // hidden map does not count.
  if (!map) return true;
  if (!map->visible) return false;
  const ResourceMap* parent = ResourceMap::Get(map->parentMapID);
  // Titles of a map with a parent are gathered under the parent, so its sub-maps share one group.
  all.dungeon.Of(parent ? parent : map).push_back(&title);
  return true;
}

const char* UnitOf(UnitStat stat) { return GlobalConstants::IsStatPercent(stat) ? "%" : ""; }

const BadgeSource newEquipment("Collection", {GameEventType::MY_ACHIEVEMENT_UPDATED}, EquipmentCollection::HasNew);

}  // namespace

// --- Titles

TitleCollection ClassifyTitles() {
  TitleCollection all;
  for (const ResourceItem* title : InOrder(RowsOf(ItemType::TITLE))) {
    const bool isListed = title->visible && title->wiki;
    all.got += isListed && Me().HasItem(title->id);
    all.most += !isListed || AddTitle(all, *title);
  }
  return all;
}

// Walks from the linked step back through its parents, and each step whose reward is not taken
// replaces the last. What remains is the earliest open one: of steps 1, 2 and 3 with only 1
// rewarded, 3 is replaced by 2. If all are rewarded, the linked step itself is returned.
const ResourceAchievement* CurrentStepOf(const ResourceItem& title) {
  const ResourceAchievement* current = ResourceAchievement::Get(title.achievementID);
  std::set<int> seen;
  // `seen` ends the walk if the parents form a circle.
  for (const ResourceAchievement* step = current; step && seen.insert(step->id).second;) {
    if (!Me().IsAchievementGotReward(step->id)) current = step;
    step = ResourceAchievement::Get(step->parentID > 0 ? step->parentID : step->clientParentID);
  }
  return current;
}

// A finished step counts as full without asking its counter. For an open one the target is at
// least 1, and no step gives an empty progress.
StepProgress ProgressOf(const ResourceAchievement* step) {
  if (!step) return {};
  const int needed = step->completeParam1;
  if (Me().IsAchievementCompletedOrGotReward(step->id)) return {needed, needed};
  return {GoalProgress(*Me().GetOrCreateAchievementByDataID(step->id)), std::max(needed, 1)};
}

// --- Gear

ItemRows WikiItemsOf(ItemType type) {
  ItemRows rows = RowsOf(type);
  std::erase_if(rows, [](const ResourceItem* row) { return !row->wiki; });
  return rows;
}

Grouping<int> FamiliesOf(ItemType type) {
  Grouping<int> families;
  for (const ResourceItem* gear : WikiItemsOf(type)) {
    // A form with a parent goes under the ID of the parent, one without under its own: 100 and a
    // form whose parent is 100 share the key 100.
    ItemRows& family = families.Of(gear->parentID != 0 ? int(gear->parentID) : int(gear->id));
    if (gear->parentID == 0) family.clear();
    family.push_back(gear);
  }
  return families;
}

// Only the last step decides, and gear without steps does not count as collected.
bool IsCollected(const ResourceItem& gear) {
  const auto& steps = gear.achievementIDs;
  return !steps.empty() && Me().IsAchievementCompletedOrGotReward(steps[steps.size() - 1]);
}

bool HasWaitingReward(const ResourceItem& gear) {
  return std::ranges::any_of(gear.achievementIDs, [](int id) { return Me().IsAchievementCompleted(id); });
}

// Looks for a completed goal whose `param1` is wiki gear that fits an equipment slot and whose
// rewards include a lasting bonus of type ACHIEVEMENT_STAT.
bool EquipmentCollection::HasNew() {
  auto isBonus = [](const AddItem& line) {
    const ResourceItem* reward = ResourceItem::Get(line.id);
    return reward && reward->type == ItemType::ACHIEVEMENT_STAT;
  };
  auto waits = [&](const ResourceAchievement* goal) {
    if (!goal->visible || goal->category < 1 || !Me().IsAchievementCompleted(goal->id)) return false;
    const ResourceItem* gear = ResourceItem::Get(goal->param1);
    return gear && gear->wiki && EquipSlot::GetSlot(int(gear->type)) >= 0 &&
           std::ranges::any_of(goal->addItems, isBonus);
  };
  // The player is checked first, since `waits` reads it through Me().
  return MyPlayer::Get() && std::ranges::any_of(ResourceManager::Get().GetAchievementsByTag(Tag::ACH_GOT_ITEM), waits);
}

int SubOptionsAt(const ResourceItem& gear, int level) {
  // One more option at levels 3, 7, 11 and 15, four at most: level 2 adds 0, level 7 adds 2. The
  // maximum of the gear caps the sum, so a minimum of 1 and a maximum of 4 give 4 at level 15.
  return std::min(gear.optionInitMinCount + std::clamp((level + 1) / 4, 0, 4), gear.optionInitMaxCount);
}

StatValues MainOptionsAt(const ResourceItem& gear, int level) {
  StatValues values;
  for (const AddStats::AddStat& line : gear.addStats.Stats()) {
    // Level 1 stands for the lowest main option level of the gear: with a minimum of 3, level 5
    // reads the value at 7.
    const float value = line.value.Get(level + gear.mainOptionInitMinLevel - 1);
    if (value == 0) break;
    auto known = std::ranges::find(values, line.key, &StatValues::value_type::first);
    if (known == values.end())
      values.emplace_back(line.key, value);
    else
      known->second = std::min(known->second, value);
  }
  return values;
}

// Lists the stats of the rewards that `counts` accepts, at their value for level 1. A stat given
// by two rewards appears twice and is not summed. An unknown achievement gives an empty list.
static StatValues StatsGivenBy(int achievementID, auto counts) {
  StatValues values;
  const ResourceAchievement* goal = ResourceAchievement::Get(achievementID);
  if (!goal) return values;
  for (const AddItem& line : goal->addItems) {
    const ResourceItem* reward = ResourceItem::Get(line.id);
    if (!reward || !counts(*reward)) continue;
    for (const AddStats::AddStat& stat : reward->addStats.Stats()) values.emplace_back(stat.key, stat.value.Get(1));
  }
  return values;
}

StatValues RewardStatsOf(int achievementID) {
  return StatsGivenBy(achievementID, [](const ResourceItem&) { return true; });
}

StatValues BonusStatsOf(int achievementID) {
  return StatsGivenBy(achievementID, [](auto& reward) { return reward.type == ItemType::ACHIEVEMENT_STAT; });
}

// --- Conquests

ItemRows ConquestRows(ItemType type) {
  ItemRows rows = RowsOf(type);
  std::erase_if(rows, [](const ResourceItem* row) { return !row->ContainsTag(Tag::RANK_CONQUEST); });
  // Only titles are put in order; other types stay as the table has them.
  return type == ItemType::TITLE ? InOrder(rows) : rows;
}

bool Owns(int dataID) { return Me().GetItemByDataID(dataID) != nullptr; }

int OwnedTitlesOf(const ResourceItem& set) { return int(std::ranges::count_if(set.childItemIDs, Owns)); }

// The prefix is kept as the chosen look of the owned title. 0 means that the title is not owned
// or, as far as the look says so, has none.
int PrefixOn(int titleID) { return Owns(titleID) ? int(ChosenLook(*Me().GetItemByDataID(titleID))) : 0; }

std::string EffectOfPrefix(int prefixID) {
  const ResourceItem* prefix = ResourceItem::Get(prefixID);
  // Both checks come before the first description is read, so an unknown prefix or one without
  // descriptions gives an empty text.
  if (!prefix || prefix->descGroups.begin() == prefix->descGroups.end()) return "";
  return prefix->descGroups.begin()->desc;
}

// --- Words

std::string StatName(UnitStat stat) { return L(stat); }

std::string PlainStatValue(UnitStat stat, float value) {
  // Cut to two decimals, with trailing zeros left out: 12.5 reads "12.5" and not "12.50". Percent
  // stats get their sign.
  return Utility::SFormat("{0:0.##}{1}", Utility::RoundDown(value, 2), UnitOf(stat));
}

std::string SignedStatValue(UnitStat stat, float value) {
  // A shorter attack interval is a gain, so the sign is turned: -0.2 is shown as +0.2. This
  // happens before rounding, so the number that is shown is the one rounded down.
  const bool isInterval = stat == UnitStat::ATTACK_INTERVAL || stat == UnitStat::ATTACK_INTERVAL_PERCENT;
  return Utility::AttachSign(Utility::RoundDown(isInterval ? -value : value, 2)) + UnitOf(stat);
}
