/*
 * Tests one line against the player's record, and every condition must hold: dates, chain, three
 * level ranges and no excluded item owned.
 */
#include "rules/Contents.h"

#include <algorithm>

#include "core/DateManager.h"
#include "data/AddItems.h"
#include "net/messages/players.pb.h"
#include "rules/Owner.h"

bool IsFor(const Owner& owner, const AddItem& line, DateTime now) {
  auto& known = owner.PlayerRecord().public_();
  auto isWithin = [](auto value, auto min, auto max) { return value >= min && value <= max; };
  // A line with chain 0 is for all chains, and a player whose chain is not known passes too. Both
  // ends of a range are included, and a maximum of 0 is a real bound here, not a missing one.
  return Utility::IsWithinDates(line, now) &&
         (line.chainID == 0 || !known.has_chain_id() || line.chainID == known.chain_id()) &&
         isWithin(known.level(), line.minLevel, line.maxLevel) &&
         isWithin(known.world_level(), line.minWorldLevel, line.maxWorldLevel) &&
         isWithin(known.realm_level(), line.minRealmLevel, line.maxRealmLevel) &&
         std::ranges::none_of(line.exclusiveItemIDs, [&](int owned) { return AmountOf(owner, owned) > 0; });
}
