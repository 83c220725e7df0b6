#pragma once
// What a result lists of each player: points, defeats or damage, as the map's tags say.
#include <cstdint>
#include <string>

#include "net/messages/Names.h"

struct ResourceMap;

struct ScoreView {
  const ResourceMap& map;

  bool HasList(int64_t totalDamage) const;
  std::string Title() const;
  std::string TextOf(const network::TPlayerGame& game) const;  // empty where a bar shows the share of the damage
};
