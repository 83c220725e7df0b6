/*
 * Works out what can be fed, used for growth, promoted or gained by release, from the tables and
 * the player's bag. AllFoods is the base of both food lists. For promotion, SparePetsNeeded finds
 * the material that SparePetsFor then matches with owned pets, while PromotedForm and
 * GrowingStatsOf supply the two sets of stats that PromotedStatsOf compares.
 */
#include "features/pets/PetCareRules.h"

#include "data/ResourceManager.h"
#include "net/StatusCode.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"

using network::TItem;

// --- Food

static PetFoods AllFoods() {
  PetFoods foods;
  for (const ResourceItem* food : ResourceManager::Get().GetItemsByTag(Tag::PET_ITEM)) {
    // A hidden food is listed only while the player has some of it.
    if (food->type == ItemType::POTION && (food->visible || MyPlayer::Get()->GetItemByDataID(food->id)))
      foods.push_back(food);
  }
  return foods;
}

PetFoods FoodsByHand() {
  PetFoods foods = AllFoods();
  // Foods of equal count, such as all those not owned, keep the order of the tables.
  std::ranges::stable_sort(foods, std::greater(), [](auto* food) { return MyPlayer::Get()->GetItemCount(food->id); });
  return foods;
}

PetFoods FoodsForAuto() {
  PetFoods foods = AllFoods();
  std::erase_if(foods, [](auto* food) { return food->addPetFullness <= 0; });
  std::ranges::stable_sort(foods, {}, &ResourceItem::grade);
  return foods;
}

std::string WhyNotFeed(const TItem& pet, const ResourceItem& food) {
  const bool binds = food.addPetCloseness > 0, fills = food.addPetFullness > 0, teaches = food.addPetEXP > 0;
  // The first reason that applies is the one shown, so the order of these checks decides what the
  // player reads.
  if (!Eats(*GetData(pet), food)) return "Tab_Pet_Info_FeedFailed_Not_AddEXPSourceItemID";
  if (MyPlayer::Get()->GetItemCount(food.id) < 1) return std::to_string(StatusCode::NOT_ENOUGH_ITEM);
  if (IsDispatched(pet.id())) return "Tab_Pet_Info_FeedFailed_Dispatched";
  // Food that does nothing but raise closeness is refused for a combat pet before DoesGood is
  // asked.
  if (IsCombatPet(pet) && binds && !fills && !teaches) return "Tab_Pet_Info_FeedFailed_Combat";
  if (DoesGood(food, pet)) return "";
  // For food with several effects the text names just one: experience goes before fullness,
  // fullness before closeness.
  return teaches ? "Tab_Pet_Info_FeedFailed_MaxLevel"
         : fills ? "Tab_Pet_Info_FeedFailed_Fullness"
                 : "Tab_Pet_Info_FeedFailed_Closeness";
}

// --- Levels

ItemList LevelUpMaterialsFor(const TItem& pet) {
  const MyPlayer& me = *MyPlayer::Get();
  ItemList materials;
  for (int dataID : GrowthItemsOf(*GetData(pet))) {
    if (ResourceItem::Get(dataID)) materials.push_back(me.GetOrCreateItem(dataID));
  }
  // A spawned pet is never offered as material, and SparePetsFor leaves it out as well.
  auto isSpare = [&](const TItem& other) { return MayGrowOn(pet, other) && !me.IsSpawned(other.id()); };
  std::ranges::copy(GetOrderedPetList(isSpare), std::back_inserter(materials));
  return materials;
}

// --- Promotion

const AddStats* GrowingStatsOf(const ResourceItem& pet) {
  if (!pet.ContainsTag(Tag::COMBAT)) return &pet.equipAddStats;
  const ResourceUnit* unit = pet.Unit();
  return unit ? &unit->addStats : nullptr;
}

const ResourceItem* PromotedForm(const ResourceItem& pet) {
  const ResourceItem* recipe = pet.recipeID > 0 ? ResourceItem::Get(pet.recipeID) : nullptr;
  // The first item that the recipe yields is the next form; a missing recipe, result or row ends
  // in null.
  const AddItem* result = recipe ? recipe->addItems.GetSafe(0) : nullptr;
  return result ? ResourceItem::Get(result->id) : nullptr;
}

const MaterialItem* SparePetsNeeded(const ResourceItem& recipe) {
  for (const MaterialItem& material : recipe.materialItems) {
    const ResourceItem* row = ResourceItem::Get(material.id);
    // Primary materials are skipped, and only the first pet among the others is reported.
    if (!material.isPrimary && row && row->type == ItemType::PET) return &material;
  }
  return nullptr;
}

ItemList SparePetsFor(const TItem& pet, const MaterialItem& needed) {
  return GetOrderedPetList([&](const TItem& other) {
    const ResourceItem& row = *GetData(other);
    // The family is the material parent, else the parent, else the pet itself: id 30 with parent
    // 10 and no material parent counts as 10.
    int family = row.materialParentID > 0 ? int(row.materialParentID) : row.parentID > 0 ? int(row.parentID) : row.id;
    return other.id() != pet.id() && family == needed.id && other.level() >= needed.level &&
           !MyPlayer::Get()->IsSpawned(other.id());
  });
}

std::string PromotedStat::Text() const {
  // A new stat shows its whole value in colour, a known one just the difference.
  return isNew ? "<color=#FB4E5F>" + GetStatStr(stat, value) + "</color>" : GetStatStr(stat, increase);
}

std::vector<PromotedStat> PromotedStatsOf(const ResourceItem& pet) {
  const ResourceItem* form = PromotedForm(pet);
  const AddStats *current = GrowingStatsOf(pet), *next = form ? GrowingStatsOf(*form) : nullptr;
  std::vector<PromotedStat> stats;
  if (!current || !next) return stats;
  for (auto& after : next->Stats()) {
    // Kept in a variable so that the search result and end() belong to the same list.
    auto known = current->Stats();
    auto before = std::ranges::find(known, after.key, &AddStats::AddStat::key);
    const bool isNew = before == known.end();
    // 50 at the old form's highest level and 60 at the new one's first give 10; 45 gives -5 and is
    // listed too, while an equal value is left out. For a new stat the increase is the whole
    // value. Stats that the next form lacks do not appear.
    const float value = after.value.Get(1), increase = value - (isNew ? 0 : before->value.Get(pet.maxLevel));
    if (isNew || increase != 0) stats.push_back({after.key, value, increase, isNew});
  }
  return stats;
}

// --- Release

ItemAmounts ReleaseRewardsOf(const ItemList& pets) {
  ItemAmounts totals;
  for (const ItemPtr& pet : pets) {
    for (const AddItem& line : ReleaseLinesOf(*pet)) {
      // Lines without a row are dropped here, and the sort below relies on it, as it reads the
      // order from each row without a check.
      if (ResourceItem::Get(line.id)) totals.Of(line.id) += line.count;
    }
  }
  std::ranges::stable_sort(totals, {}, [](auto& total) { return ResourceItem::Get(total.first)->order; });
  return totals;
}
