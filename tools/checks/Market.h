#pragma once
#include <limits>
#include <map>
#include <vector>

#include "checks/Exchanges.h"

// What everything costs and brings, counted in one good: found step by step, from that good on.
class Market {
 public:
  Market(const std::vector<Exchange>& exchanges, int good);

  double CostOf(const Amounts& goods) const;   // at the cheapest source of each; without end when there is none
  double WorthOf(const Amounts& goods) const;  // where each brings most

 private:
  void Trade(const Exchange& exchange);

  const int good;
  std::map<int, double> costs, worths;
};
