#include "engine/offered/PlacingArea.h"

#include <algorithm>

REGISTER(PlacingArea)

bool PlacingArea::KeyPairChecker(const std::vector<std::string>& keys) const {
  if (keys.empty() && KeyPair.empty()) return true;
  return std::ranges::any_of(keys, [&](const std::string& key) { return std::ranges::count(KeyPair, key) > 0; });
}
