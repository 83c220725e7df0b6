#pragma once
// Where the tables keep what belongs to each kind of draw. Screens and servers go by the same rows.
#include <cstdint>
#include <optional>

#include "data/Tag.h"

struct ResourceItem;

struct DrawKind {
  Tag product;               // of what is bought; its `exp` says how many are drawn
  Tag rates;                 // of the rows with the chances, each from its `clientMinLevel` on
  int recordID;              // level, experience and the week's streak; 0 for none
  std::optional<Tag> bonus;  // of items that add their `bonusPercent` to the experience

  static const DrawKind* Of(Tag product);  // null for other tags
  static const DrawKind* Of(const ResourceItem& product);
  const ResourceItem* RatesAt(int level) const;  // null when there are none
  int EXPNeeded(int level) const;                // for the next one; below 1 at the last
};

// What the `param1` of an ACH_SPAWN_LEVEL_EXP is compared with
constexpr int64_t DrawPosition(int level, int64_t exp) { return level * int64_t(10'000'000) + exp; }
