#pragma once
// Every chance that decides what a player gets. With the same seed the same requests have the same outcome.
#include <algorithm>
#include <cstdint>

namespace Dice {

void Seed(int seed);

double Share();                 // from 0 to below 1
bool Chance(double percent);    // true that often
int Between(int min, int max);  // both included; `min` when `max` is less
int64_t Whole(double amount);   // and one more as often as is left of it, so that a small bonus counts too

// One of a list, as probable as its weight; null when nothing has any.
template <class List, class Weight>
auto Pick(const List& list, Weight weight) -> decltype(&*list.begin()) {
  double total = 0;
  for (auto& one : list) total += std::max<double>(weight(one), 0);
  double left = Share() * total;
  for (auto& one : list) {
    if ((left -= std::max<double>(weight(one), 0)) < 0) return &one;
  }
  return nullptr;
}

}  // namespace Dice
