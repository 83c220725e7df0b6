#pragma once
// What equipment adds to a player's stats, and how much stronger a piece would make him.
#include <vector>

#include "rules/Power.h"

void AddPiece(const network::TItem& item, std::vector<float>& stats);  // while it is worn; a broken one adds nothing

// Of power, if `piece` took the place of `worn`, which is null for an empty place. `stats` are those with `worn`.
float GainOf(const network::TItem& piece, const network::TItem* worn, const std::vector<float>& stats,
             const WeaponsInHand& weapons);
