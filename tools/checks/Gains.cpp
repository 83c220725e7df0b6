#include "checks/Checks.h"

#include <fmt/format.h>

#include "checks/Market.h"

void CheckGains(Faults& faults) {
  const std::vector<Exchange> exchanges = ReadExchanges(Often::ALWAYS);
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
