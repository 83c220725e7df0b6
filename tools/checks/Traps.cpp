#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>

#include "checks/Market.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "rules/DrawKinds.h"

namespace {

// Many come out of one box or draw: then it is paid once for all of them.
double CostTogether(const Amounts& goods, const Exchange& source, const Market& market) {
  double share = HUGE_VAL;  // of the goods, that it gives
  for (auto [id, amount] : goods) {
    auto given = source.gives.find(id);
    if (amount > 0) share = std::min(share, given == source.gives.end() ? 0 : given->second / amount);
  }
  return share > 0 ? market.CostOf(source.takes) / share : HUGE_VAL;
}

// A box costs no more than what is in it, by the best choice.
double CostOpened(int id, double amount, const std::vector<Exchange>& exchanges, const Market& market) {
  double inside = 0;
  for (const Exchange& opened : exchanges)
    if (opened.itemID == id && opened.takes == Amounts{{id, 1}}) inside = std::max(inside, market.CostOf(opened.gives));
  const double cost = market.CostOf({{id, amount}});
  return inside > 0 && ResourceItem::Get(id)->type == ItemType::GACHA ? std::min(cost, amount * inside) : cost;
}

double CostElsewhere(const Exchange& offer, const std::vector<Exchange>& exchanges, const Market& market) {
  double least = 0;
  for (auto [id, amount] : offer.gives) least += CostOpened(id, amount, exchanges, market);
  for (const Exchange& source : exchanges)
    if (source.itemID != offer.itemID) least = std::min(least, CostTogether(offer.gives, source, market));
  return least;
}

// What the same costs elsewhere: of a choice the best, of a draw that of who begins.
std::map<int, double> CostsElsewhere(const std::vector<Exchange>& offers) {
  const std::vector<Exchange> exchanges = ReadExchanges(Often::DAILY);
  const Market market(exchanges, ItemIDs::RUBY);
  std::map<int, double> costs;
  for (const Exchange& offer : offers) {
    const double cost = CostElsewhere(offer, exchanges, market);
    auto [known, isFirst] = costs.try_emplace(offer.itemID, cost);
    if (!isFirst && !DrawKind::Of(*ResourceItem::Get(offer.itemID))) known->second = std::max(known->second, cost);
  }
  return costs;
}

// What a ruby buys of them in the purses for that level
double CoinsForARuby(int level) {
  double most = 0;
  for (const ResourceItem* purse : ResourceManager::Get().GetItemsByType(ItemType::SET)) {
    const std::vector<AddItem>& lines = purse->addItems.Values();
    const bool holdsOthers = std::ranges::any_of(lines, [](auto& line) { return line.id != ItemIDs::COIN; });
    if (!purse->buyable || purse->cashPrice <= 0 || holdsOthers) continue;
    for (const AddItem& line : lines) {
      if (line.minLevel <= level && level <= line.maxLevel)
        most = std::max(most, double(line.count) / purse->cashPrice);
    }
  }
  return most;
}

// The further one has come, the less a coin is worth: what brings the same to all makes the first evening too easy.
void CheckCoins(const ResourceItem& offer, Faults& faults) {
  constexpr double tooMany = 2;
  for (const AddItem& line : offer.addItems.Values()) {
    const int price = line.cashPrice > 0 ? line.cashPrice : offer.buyable ? int(offer.cashPrice) : 0;
    const int level = std::max({int(line.minLevel), int(offer.minLevel), 1});
    const double usual = price * CoinsForARuby(level);
    if (line.id == ItemIDs::COIN && price > 0 && line.count > usual * tooMany)
      faults.push_back(fmt::format("Item {} brings {} coins for {} rubies at level {}, and a purse {:.0f}",
                                   int(offer.id), int(line.count), price, level, usual));
  }
}

}  // namespace

void CheckTraps(Faults& faults) {
  for (const ResourceItem* offer : ResourceManager::Get().Items()) CheckCoins(*offer, faults);
  constexpr double tooMuch = 1.5;
  const std::vector<Exchange> offers = ReadOffers(ItemIDs::RUBY);
  const std::map<int, double> elsewhere = CostsElsewhere(offers);
  std::set<int> named;
  for (const Exchange& offer : offers) {
    const double price = offer.takes.begin()->second, cost = elsewhere.at(offer.itemID);
    // What has a highest level comes in a size for each part of the road.
    if (ResourceItem::Get(offer.itemID)->maxLevel < INT_MAX) continue;
    if (price > cost * tooMuch && named.insert(offer.itemID).second)
      faults.push_back(fmt::format("Item {} costs {:.4g} rubies, and elsewhere {:.4g}", offer.itemID, price, cost));
  }
}
