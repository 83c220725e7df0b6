#include "checks/Exchanges.h"

#include <algorithm>
#include <numeric>
#include <set>

#include "checks/Market.h"
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "net/messages/players.pb.h"
#include "rules/Dice.h"
#include "rules/DrawKinds.h"
#include "rules/FishingDraws.h"
#include "rules/Games.h"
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

// Who has one of everything
struct Collector final : Owner {
  const network::TPlayer& PlayerRecord() const override { return network::TPlayer::default_instance(); }
  const network::TItem* ItemRecord(int) const override {
    static const network::TItem one = [] {
      network::TItem item;
      item.set_count(1);
      return item;
    }();
    return &one;
  }
  const network::TAchievement* GoalRecord(int) const override { return nullptr; }
};

// What is kept as it is can be used up and bought again. Of what is had each day, gifts and bargains are left out.
bool IsHad(const ResourceItem& offer, Often often) {
  const Price::Kind price = PriceOf(offer).kind;
  const bool isBargain = price == Price::FREE || price == Price::ADVERT || offer.benefitCount > 0;
  return std::ranges::all_of(LimitsOf(Newcomer(), offer, {}), [&](const OfferLimit& limit) {
    return limit.period == Period::EVER ? IsKeptAsItIs(offer)
                                        : often == Often::DAILY && limit.period == Period::DAY && !isBargain;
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

std::vector<Amounts> AtEachLevel(const std::vector<AddItem>& all) {
  std::set<int> levels{1};
  for (const AddItem& line : all) levels.insert(std::max(int(line.minLevel), 1));
  std::vector<Amounts> products;
  for (int level : levels) {
    std::vector<AddItem> lines = all;
    std::erase_if(lines, [level](const AddItem& line) { return level < line.minLevel || line.maxLevel < level; });
    products.push_back(Average(lines));
  }
  return products;
}

std::vector<Amounts> ProductsOf(const ResourceItem& offer) {
  if (DrawKind::Of(offer)) return DrawsOf(offer);
  if (IsKeptAsItIs(offer)) return {{{offer.id, 1}}};
  if (!offer.ContainsTag(Tag::SELECTION_SET)) return AtEachLevel(offer.addItems.Values());
  std::vector<Amounts> choices;
  for (const AddItem& line : offer.addItems.Values()) choices.push_back({{line.id, line.count}});
  return choices;
}

bool IsSold(const ResourceItem& offer, const Price& price) {
  const bool hasPrice = price.kind == Price::CURRENCY || price.kind == Price::FREE || price.kind == Price::ADVERT;
  return offer.buyable && offer.type != ItemType::RECIPE && hasPrice;
}

void AddOffer(const ResourceItem& offer, std::vector<Exchange>& all) {
  const Price price = PriceOf(offer);
  if (!IsSold(offer, price)) return;
  for (const Amounts& product : ProductsOf(offer))
    all.push_back({offer.id, {{price.currencyID, double(price.amount)}}, product});
}

// What a game gives is counted by playing it, and divided by so many plays.
constexpr int plays = 20'000;

class Winnings {
 public:
  void Add(const AddItemGroup* prize, int times = 1) {
    if (prize) prizes[prize] += times;
  }
  void Add(const Catch& caught) { others[caught.rewardID] += caught.rewardCount; }
  Amounts OfOne() const {
    Amounts sum = others;
    for (auto [prize, times] : prizes) sum = sum + times * Average(prize->addItems);
    return 1.0 / plays * sum;
  }

 private:
  std::map<const AddItemGroup*, double> prizes;
  Amounts others;
};

Amounts PlayCards(const ResourceItem& deck) {
  Winnings won;
  uint32_t turned = 0;
  for (int i = 0; i < plays; i++) {
    int number = 1;
    while (!MayTurn(deck, number, turned)) number++;
    won.Add(TurnCard(deck, number, turned));
  }
  return won.OfOne();
}

// For who has reached all steps of the ladder
Amounts SpinWheel(const ResourceItem& spin) {
  const ResourceItem& event = *ResourceItem::Get(spin.eventID);
  Amounts gives = Average(WheelOf(spin));
  gives[ItemIDs::COIN] *= 1 + LuckOfWheel(event, int(event.achievementIDs.size())) / 100.0;
  return gives;
}

void AddRecipe(const ResourceItem& recipe, std::vector<Exchange>& all) {
  if (recipe.type != ItemType::RECIPE) return;
  Amounts takes;
  for (const MaterialItem& material : recipe.materialItems) takes[material.id] += material.count;
  const Price price = PriceOf(recipe);
  if (price.kind == Price::CURRENCY) takes[price.currencyID] += double(price.amount);
  const ResourceItem* made = ResourceItem::Get(recipe.targetItemID.Get(1));
  if (made && made->recipeID == recipe.id && DrawKind::Of(*made)) {
    for (const Amounts& draw : DrawsOf(*made)) all.push_back({recipe.id, takes, draw});
  } else {
    all.push_back({recipe.id, takes,
                   recipe.ContainsTag(Tag::LOTTERY) ? PlayCards(recipe)
                   : IsSpin(recipe)                 ? SpinWheel(recipe)
                                                    : Average(recipe.addItems)});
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

// --- The pond and the field

// Who holds each fish until it is of this grade, or can be held no more
Amounts Fish(const ResourceItem& bait, const ResourceItem& rod, const ResourceMap& waters, int wanted) {
  Winnings won;
  auto seed = [] { return Dice::Between(1, 1'000'000'000); };
  const int most = MostHolds(Collector(), rod);
  for (int cast = 0; cast < plays; cast++) {
    int grade = DrawFishGrade(rod, seed());
    for (int hold = 0; hold < most && grade > 0 && grade < wanted; hold++) {
      if (DrawHoldRaises(rod, grade, seed()))
        grade++;
      else if (!bait.ContainsTag(Tag::PREMIUM))
        grade = 0;
    }
    auto fish = std::ranges::find(waters.addItemGroups, std::min(grade, highestFishGrade), &AddItemGroup::id);
    if (grade > 0 && fish != waters.addItemGroups.end()) won.Add(DrawCatch(fish->addItems));
  }
  return won.OfOne();
}

void AddFishing(std::vector<Exchange>& all) {
  const ResourceItem* skill = ResourceItem::Get(ItemIDs::FISH_POINT);
  for (const ResourceMap* waters : Tables().Maps()) {
    if (!skill || (waters->mode != RoomMode::EVENT_FISH && waters->mode != RoomMode::EVENT_FISH_UPGRADE)) continue;
    const ResourceItem& bestRod = *ResourceItem::Get(skill->eventItemID.Get(skill->eventItemID.Count()));
    for (const ResourceItem* bait : Tables().GetItemsByTag(Tag::BAIT))
      for (int wanted = 1; wanted <= highestFishGrade; wanted++)
        all.push_back({bait->id, {{bait->id, 1}}, Fish(*bait, bestRod, *waters, wanted)});
  }
}

void AddSeed(const ResourceItem& seed, std::vector<Exchange>& all) {
  if (!seed.ContainsTag(Tag::SEED)) return;
  Winnings won;
  for (int i = 0; i < plays; i++)
    if (const AddItemGroup* crop = DrawCrop(seed)) won.Add(DrawCatch(crop->addItems));
  all.push_back({seed.id, {{seed.id, 1}}, won.OfOne()});
}

// --- The dice board, for who always takes the die that brings most from where he stands. Dice that he wins are rolled
// as well.

class BoardPlayer {
 public:
  BoardPlayer(const ResourceItem& board, const Market& market) : board(board), market(market) {
    for (const ResourceItem* die : Tables().Items())
      if (die->parentID == board.id) dice.push_back(die);
  }

  const std::vector<const ResourceItem*>& Kinds() const { return dice; }

  // From one of these on, until no die is left: what one of them brings in the end
  Amounts Play(const ResourceItem& first) {
    Amounts owned{{first.id, plays}}, won;
    BoardPlace place;
    for (int rolls = 0; rolls < 10 * plays; rolls++) {
      const ResourceItem* die = BestOf(owned, place);
      if (!die) break;
      owned[die->id]--;
      for (auto [id, amount] : Gain(*die, place)) (IsDie(id) ? owned : won)[id] += amount;
    }
    return 1.0 / plays * (won + owned);
  }

 private:
  bool IsDie(int id) const { return std::ranges::count(dice, id, &ResourceItem::id) > 0; }

  Amounts Gain(const ResourceItem& die, BoardPlace& place) const {
    Amounts gain;
    const BoardRoll roll = RollOn(board, die, place);
    for (const AddItemGroup* cell : roll.paid) gain = gain + roll.multiplier * Average(cell->addItems);
    return gain;
  }

  const ResourceItem* BestOf(const Amounts& owned, const BoardPlace& place) {
    const ResourceItem* best = nullptr;
    for (const ResourceItem* die : dice) {
      auto own = owned.find(die->id);
      if (own == owned.end() || own->second < 1) continue;
      if (!best || Prospect(*die, place) > Prospect(*best, place)) best = die;
    }
    return best;
  }

  // Tried out once for each place
  double Prospect(const ResourceItem& die, const BoardPlace& place) {
    constexpr int tries = 300;
    auto [known, isNew] = prospects.try_emplace({die.id, place.cell, place.gauge}, 0);
    for (int i = 0; isNew && i < tries; i++) {
      BoardPlace there = place;
      const Amounts gain = Gain(die, there);
      known->second += std::max(market.WorthOf(gain), 0.0) + (there.gauge - place.gauge) * worthOfGauge;
    }
    return known->second;
  }

  static constexpr double worthOfGauge = 0.1;
  const ResourceItem& board;
  const Market& market;
  std::vector<const ResourceItem*> dice;
  std::map<std::tuple<int, int, int>, double> prospects;
};

void AddBoards(std::vector<Exchange>& all) {
  for (const ResourceItem* board : Tables().GetItemsByType(ItemType::GAME_BOARD)) {
    if (board->addItemGroups.empty()) continue;
    const Market market(all, ItemIDs::RUBY);
    BoardPlayer player(*board, market);
    for (const ResourceItem* die : player.Kinds()) all.push_back({die->id, {{die->id, 1}}, player.Play(*die)});
  }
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

std::vector<Exchange> ReadExchanges(Often often) {
  Dice::Seed(1);
  std::vector<Exchange> all;
  for (const ResourceItem* item : Tables().Items()) {
    if (IsHad(*item, often))
      for (auto add : {AddOffer, AddRecipe}) add(*item, all);
    for (auto add : {AddBox, AddRemains, AddMaterial, AddSeed}) add(*item, all);
  }
  AddFishing(all);
  AddBoards(all);
  return all;
}

std::vector<Exchange> ReadOffers(int currencyID) {
  std::vector<Exchange> all;
  for (const ResourceItem* item : Tables().Items()) AddOffer(*item, all);
  std::erase_if(all, [=](const Exchange& offer) { return !offer.takes.contains(currencyID); });
  return all;
}
