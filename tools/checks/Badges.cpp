/*
 * Compares what an offer's badge promises with what its parts cost when bought singly. ReadPrices
 * first works out the lowest price in rubies of one piece of each item, from shop offers and then
 * from stalls; CheckBadges adds up the parts of each offer at those prices and holds the sum
 * against the offer's own price.
 */
#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "core/ItemIDs.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "rules/Offers.h"

// Of one piece that is bought by itself, in rubies
using Prices = std::map<int, double>;

static void Note(Prices& prices, int itemID, double price) {
  // try_emplace leaves a known price as it is, so the minimum keeps the cheapest one, whatever the
  // order of the offers.
  double& known = prices.try_emplace(itemID, price).first->second;
  known = std::min(known, price);
}

// 0 for what is not sold for rubies, nor for anything that is.
static double InRubies(const Price& price, const Prices& prices) {
  auto unit = prices.find(price.currencyID);
  return price.kind == Price::CURRENCY && unit != prices.end() ? double(price.amount) * unit->second : 0;
}

static Prices ReadPrices() {
  Prices prices{{ItemIDs::RUBY, 1}}, ofStalls;
  auto& items = ResourceManager::Get().Items();
  // Rubies have to come first: that pass may find what a coin is worth, which InRubies needs for
  // offers sold for coins. If 1,000 coins cost 10 rubies, something for 500 coins costs 5.
  for (int currencyID : {ItemIDs::RUBY, ItemIDs::COIN}) {
    for (const ResourceItem* offer : items) {
      const Price price = PriceOf(*offer);
      const double rubies = price.currencyID == currencyID ? InRubies(price, prices) : 0;
      const bool isBargain = offer->benefitCount > 0 || offer->minVIPPointLevel > 0;
      const std::vector<AddItem>& parts = offer->addItems.Values();
      const bool holdsOneKind =
          !parts.empty() && std::ranges::count(parts, parts[0].id, &AddItem::id) == std::ssize(parts);
      // A mixed bundle doesn't tell what one part costs, and a bargain would make the usual price
      // look too low.
      if (!offer->buyable || !holdsOneKind || isBargain || rubies <= 0) continue;
      for (const AddItem& part : parts)
        if (part.days < 0) Note(prices, part.id, rubies / part.count);
    }
  }
  // Stall prices are kept apart because Note would otherwise let a cheaper stall replace the price
  // of the shop.
  for (const ResourceItem* stall : items)
    for (const AddItem& line : stall->addItems.Values())
      if (line.cashPrice > 0) Note(ofStalls, line.id, double(line.cashPrice) / line.count);
  prices.merge(ofStalls);  // where the shop has a price, that one counts
  return prices;
}

void CheckBadges(Faults& faults) {
  constexpr double rounding = 0.95;
  const Prices prices = ReadPrices();
  for (const ResourceItem* offer : ResourceManager::Get().Items()) {
    const double price = InRubies(PriceOf(*offer), prices);
    double worth = 0;
    for (const AddItem& part : offer->addItems.Values())
      if (auto single = prices.find(part.id); single != prices.end()) worth += part.count * single->second;
    // At 100 rubies and a badge of 300 the parts must be worth 285, which is 0.95 * 100 * 3. An
    // offer without a price in rubies has price 0 and is never reported.
    if (offer->benefitCount > 0 && worth > 0 && worth < rounding * price * offer->benefitCount / 100)
      faults.push_back(fmt::format("Item {} promises {}%, but for its {:.0f} rubies one gets singly what costs {:.0f}",
                                   int(offer->id), int(offer->benefitCount), price, worth));
  }
}
