#pragma once
// What the tooltip says about items and buffs.
#include <string>
#include <vector>

namespace network {
class TBuff;
class TItem;
}  // namespace network

struct EffectBlock {
  struct Line {
    std::string name, value;  // "Attack", "+12%"
  };
  std::string title;
  std::vector<Line> lines;
};

// Orbs, tamas and seals have neither: their own screens explain them. Weapons have only effects.
std::string GetTooltipDesc(const network::TItem& item);
std::vector<EffectBlock> GetEffectBlocks(const network::TItem& item);  // when owned, when worn, by awakening

std::string GetBuffTitle(const network::TBuff& buff);  // "Warm tea (5m)"
