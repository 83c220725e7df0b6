#pragma once
// What equipment adds to a player's stats, and how much stronger a piece would make him.
#include <map>
#include <vector>

#include "rules/Power.h"

void AddPiece(const network::TItem& item, std::vector<float>& stats);  // while it is worn; a broken one adds nothing

// For many pieces and one player, who has these stats with what is worn now.
class GearGains {
 public:
  GearGains(std::vector<float> stats, WeaponsInHand weapons);
  // Of power, if `piece` took the place of `worn`, which is null for an empty place.
  float Of(const network::TItem& piece, const network::TItem* worn) const;

 private:
  const std::vector<float>& Without(const network::TItem* worn) const;

  const std::vector<float> stats;
  const WeaponsInHand weapons;
  const WeaponsMadeReady ready;
  const float power;
  mutable std::map<const network::TItem*, std::vector<float>> without;  // there are few places
};
