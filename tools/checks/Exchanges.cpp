#include "checks/Exchanges.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/ResourceManager.h"
#include "net/messages/players.pb.h"
#include "rules/DrawKinds.h"
#include "rules/FishingDraws.h"
#include "rules/Items.h"
#include "rules/Offers.h"

namespace {

const ResourceManager& Tables() { return ResourceManager::Get(); }

Amounts operator+(Amounts sum, const Amounts& more) {
  for (auto [id, amount] : more) sum[id] += amount;
  return sum;
}

Amounts operator*(double times, Amounts amounts) {
  for (auto& [id, amount] : amounts) amount *= times;
  return amounts;
}

Amounts Average(const AddItems& lines) { return Average(lines.Values()); }

// --- Offers and recipes

struct Newcomer final : Owner {
  const network::TPlayer& PlayerRecord() const override { return network::TPlayer::default_instance(); }
  const network::TItem* ItemRecord(int) const override { return nullptr; }
  const network::TAchievement* GoalRecord(int) const override { return nullptr; }
};

// What is kept as it is can be used up and bought again.
bool IsForEver(const ResourceItem& offer) {
  return std::ranges::all_of(LimitsOf(Newcomer(), offer, {}), [&](const OfferLimit& limit) {
    return limit.period == Period::EVER && IsKeptAsItIs(offer);
  });
}

// At each level of the draws, with all the luck of a busy week
std::vector<Amounts> DrawsOf(const ResourceItem& product) {
  std::vector<Amounts> draws;
  const DrawKind& kind = *DrawKind::Of(product);
  const ResourceItem* record = ResourceItem::Get(kind.recordID);
  const double cards = product.exp * (1 + (record ? record->param1.Get(INT_MAX) : 0));
  for (const ResourceItem* rates : Tables().GetItemsByTag(kind.rates))
    draws.push_back(cards * Average(rates->addItems));
  return draws;
}

std::vector<Amounts> ProductsOf(const ResourceItem& offer) {
  if (DrawKind::Of(offer)) return DrawsOf(offer);
  if (IsKeptAsItIs(offer)) return {{{offer.id, 1}}};
  if (!offer.ContainsTag(Tag::SELECTION_SET)) return {Average(offer.addItems)};
  std::vector<Amounts> choices;
  for (const AddItem& line : offer.addItems.Values()) choices.push_back({{line.id, line.count}});
  return choices;
}

void AddOffer(const ResourceItem& offer, std::vector<Exchange>& all) {
  const Price price = PriceOf(offer);
  const bool isSold = price.kind == Price::CURRENCY || price.kind == Price::FREE || price.kind == Price::ADVERT;
  if (!offer.buyable || offer.type == ItemType::RECIPE || !isSold || !IsForEver(offer)) return;
  for (const Amounts& product : ProductsOf(offer))
    all.push_back({offer.id, {{price.currencyID, double(price.amount)}}, product});
}

// Each turned card costs the same, and of those that are left one wins.
Amounts CardOf(const ResourceItem& deck) {
  constexpr int losing = 1, winning = 2;
  const double cards = (deck.size + 1) / 2.0;
  auto prize = [&](int group) { return Average(deck.addItemGroups.Find(group)->addItems); };
  return (1 - 1 / cards) * prize(losing) + 1 / cards * prize(winning);
}

void AddRecipe(const ResourceItem& recipe, std::vector<Exchange>& all) {
  if (recipe.type != ItemType::RECIPE || !IsForEver(recipe)) return;
  Amounts takes;
  for (const MaterialItem& material : recipe.materialItems) takes[material.id] += material.count;
  const Price price = PriceOf(recipe);
  if (price.kind == Price::CURRENCY) takes[price.currencyID] += double(price.amount);
  const ResourceItem* made = ResourceItem::Get(recipe.targetItemID.Get(1));
  if (made && made->recipeID == recipe.id && DrawKind::Of(*made)) {
    for (const Amounts& draw : DrawsOf(*made)) all.push_back({recipe.id, takes, draw});
  } else {
    all.push_back({recipe.id, takes, recipe.ContainsTag(Tag::LOTTERY) ? CardOf(recipe) : Average(recipe.addItems)});
  }
}

// --- What is done with a thing itself

void AddBox(const ResourceItem& box, std::vector<Exchange>& all) {
  if (box.type != ItemType::GACHA && !(IsKeptAsItIs(box) && box.addItems.Count() > 0)) return;
  if (box.addItems.Count() > 0) all.push_back({box.id, {{box.id, 1}}, Average(box.addItems)});
  for (const AddItemGroup& choice : box.addItemGroups) all.push_back({box.id, {{box.id, 1}}, Average(choice.addItems)});
}

// As new: what it gives more at a higher level is less than what that has cost.
void AddRemains(const ResourceItem& item, std::vector<Exchange>& all) {
  auto isOfNew = [](const AddItemGroup& group) { return group.level <= 1; };
  auto group = std::ranges::find_if(item.decomposeAddItemGroups, isOfNew);
  if (group != item.decomposeAddItemGroups.end()) all.push_back({item.id, {{item.id, 1}}, Average(group->addItems)});
}

// Recipes may ask for a family, to which it belongs.
void AddMaterial(const ResourceItem& item, std::vector<Exchange>& all) {
  for (int family : {int(item.materialParentID), IsPiece(item) ? int(item.parentID) : 0})
    if (family != 0 && family != item.id) all.push_back({item.id, {{item.id, 1}}, {{family, 1}}});
}

// --- The games of events

// A fish or a crop earns more from a certain size on.
Amounts CatchOf(const AddItems& lines) {
  Amounts gives;
  double weights = 0;
  for (const AddItem& line : lines.Values()) weights += line.weight;
  for (const AddItem& line : lines.Values()) {
    const ResourceItem& kind = *ResourceItem::Get(line.id);
    const bool isFish = kind.type == ItemType::FISH;
    auto& ids = isFish ? kind.fishRewardItemID : kind.plantRewardItemID;
    auto& counts = isFish ? kind.fishRewardItemCount : kind.plantRewardItemCount;
    const double sizes = line.maxSize - line.minSize + 1, large = line.maxSize - kind.sizeThreshold + 1;
    const double share = std::clamp(large / sizes, 0.0, 1.0);
    for (auto [level, chance] : {std::pair(1, 1 - share), {2, share}})
      gives[ids.Get(level)] += line.weight / weights * chance * counts.Get(level);
  }
  return gives;
}

// Who holds each fish until it is of this grade, or can be held no more
Amounts CastWith(const ResourceItem& bait, const ResourceItem& rod, const ResourceMap& waters, int wanted) {
  std::array<double, highestFishGrade + 1> chances{};
  double weights = 0;
  for (int step = 1; step <= rod.initGradeWeight.Count(); step++) weights += rod.initGradeWeight.Get(step);
  for (int step = 1; step <= rod.initGradeWeight.Count(); step++)
    chances[size_t(rod.initGrade.Get(step))] += rod.initGradeWeight.Get(step) / weights;
  const int holds = rod.upgradeCount + int(Tables().GetItemsByTag(Tag::BONUS_FISH_UPGRADE).size());
  for (int hold = 0; hold < holds; hold++) {
    for (int grade = wanted - 1; grade > 0; grade--) {
      const double held = chances[size_t(grade)], raised = held * rod.upgradeProbPercent.Get(grade) / 100;
      chances[size_t(grade)] = bait.ContainsTag(Tag::PREMIUM) ? held - raised : 0;
      chances[size_t(grade) + 1] += raised;
    }
  }
  Amounts gives;
  for (const AddItemGroup& grade : waters.addItemGroups)
    if (grade.id > 0 && grade.id <= highestFishGrade)
      gives = gives + chances[size_t(grade.id)] * CatchOf(grade.addItems);
  return gives;
}

void AddFishing(std::vector<Exchange>& all) {
  const ResourceItem* skill = ResourceItem::Get(ItemIDs::FISH_POINT);
  for (const ResourceMap* waters : Tables().GetMaps()) {
    if (!skill || (waters->mode != RoomMode::EVENT_FISH && waters->mode != RoomMode::EVENT_FISH_UPGRADE)) continue;
    for (const ResourceItem* bait : Tables().GetItemsByTag(Tag::BAIT))
      for (int level = 1; level <= skill->eventItemID.Count(); level++)
        for (int wanted = 1; wanted <= highestFishGrade; wanted++)
          all.push_back({bait->id,
                         {{bait->id, 1}},
                         CastWith(*bait, *ResourceItem::Get(skill->eventItemID.Get(level)), *waters, wanted)});
  }
}

void AddSeed(const ResourceItem& seed, std::vector<Exchange>& all) {
  if (!seed.ContainsTag(Tag::SEED)) return;
  Amounts gives;
  for (const AddItemGroup& crop : seed.addItemGroups) gives = gives + crop.percent / 100 * CatchOf(crop.addItems);
  all.push_back({seed.id, {{seed.id, 1}}, gives});
}

// A roll ends on any cell alike; a lap pays cell 0. A full gauge, which cells fill, makes the next roll two or three.
void AddDie(const ResourceItem& die, std::vector<Exchange>& all) {
  constexpr double fullGauge = 100, luckyRoll = 2.5;
  const ResourceItem* board = ResourceItem::Get(die.parentID);
  if (!board || board->type != ItemType::GAME_BOARD || board->addItemGroups.empty()) return;
  const double cells = double(board->addItemGroups.size()), steps = (die.param2.Get(1) + die.param3.Get(1)) / 2;
  Amounts gives;
  for (const AddItemGroup& cell : board->addItemGroups)
    gives = gives + (cell.id == 0 ? steps : 1) / cells * Average(cell.addItems);
  const double lucky = gives[board->id] / fullGauge;
  gives.erase(board->id);
  all.push_back({die.id, {{die.id, 1}}, (1 + lucky * (luckyRoll - 1)) * gives});
}

}  // namespace

Amounts Average(const std::vector<AddItem>& lines) {
  std::map<int, double> weights;
  for (const AddItem& line : lines) weights[line.group] += line.weight;
  Amounts gives;
  for (const AddItem& line : lines) {
    const double share = line.group > 0 ? line.weight / weights[line.group] : 1;
    gives[line.id] += share * line.Prob() * ((line.minCount + line.maxCount) / 2.0 + line.bonusPercent / 100);
  }
  return gives;
}
std::vector<Exchange> ReadExchanges() {
  std::vector<Exchange> all;
  for (const ResourceItem* item : Tables().GetItems())
    for (auto add : {AddOffer, AddRecipe, AddBox, AddRemains, AddMaterial, AddSeed, AddDie}) add(*item, all);
  AddFishing(all);
  return all;
}
