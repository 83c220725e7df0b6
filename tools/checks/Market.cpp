/*
 * Spreads prices outwards from one good, which costs and brings 1. Each pass offers every exchange
 * to Trade, which may lower the cost of what is given and raise the worth of what is taken, so a
 * chain of exchanges is followed further with each pass.
 */
#include "checks/Market.h"

#include <algorithm>

Market::Market(const std::vector<Exchange>& exchanges, int good) : good(good) {
  constexpr int steps = 12;  // of the longest way from a good to itself
  costs[good] = worths[good] = 1;
  for (int i = 0; i < steps; i++) {
    for (const Exchange& exchange : exchanges) Trade(exchange);
  }
}

double Market::CostOf(const Amounts& goods) const {
  double sum = 0;
  for (auto [id, amount] : goods) {
    auto cost = costs.find(id);
    if (amount > 0) sum += cost == costs.end() ? std::numeric_limits<double>::infinity() : amount * cost->second;
  }
  return sum;
}

// What can't be turned into the good is next to nothing, but better than nothing.
double Market::WorthOf(const Amounts& goods) const {
  constexpr double trifle = 1e-8;
  double sum = 0;
  for (auto [id, amount] : goods) {
    auto worth = worths.find(id);
    sum += amount * (worth == worths.end() ? trifle : worth->second);
  }
  return sum;
}

void Market::Trade(const Exchange& exchange) {
  const double cost = CostOf(exchange.takes), worth = WorthOf(exchange.gives);
  for (auto [id, amount] : exchange.gives) {
    // Each good bears the full cost: if 10 buys 5 of one and 1 of another, they cost 2 and 10.
    if (id != good && amount > 0 && cost < std::numeric_limits<double>::infinity())
      costs[id] = std::min(costs.try_emplace(id, cost / amount).first->second, cost / amount);
  }
  for (auto [id, amount] : exchange.takes) {
    Amounts others = exchange.takes;
    others.erase(id);
    // If 3 A and 1 B at cost 2 bring 11, one A is worth (11 - 2) / 3 = 3.
    const double left = (worth - CostOf(others)) / amount;
    if (id != good && amount > 0 && left > 0) worths[id] = std::max(worths.try_emplace(id, left).first->second, left);
  }
}
