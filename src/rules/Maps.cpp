#include "rules/Maps.h"

#include <algorithm>
#include <cmath>

#include "core/Collections.h"
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/base/Guard.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "rules/Bonuses.h"
#include "rules/Periods.h"

std::vector<const ResourceMap*> GetFields() {
  std::vector<const ResourceMap*> fields = ResourceManager::Get().GetMapsByType(MapType::DUNGEON);
  std::erase_if(fields, [](const ResourceMap* map) { return map->ContainsTag(Tag::MAIN); });
  return fields;
}

const ResourceMap* GetCompletedTopConquer(const Owner& owner) {
  const ResourceMap* top = nullptr;
  for (const ResourceMap* map : ResourceManager::Get().Maps()) {
    const bool isHigher = map->conquerAchievementID != 0 && (!top || map->conquerOrder > top->conquerOrder);
    if (isHigher && HasAchieved(owner, map->conquerAchievementID)) top = map;
  }
  return top;
}

int GetRewardMultiplier(const ResourceMap& map, DateTime now) {
  const int day = DateManager::GetDayOfWeek(now);
  const int eventID = Utility::GetSafe(GameData::Get().GetIntArray("BonusMapRewardEventIDs"), day);
  const int multiplier = Utility::GetSafe(GameData::Get().GetIntArray("BonusMapRewardMultipliers"), day);
  for (int level = 1; eventID > 0 && level <= map.eventID.Count(); level++) {
    if (map.eventID.Get(level) == eventID) return std::max(multiplier, 1);
  }
  return 1;
}

double GetLevelPercent(int fieldLevel, int level, int kind) {
  const ResourceItem* constants = ResourceItem::Get(ItemIDs::FIELD_DATA);
  double nearness = 1 - Ratio(std::abs(double(fieldLevel) - level), std::max(level, fieldLevel));
  return std::pow(nearness, constants ? constants->param1.Get(kind) : 0) * 100;
}

const AddItemGroup* FindRewardGroup(const ResourceMap& map, int id) {
  auto found = std::ranges::find(map.addItemGroups, id, &AddItemGroup::id);
  return found == map.addItemGroups.end() ? nullptr : &*found;
}

const ResourceMap::Wave* FindFloor(const ResourceMap& tower, int floor) {
  auto found = std::ranges::find(tower.waves, floor, &ResourceMap::Wave::floor);
  return found == tower.waves.end() ? nullptr : &*found;
}

const ResourceMap& GetFirstMapOfWorld(const ResourceMap& map) {
  auto& maps = ResourceManager::Get().GetMapsByWorld(map.world);
  return maps.empty() ? map : *maps[0];
}

bool IsWorldClosed(const Owner& owner, const ResourceMap& map, DateTime now) {
  const network::TItem* opening = owner.ItemRecord(CounterOf(ItemIDs::WORLD_UNLOCK_0, map.world));
  return NeedsWorldTicket(map) && (!opening || CounterPeriod(*opening) != NumberOf(Period::WEEK, now));
}

int GetEntryLeftTime(DateTime now) {
  return int(
      std::chrono::floor<std::chrono::seconds>(DateManager::StartOfWeek(now) + std::chrono::weeks(1) - now).count());
}

int GetRequireTicketCount(const ResourceMap& first, DateTime now) {
  float forTime = std::floor(first.requiredTicketCntPerSecond * float(GetEntryLeftTime(now)));
  return Saturate<int>(double(first.requiredTicketCnt) + forTime);
}

int GetRegenerated(const ResourceItem& ticket, int64_t seconds, int64_t held, int limit) {
  return int(std::clamp<int64_t>(Ratio(seconds, ticket.regenPeriod), 0, std::max<int64_t>(limit - held, 0)));
}

int WithChestBonus(int count, float bonusPercent) {
  return Saturate<int>(std::floor((double(bonusPercent) * 0.01 + 1) * count + 0.000001));
}

TowerBonus TowerBonusOf(const Owner& owner) {
  TowerBonus bonus;
  for (const ResourceItem* pass : BonusesOf(owner, Tag::BONUS_MOONLIGHT)) {
    bonus.keys += pass->bonusCount;
    bonus.chestPercent += pass->bonusPercent;
    if (!bonus.pass) bonus.pass = pass;
  }
  return bonus;
}

AdaptiveEffect GetAdaptiveEffect(double force, double required) {
  const ResourceItem* curve = ResourceItem::Get(ItemIDs::ADAPTIVE_FORCE_CONSTANTS);
  if (!curve) return {100, 100};
  const auto& side = force < required ? curve->param1 : curve->param2;
  const double way = std::pow(Ratio(std::abs(required - force), side.Get(1)), side.Get(2)), bound = side.Get(3);
  const double taken = force < required ? std::min(bound, way + 1) : std::max(bound, 1 - way);
  return {std::pow(Ratio(1.0, taken), curve->param3.Get(1)) * 100, taken * 100};
}
