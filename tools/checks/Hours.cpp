#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>

#include "checks/Market.h"
#include "checks/Pace.h"
#include "core/ItemIDs.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "net/messages/items.pb.h"
#include "rules/Dispatches.h"
#include "rules/PetNumbers.h"

namespace {

const ResourceManager& Tables() { return ResourceManager::Get(); }

Amounts& operator+=(Amounts& sum, const Amounts& more) {
  for (auto [id, amount] : more) sum[id] += amount;
  return sum;
}

// --- How often an hour

double TimesReached(const ResourceAchievement& goal) {
  return goal.ContainsTag(Tag::ACH_DEFEAT_MONSTER) ? mostKillsAnHour / std::max(goal.completeParam1, 1) : 0;
}

bool IsLimited(const ResourceMap& room) {
  constexpr MapType byPlayTime[] = {MapType::TIME_LIMITED, MapType::TIME_LIMITED_WORLD, MapType::TIME_LIMITED_REALM};
  return room.ticket != 0 || room.clanTicket != 0 || std::ranges::count(byPlayTime, room.type) > 0 ||
         std::ranges::count(room.disableScoreAchievementIDs, room.conquerAchievementID) > 0;
}

double TimesEntered(const ResourceMap& room) {
  double times = 60;  // a fight takes a minute
  if (room.scoreThreshold > 0) times = std::min(times, mostKillsAnHour / room.scoreThreshold);
  for (int id : room.achievementIDs) {
    const ResourceAchievement* goal = ResourceAchievement::Get(id);
    if (goal && goal->ContainsTag(Tag::REPEAT)) times = std::min(times, TimesReached(*goal));
  }
  return times;
}

// --- What it brings

Amounts DropsOf(int unitID) {
  const ResourceUnit* unit = ResourceUnit::Get(unitID);
  return unit ? Average(unit->dropAddItems) : Amounts();
}

// For the best of those who have won
Amounts PrizesOf(const ResourceMap& room) {
  Amounts prizes = DropsOf(room.bossID);
  for (const AddItemGroup& group : room.addItemGroups)
    if (group.win.value_or(true) && group.rank <= 1) prizes += Average(group.addItems.Values());
  return prizes;
}

double Rubies(const AddItemGroup& group) { return Average(group.addItems.Values())[ItemIDs::RUBY]; }

// Those of the easiest one
double RubiesOfARaid() {
  double least = HUGE_VAL;
  for (const ResourceMap* raid : Tables().GetMapsByType(MapType::RAID_GOD)) {
    double most = 0;
    for (const AddItemGroup& group : raid->addItemGroups) most = std::max(most, Rubies(group));
    if (most > 0) least = std::min(least, most);
  }
  return least;
}

class Hours {
 public:
  explicit Hours(Faults& faults) : faults(faults) {}

  void HuntOn(const ResourceMap& field) {
    const int kinds = field.monsterID.Count();
    double rubies = 0;
    for (int kind = 1; kind <= kinds; kind++)
      rubies += market.WorthOf(DropsOf(field.monsterID.Get(kind))) * mostKillsAnHour / kinds;
    if (const ResourceUnit* boss = ResourceUnit::Get(field.bossID); boss && boss->deadRespawnDelay > 0)
      rubies += market.WorthOf(DropsOf(field.bossID)) * 3600 / boss->deadRespawnDelay;
    Hold("Map", field.id, rubies);
  }

  void WinIn(const ResourceMap& room) {
    if (!IsLimited(room)) Hold("Map", room.id, market.WorthOf(PrizesOf(room)) * TimesEntered(room));
  }

  void Repeat(const ResourceAchievement& goal) {
    Hold("Achievement", goal.id, market.WorthOf(Average(goal.addItems)) * TimesReached(goal));
  }

  // In all slots at once, and on the best map
  void SendOff(const ResourceItem& pet) {
    constexpr int hour = 3600, leftAt = 1;
    const ResourceItem* slots = ResourceItem::Get(ItemIDs::PET_CONQUER_SLOT);
    network::TItem fed;
    fed.set_data_id(pet.id);
    fed.mutable_option()->mutable_pet_option()->set_closeness(pet.maxCloseness);
    double rubies = 0;
    for (const ResourceMap* map : Tables().Maps()) {
      if (map->requiredConquerPower <= 0 || pet.grade < map->conquerPetMinGrade) continue;
      const DispatchWork work = WorkOf(fed, map, leftAt, leftAt + hour, 0);
      rubies =
          std::max(rubies, RubiesOf(pet, work) + work.surplus * market.WorthOf(Average(map->conquerAddItems.Values())));
    }
    Hold("Item", pet.id, rubies * (slots ? slots->param1.Get(1) : 1));
  }

 private:
  void Hold(const char* kind, int id, double rubies) {
    if (rubies > ofARaid)
      faults.push_back(
          fmt::format("{} {} brings {:.0f} rubies an hour without a ticket or a limit a day, and a raid {:.0f}", kind,
                      id, rubies, ofARaid));
  }

  const Market market{ReadExchanges(Often::ALWAYS), ItemIDs::RUBY};
  const double ofARaid = RubiesOfARaid();
  Faults& faults;
};

}  // namespace

void CheckHours(Faults& faults) {
  Hours hours(faults);
  for (const ResourceMap* map : Tables().Maps()) map->type == MapType::DUNGEON ? hours.HuntOn(*map) : hours.WinIn(*map);
  for (const ResourceAchievement* goal : Tables().Achievements())
    if (goal->ContainsTag(Tag::REPEAT)) hours.Repeat(*goal);
  for (const ResourceItem* pet : Tables().GetItemsByType(ItemType::PET))
    if (DoesErrands(*pet)) hours.SendOff(*pet);
}
