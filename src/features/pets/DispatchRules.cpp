/*
 * Tells what the dispatch slots hold, what a dispatch brings, and which pets could go.
 * EstimateRewards lets WorkOf judge the time worked, turns the result into units, multiplies the
 * map's reward lines by them, and has Add collect the amounts.
 */
#include "features/pets/DispatchRules.h"

#include <cmath>

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Dispatches.h"
#include "rules/Items.h"
#include "shell/player/MyPlayer.h"

using network::TItem;

std::optional<Dispatch> DispatchInSlot(int slot) {
  for (const TItem& record : MyPlayer::Get()->Private().conquer_pets()) {
    // A record whose pet cannot be found is passed over. The result holds a copy of the record, so
    // it does not depend on the player's list.
    if (ItemPtr pet = DispatchSlot(record) == slot ? FindPet(record.id()) : nullptr)
      return Dispatch{std::make_shared<TItem>(record), pet, ResourceMap::Get(DispatchMap(record))};
  }
  return {};
}

static void Add(DispatchEstimate& estimate, int dataID, float amount) {
  constexpr std::pair<int, float DispatchEstimate::*> sums[] = {{ItemIDs::COIN, &DispatchEstimate::coin},
                                                                {ItemIDs::EXP, &DispatchEstimate::exp},
                                                                {ItemIDs::WORLD_EXP, &DispatchEstimate::worldExp},
                                                                {ItemIDs::REALM_EXP, &DispatchEstimate::realmExp}};
  // Currency items are turned into their plain currency: a factor of 100 and an amount of 3 add
  // 300 to its sum. Others are appended line by line, without merging equal ids.
  const PlainCurrency plain = ToPlainCurrency(dataID);
  for (auto [id, sum] : sums) {
    if (id == plain.dataID) return void(estimate.*sum += float(plain.factor) * amount);
  }
  estimate.others.emplace_back(dataID, amount);
}

DispatchEstimate EstimateRewards(const TItem& pet, const ResourceMap& map, bool perMinute) {
  const MyPlayer& me = *MyPlayer::Get();
  const ItemPtr& own = me.GetItem(pet.id());
  // The player's own pet is preferred to the slot's record, but the start time below still comes
  // from the record.
  const TItem& worker = own ? *own : pet;
  DispatchWork work = WorkOf(worker, &map, pet.created_at(), worldClock.ServerTime(), RemainingConquest(me, map));
  const float units = perMinute && work.isRewarding ? work.speed : float(work.surplus);
  // Has to precede the estimate, which copies the minutes and passes work to RubiesOf.
  if (perMinute) work.minutes = 1;
  DispatchEstimate estimate{.cash = RubiesOf(*GetData(worker), work),
                            .minutes = work.minutes,
                            .endsAt = work.endsAt,
                            .isRewarding = work.isRewarding};
  for (const AddItem& line : map.conquerAddItems.Values()) {
    if (units <= 0 || !Utility::CheckStartUntilAt(line)) continue;
    float amount = units * float(line.count);
    // Uncertain lines are cut to whole pieces: 10 units of 1 at a chance of 0.25 make 2.5, so 2.
    // Certain lines keep their fraction.
    if (line.probPercent < 100) amount = std::trunc(line.Prob() * amount);
    Add(estimate, line.id, amount);
  }
  return estimate;
}

ItemList DispatchCandidates(DispatchOrder order) {
  ItemList pets = GetOrderedPetList([](auto& pet) { return DoesErrands(*GetData(pet)); });
  std::ranges::stable_sort(pets, {}, [&order](const ItemPtr& pet) {
    const ResourceItem& row = *GetData(*pet);
    const double share = Ratio(double(pet->option().pet_option().closeness()), double(row.maxCloseness));
    // One number sorts by all three: a grade weighs as much as 100 levels, and a level ten times a
    // full closeness. With the defaults, grade 3, level 20 and half closeness give -32,005,000,
    // and the smallest comes first.
    return 1e7 * order.grade * row.grade + 1e5 * order.level * pet->level() + std::ceil(1e4 * order.closeness * share);
  });
  return pets;
}
