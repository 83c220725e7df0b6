/*
 * Walks the hunting fields from the lowest level up and works out what a player of that level can
 * get: regular rewards, what worthwhile places give, and whatever exchanges make of these. An item
 * that something asks for is at fault when an earlier field still had it and this one does not.
 * All of it is read from the loaded records, not from the XML.
 */
#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <set>

#include "checks/Exchanges.h"
#include "data/GameData.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceUnit.h"
#include "rules/Items.h"
#include "rules/Maps.h"
#include "rules/Offers.h"

namespace {

using Goods = std::set<int>;

const ResourceManager& Tables() { return ResourceManager::Get(); }

// --- What is asked for

void Note(Goods& wanted, const List<MaterialItem>& materials) {
  for (const MaterialItem& material : materials) wanted.insert(material.id);
}

void Note(Goods& wanted, const ConditionValue<ItemID>& ids) {
  for (int level = 1; level <= ids.Count(); level++) wanted.insert(ids.Get(level));
}

// To buy, make, raise, promote and re-roll things; but for gear, which is a thing by itself
Goods WantedGoods() {
  Goods wanted;
  for (const ResourceItem* item : Tables().Items()) {
    if (const Price price = PriceOf(*item); item->buyable && price.kind == Price::CURRENCY)
      wanted.insert(price.currencyID);
    Note(wanted, item->materialItems);
    Note(wanted, item->gradeUpMaterialItems);
    for (auto ids : {&ResourceItem::levelUpItemID, &ResourceItem::levelUpSubItemID, &ResourceItem::extendLevelItemID})
      Note(wanted, item->*ids);
    if (item->optionMaxCount > 0) {
      Note(wanted, item->rerollUtilityID);
      wanted.insert(item->addOptionsUtilityID);
    }
  }
  // Numbers that belong to no item go out here as well as pieces of gear, so the fields above can
  // be noted unchecked.
  std::erase_if(wanted, [](int id) {
    const ResourceItem* item = ResourceItem::Get(id);
    return !item || IsPiece(*item);
  });
  return wanted;
}

// --- What is found where

struct Place {
  int level, road;
  bool isField;  // where one hunts; what any other room pays is as good later on
  Goods gives;
};

std::vector<Place> Places() {
  std::vector<Place> places;
  for (const ResourceMap* map : Tables().Maps()) {
    Place place{std::max({int(map->recommendedLevel), int(map->fieldLevel), int(map->level)}),
                map->group,
                map->IsHuntable(),
                {}};
    for (const ResourceUnit* unit : Tables().Units()) {
      // Drops count only on fields, from the units that live there; other rooms give just the
      // groups of the map itself.
      if (!place.isField || !LivesOn(*unit, *map)) continue;
      for (const AddItem& drop : unit->dropAddItems) place.gives.insert(drop.id);
    }
    for (const AddItemGroup& group : map->addItemGroups)
      for (const AddItem& line : group.addItems.Values()) place.gives.insert(line.id);
    places.push_back(std::move(place));
  }
  return places;
}

// What comes each day and week, however far one is
Goods RegularGoods() {
  Goods goods;
  for (int id : GameData::Get().GetIntArray("EventStakes")) goods.insert(id);
  for (const ResourceAchievement* goal : Tables().Achievements()) {
    if (!goal->IsMission() && goal->type != AchievementType::DAILY && goal->type != AchievementType::WEEKLY) continue;
    for (const AddItem& line : goal->addItems) goods.insert(line.id);
  }
  return goods;
}

// What is made, drawn, opened or bought of these, in any number of steps
void AddWhatComesOf(Goods& goods, const std::vector<Exchange>& exchanges) {
  // Number 0 asks for nothing that has to be found.
  auto isThere = [&](auto& taken) { return taken.first == 0 || goods.contains(taken.first); };
  // Goes over the exchanges until a whole pass adds nothing, so their order does not matter: what
  // the last one gives can feed the first one in the next pass. Goods only grow, so it ends.
  for (size_t before = 0; std::exchange(before, goods.size()) != goods.size();) {
    for (const Exchange& exchange : exchanges) {
      if (!std::ranges::all_of(exchange.takes, isThere)) continue;
      for (auto [id, amount] : exchange.gives) goods.insert(id);
    }
  }
}

}  // namespace

void CheckPlaces(Faults& faults) {
  constexpr double stillPays = 0.6;
  const std::vector<Place> places = Places();
  const std::vector<Exchange> exchanges = ReadExchanges(Often::ALWAYS);
  const Goods regular = RegularGoods();
  Goods wanted = WantedGoods(), known;
  std::vector<const ResourceMap*> fields = GetFields();
  // Order matters, since known holds what the fields before this one gave.
  std::ranges::sort(fields, {}, &ResourceMap::fieldLevel);
  for (const ResourceMap* field : fields) {
    const int level = std::max(int(field->recommendedLevel), int(field->fieldLevel));
    Goods found = regular;
    for (const Place& place : places) {
      // Fields on other roads are left behind: at level 50 one of level 30 still counts, one of 29
      // does not. Fields on the same road count however low they are.
      const bool isWorthIt = !place.isField || place.road == field->group || place.level >= stillPays * level;
      if (place.level <= level && isWorthIt) found.insert(place.gives.begin(), place.gives.end());
    }
    AddWhatComesOf(found, exchanges);
    // An item that no field has given so far is not reported, so the first field finds no fault
    // and only fills known.
    for (int id : known) {
      if (wanted.contains(id) && !found.contains(id))
        faults.push_back(fmt::format("Item {} is asked for, and nothing gives it around level {}", id, level));
    }
    known.merge(found);
  }
}
