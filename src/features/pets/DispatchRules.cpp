#include "features/pets/DispatchRules.h"

#include <cmath>

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "data/ResourceMap.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Dispatches.h"
#include "rules/Items.h"
#include "shell/player/MyPlayer.h"

using network::TItem;

DispatchWork Dispatch::Work() const {
  const ResourceAchievement* goal = map ? ResourceAchievement::Get(map->conquerAchievementID) : nullptr;
  AchievementPtr own = goal ? MyPlayer::Get()->GetOrCreateAchievementByDataID(goal->id) : nullptr;
  const bool isOpen = own && own->state() < ResourceAchievement::State::COMPLETED;
  const int remaining = isOpen ? Saturate<int>(int64_t(goal->completeParam1) - GoalProgress(*own)) : 0;
  return WorkOf(*pet, map, startedAt, worldClock.ServerTime(), remaining);
}

std::optional<Dispatch> DispatchInSlot(int slot) {
  for (const TItem& record : MyPlayer::Get()->Private().conquer_pets()) {
    if (ItemPtr pet = DispatchSlot(record) == slot ? FindPet(record.id()) : nullptr)
      return Dispatch{pet, ResourceMap::Get(DispatchMap(record)), DispatchMap(record), record.created_at()};
  }
  return {};
}

std::vector<DispatchReward> EstimateRewards(const ResourceItem& pet, const ResourceMap& map, const DispatchWork& work) {
  using namespace ItemIDs;
  constexpr int summedUp[] = {COIN, EXP, WORLD_EXP, REALM_EXP};
  auto amountOf = [](const AddItem& line, float units) {
    const float amount = units * float(line.count);
    return line.probPercent < 100 ? std::trunc(line.Prob() * amount) : amount;
  };
  std::vector<DispatchReward> rewards{{RUBY, RubiesOf(pet, work), pet.conquerRewardCash}}, others;
  for (int dataID : summedUp) rewards.push_back({dataID, 0});

  for (const AddItem& line : map.conquerAddItems.Values()) {
    if (!work.isRewarding || !Utility::CheckStartUntilAt(line)) continue;
    const PlainCurrency plain = ToPlainCurrency(line.id);
    if (std::ranges::count(summedUp, plain.dataID) == 0) {
      others.push_back({line.id, amountOf(line, float(work.surplus))});
      continue;
    }
    DispatchReward& sum = *std::ranges::find(rewards, plain.dataID, &DispatchReward::dataID);
    sum.amount += float(plain.factor) * amountOf(line, float(work.surplus));
    sum.perMinute += float(plain.factor) * amountOf(line, work.speed);
  }
  std::erase_if(rewards, [](const DispatchReward& reward) { return reward.perMinute <= 0; });
  std::ranges::copy_if(others, std::back_inserter(rewards), [](auto& reward) { return reward.amount > 0; });
  return rewards;
}

ItemList DispatchCandidates(DispatchOrder order) {
  ItemList pets = GetOrderedPetList([](auto& pet) { return DoesErrands(*GetData(pet)); });
  std::ranges::stable_sort(pets, {}, [&order](const ItemPtr& pet) {
    const ResourceItem& row = *GetData(*pet);
    const double share = Ratio(double(pet->option().pet_option().closeness()), double(row.maxCloseness));
    return 1e7 * order.grade * row.grade + 1e5 * order.level * pet->level() + std::ceil(1e4 * order.closeness * share);
  });
  return pets;
}
