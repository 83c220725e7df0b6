#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>

#include "checks/Exchanges.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "data/ResourceUnit.h"
#include "rules/Maps.h"

namespace {

struct Pay {
  double coins = 0, experience = 0, goods = 0;
};

double CountOf(const Amounts& goods) {
  double sum = 0;
  for (auto [id, amount] : goods) sum += amount;
  return sum;
}

// For one of its monsters, on average
Pay PayOf(const ResourceMap& field) {
  Pay pay;
  const int kinds = field.monsterID.Count();
  for (int kind = 1; kind <= kinds; kind++) {
    const ResourceUnit* monster = ResourceUnit::Get(field.monsterID.Get(kind));
    if (!monster) continue;
    pay.coins += double(monster->bounty) / kinds;
    pay.experience += double(monster->rewardEXP) / kinds;
    pay.goods += CountOf(Average(monster->dropAddItems)) / kinds;
  }
  return pay;
}

// Whoever has conquered one is led to the next.
void CheckRoad(std::vector<const ResourceMap*> fields, Faults& faults) {
  std::erase_if(fields, [](auto* field) { return field->conquerOrder == 0; });
  std::ranges::sort(fields, {}, &ResourceMap::conquerOrder);
  for (size_t i = 0; i + 1 < fields.size(); i++) {
    if (fields[i]->conquerOrder == fields[i + 1]->conquerOrder)
      faults.push_back(fmt::format("Map {} has the ConquerOrder of {}", fields[i + 1]->id, fields[i]->id));
    if (fields[i]->nextMapID != fields[i + 1]->id)
      faults.push_back(fmt::format("Map {} is conquered before {}, but does not lead there: NextMapID", fields[i]->id,
                                   fields[i + 1]->id));
  }
}

}  // namespace

void CheckFields(Faults& faults) {
  std::vector<const ResourceMap*> fields = GetFields();
  std::ranges::stable_sort(fields, {}, &ResourceMap::fieldLevel);
  CheckRoad(fields, faults);
  Pay before;
  for (const ResourceMap* field : fields) {
    const Pay pay = PayOf(*field);
    if (pay.coins <= before.coins || pay.experience <= before.experience || pay.goods <= before.goods)
      faults.push_back(fmt::format("Map {} pays less for a monster than the field before it", field->id));
    before = pay;
  }
}
