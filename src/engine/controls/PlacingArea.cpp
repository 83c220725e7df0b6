#include "engine/controls/PlacingArea.h"

#include <algorithm>

REGISTER(PlacingArea)

bool PlacingArea::KeyPairChecker(const std::vector<std::string>& keys) const {
  return std::ranges::any_of(keys, [&](const std::string& key) {
    return keyPair.empty() ? key.empty() : std::ranges::count(keyPair, key) > 0;
  });
}
