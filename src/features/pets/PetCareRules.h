#pragma once
// Feeding, growing, promoting and releasing pets. Every pet given here has a row in the tables.
#include <string>
#include <vector>

#include "data/ResourceItem.h"
#include "features/pets/PetRules.h"
#include "rules/ItemAmounts.h"

// --- Food

using PetFoods = std::vector<const ResourceItem*>;
PetFoods FoodsByHand();   // what the player has most of comes first
PetFoods FoodsForAuto();  // those that fill, the plainest first
// The key of the text that says so; "" when it may be fed.
std::string WhyNotFeed(const network::TItem& pet, const ResourceItem& food);

// --- Levels

ItemList LevelUpMaterialsFor(const network::TItem& pet);  // its growth items, owned or not, then spare pets

// --- Promotion

// Those of its unit for a pet that fights, else those that it gives its owner; null without a unit.
const AddStats* GrowingStatsOf(const ResourceItem& pet);
const ResourceItem* PromotedForm(const ResourceItem& pet);        // null for the last one
const MaterialItem* SparePetsNeeded(const ResourceItem& recipe);  // null when it takes none
ItemList SparePetsFor(const network::TItem& pet, const MaterialItem& needed);

// From the highest level of one form to the first level of the next
struct PromotedStat {
  UnitStat stat;
  float value, increase;
  bool isNew;

  std::string Text() const;
};
std::vector<PromotedStat> PromotedStatsOf(const ResourceItem& pet);  // those that are new or change

// --- Release

ItemAmounts ReleaseRewardsOf(const ItemList& pets);
