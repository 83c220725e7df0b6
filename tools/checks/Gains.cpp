#include "checks/Gains.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "checks/Exchanges.h"
#include "data/ResourceItem.h"

namespace {

// What everything costs and brings, counted in one good: found step by step, from that good on.
class Market {
 public:
  Market(const std::vector<Exchange>& exchanges, int good) : good(good) {
    constexpr int steps = 12;  // of the longest way from a good to itself
    costs[good] = worths[good] = 1;
    for (int i = 0; i < steps; i++) {
      for (const Exchange& exchange : exchanges) Trade(exchange);
    }
  }

  // At the cheapest source of each. What can't be had for the good costs without end.
  double CostOf(const Amounts& goods) const {
    double sum = 0;
    for (auto [id, amount] : goods) {
      auto cost = costs.find(id);
      if (amount > 0) sum += cost == costs.end() ? std::numeric_limits<double>::infinity() : amount * cost->second;
    }
    return sum;
  }

  // Where each brings most. What can't be turned into the good is next to nothing, but better than nothing.
  double WorthOf(const Amounts& goods) const {
    constexpr double trifle = 1e-8;
    double sum = 0;
    for (auto [id, amount] : goods) {
      auto worth = worths.find(id);
      sum += amount * (worth == worths.end() ? trifle : worth->second);
    }
    return sum;
  }

 private:
  void Trade(const Exchange& exchange) {
    const double cost = CostOf(exchange.takes), worth = WorthOf(exchange.gives);
    for (auto [id, amount] : exchange.gives) {
      if (id != good && amount > 0 && cost < std::numeric_limits<double>::infinity())
        costs[id] = std::min(costs.try_emplace(id, cost / amount).first->second, cost / amount);
    }
    for (auto [id, amount] : exchange.takes) {
      Amounts others = exchange.takes;
      others.erase(id);
      const double left = (worth - CostOf(others)) / amount;
      if (id != good && amount > 0 && left > 0) worths[id] = std::max(worths.try_emplace(id, left).first->second, left);
    }
  }

  const int good;
  std::map<int, double> costs, worths;
};

}  // namespace

void CheckGains(Faults& faults) {
  const std::vector<Exchange> exchanges = ReadExchanges();
  std::map<int, std::vector<const Exchange*>> takers;
  for (const Exchange& exchange : exchanges)
    for (auto [good, amount] : exchange.takes) takers[good].push_back(&exchange);
  struct Gain {
    double cost = 1, worth = 1;
    int good = 0;
  };
  std::map<int, Gain> best;  // of each row
  for (auto& [good, uses] : takers) {
    const Market market(exchanges, good);
    for (const Exchange* exchange : uses) {
      const Gain gain{market.CostOf(exchange->takes), market.WorthOf(exchange->gives), good};
      Gain& most = best[exchange->itemID];
      if (gain.worth / gain.cost > most.worth / most.cost) most = gain;
    }
  }
  constexpr double rounding = 1e-11;
  for (auto& [itemID, gain] : best) {
    if (gain.worth > gain.cost * (1 + rounding))
      faults.push_back(fmt::format("Item {} pays for itself: {:.4g} bring back {:.4g} or more of item {}", itemID,
                                   gain.cost, gain.worth, gain.good));
  }
}
