#pragma once
#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

// Data ids and how many of each, in the order in which they were first met.
struct ItemAmounts : std::vector<std::pair<int, int64_t>> {
  using vector::vector;
  int64_t& Of(int dataID) {  // a new one begins at 0
    auto found = std::ranges::find(*this, dataID, &value_type::first);
    return found == end() ? emplace_back(dataID, 0).second : found->second;
  }
  int64_t CountOf(int dataID) const {
    auto found = std::ranges::find(*this, dataID, &value_type::first);
    return found == end() ? 0 : found->second;
  }
};
