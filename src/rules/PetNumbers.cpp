/*
 * Works out a pet's numbers from its item record, its table row and its owner: its fighting stats,
 * its growth, what keeps it busy and what a dispatch yields. PetSheetOf fills one array in stages,
 * first the owner's share, then the genes, then the unit's own stats by level. MayPartWith joins
 * the three questions about what a pet is busy with. The records are only read here, so storing a
 * PetProgress or a DispatchWork is left to the caller.
 */
#include "rules/PetNumbers.h"

#include <algorithm>
#include <cmath>

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/base/Guard.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "rules/Items.h"
#include "rules/Owner.h"
#include "rules/PetGenes.h"

using network::TItem;

namespace {

const ResourceUnit* UnitOf(const TItem& pet) {
  const ResourceItem* row = GetData(pet);
  return row ? row->Unit() : nullptr;
}

// Works on a copy of the owner's stats, which may be shorter or longer than a sheet: what is
// lacking stays 0. It assigns health, attack and some others outright, so it has to run before
// anything is added to the sheet.
void AddOwner(PetSheet& sheet, std::span<const float> ownerStats, const ResourceUnit* unit, int level) {
  using enum UnitStat;
  PetSheet owner{};
  std::copy_n(ownerStats.begin(), std::min(ownerStats.size(), owner.size()), owner.begin());
  auto raised = [&](UnitStat stat, std::initializer_list<UnitStat> percents) {
    float value = owner[size_t(stat)];
    // Percents compound: 1000 health with 50 and 20 percent becomes 1000 * 1.5 * 1.2 = 1800, not
    // 1700.
    for (UnitStat percent : percents) value *= 1 + owner[size_t(percent)] / 100;
    return value;
  };
  float health = raised(HP, {HP_PERCENT, SUB_HP_1_PERCENT});
  // A pet has at least 1 health, also when the product is infinite or not a number.
  sheet[size_t(HP)] = std::isfinite(health) ? std::max(std::trunc(health), 1.0f) : 1;
  sheet[size_t(ATTACK)] =
      std::max(raised(ATTACK, {ATTACK_PERCENT, SUB_ATTACK_1_PERCENT, SUB_BOTH_ATTACK_PERCENT}), 0.0f);

  constexpr int elements = 5;
  // The owner's elements are evened out before the unit takes its share of them. Fire 100 with 50
  // percent and no other element makes 150, so each of the five becomes 30. Their percents are
  // already in that sum and are set to 0, so that they can't count again.
  float pooled = 0;
  for (int i = 0; i < elements; i++)
    pooled += raised(UnitStat(int(ELEMENT_FIRE) + i), {UnitStat(int(ELEMENT_FIRE_PERCENT) + i)});
  std::fill_n(&owner[size_t(ELEMENT_FIRE)], elements, pooled / elements);
  std::fill_n(&owner[size_t(ELEMENT_FIRE_PERCENT)], elements, 0.0f);

  if (unit) unit->parentAddStats.ApplyRatio(sheet, owner, level, 1);
  // These are taken over from the owner unchanged, and replace whatever the sheet held in their
  // places.
  for (UnitStat whole : {ADAPTIVE_FORCE, IGNORE_DEFENSE}) sheet[size_t(whole)] = owner[size_t(whole)];
  std::copy_n(&owner[size_t(IGNORE_ELEMENT_FIRE_DEFENSE)], elements, &sheet[size_t(IGNORE_ELEMENT_FIRE_DEFENSE)]);
}

// A part of the same form as the body counts twice.
int TraitOf(const PetGenes& genes, TomoTraitType type) {
  // The kind must be known, as it is used unchecked: PetSheetOf asks for it first. With body form
  // 3, wings of form 3 whose trait is worth 2 add 4, wings of another form add their own value
  // once.
  int total = 0;
  const auto& parts = genes.Kind()->parts;
  for (const ResourceTomo::Part& part : parts) {
    if (parts.Find(part.slot) != &part) continue;  // a later one has taken its place
    const int form = genes.Of(part.slot);
    bool matches =
        part.slot != TomoPartType::Body && part.slot != TomoPartType::Charm && form == genes.Of(TomoPartType::Body);
    for (auto& trait : part.traits) {
      // Form 0 means that the pet lacks this part, so its traits don't count.
      if (form != 0 && trait.type == type) total += (matches ? 2 : 1) * trait.value.Get(form);
    }
  }
  return total;
}

void AddGenes(PetSheet& sheet, const PetGenes& genes, const ResourceUnit& unit) {
  using enum TomoTraitType;
  for (TomoTraitType type : {HOSTILITY, EMPATHY, PATIENCE, SWIFTNESS}) {
    const int total = TraitOf(genes, type);
    // The same total goes to the bonus of each slot that has one for the pet's form there. A trait
    // with a total of 0 or less gives nothing.
    for (int slot = 0; total > 0 && slot <= int(TomoPartType::WingColor); slot++) {
      const TomoPartType part{slot};
      if (const AddStats* bonus = unit.TraitAddStats(type, part, genes.Of(part))) bonus->Apply(sheet, total, 1);
    }
  }
}

}  // namespace

PetSheet PetSheetOf(const TItem& pet, std::span<const float> ownerStats) {
  const ResourceUnit* unit = UnitOf(pet);
  const int level = std::max(pet.level(), 1);
  PetSheet sheet{};
  // First, because it overwrites where the later stages add. Without a unit the sheet ends with
  // this share alone.
  if (!ownerStats.empty()) AddOwner(sheet, ownerStats, unit, level);
  if (!unit) return sheet;
  if (PetGenes genes(pet.option().pet_option().genes()); genes.Kind()) AddGenes(sheet, genes, *unit);
  for (auto& stat : unit->addStats.Stats()) sheet[size_t(stat.key)] += stat.value.Get(level);
  return sheet;
}

int PetSkillOf(const TItem& pet) {
  if (int given = pet.option().pet_equipped_skill_data_id(); given > 0) return given;
  const ResourceUnit* unit = UnitOf(pet);
  return unit && !unit->equipSkills.empty() ? int(unit->equipSkills[0]) : 0;
}

int CharmSkillOf(const TItem& pet) {
  const ResourceItem* row = GetData(pet);
  PetGenes genes(pet.option().pet_option().genes());
  if (!row || !row->ContainsTag(Tag::NFT) || !genes.Kind()) return 0;
  const ResourceTomo::Part* charm = genes.Kind()->parts.Find(TomoPartType::Charm);
  // A charm of form 0 is looked up as form 1.
  return charm ? int(charm->skillDataID.Get(std::max(genes.Of(TomoPartType::Charm), 1))) : 0;
}

// Pays for one level after another. From level 3 with 50, a gain of 100 makes 150; if level 3 asks
// for 60 and level 4 for 80, the pet reaches level 5 with 10 over. Without a table row the
// experience is only added up.
PetProgress GrownBy(const TItem& pet, int64_t exp) {
  const ResourceItem* row = GetData(pet);
  PetProgress grown{pet.level(), pet.exp() + exp};
  while (row && grown.level < row->maxLevel) {
    const int need = row->requiredEXP.Get(grown.level);
    // A level that asks for nothing ends the climb, else such a pet would rise for free.
    if (need < 1 || grown.exp < need) break;
    grown = {grown.level + 1, grown.exp - need};
  }
  return grown;
}

std::vector<int> GrowthItemsOf(const ResourceItem& pet) {
  std::vector<int> ids;
  for (int key = 1; key <= pet.addEXPSourceItemID.Count(); key++) ids.push_back(pet.addEXPSourceItemID.Get(key));
  return ids.empty() ? std::vector{ItemIDs::PET_EXP_POTION} : ids;
}

bool MayGrowOn(const TItem& pet, const TItem& spare) {
  const ResourceItem *own = GetData(pet), *other = GetData(spare);
  // Grades are compared first, and levels only between equal grades: a spare of grade 2 and level
  // 30 may go to a pet of grade 3 and level 1, but at equal grades its level may not be higher.
  return own && other && spare.id() != pet.id() && other->type == ItemType::PET && other->parentID == own->parentID &&
         !other->ContainsTag(Tag::NFT) && std::pair(other->grade, spare.level()) <= std::pair(own->grade, pet.level());
}

int ExpOfMaterial(const TItem& material) {
  const ResourceItem* row = GetData(material);
  return row ? std::max(row->mergeEXP.Get(material.level()), 0) : 0;
}

bool Eats(const ResourceItem& pet, const ResourceItem& food) {
  // Food without experience passes for any pet, and so does any food for a pet that names no
  // growth items. The fallback potion of GrowthItemsOf therefore never restricts anyone here.
  return food.addPetEXP <= 0 || pet.addEXPSourceItemID.Count() == 0 ||
         std::ranges::count(GrowthItemsOf(pet), food.id) > 0;
}

bool DoesGood(const ResourceItem& food, const TItem& pet) {
  const ResourceItem* row = GetData(pet);
  const network::TItemPetOption& state = pet.option().pet_option();
  return row && ((food.addPetCloseness > 0 && state.closeness() < row->maxCloseness) ||
                 (food.addPetFullness > 0 && state.fullness() < row->maxFullness) ||
                 (food.addPetEXP > 0 && pet.level() < row->maxLevel));
}

bool IsCalledOut(const Owner& owner, int64_t petID) {
  const network::TPlayerPublic& known = owner.PlayerRecord().public_();
  // Ids from 1 on only, since a record whose id was never set reads as 0 and would match.
  return petID > 0 && (std::ranges::count(known.support_pets(), petID, &TItem::id) > 0 ||
                       std::ranges::count(known.combat_pets(), petID, &TItem::id) > 0);
}

bool IsDispatched(const Owner& owner, int64_t petID) {
  return petID > 0 && std::ranges::count(owner.PlayerRecord().private_().conquer_pets(), petID, &TItem::id) > 0;
}

bool IsInDuelTeam(const Owner& owner, int64_t petID) {
  return std::ranges::any_of(owner.PlayerRecord().private_().rank_honor_presets(), [petID](auto& team) {
    return team.pet_item_id() == petID || team.combat_pet_item_id() == petID;
  });
}

Verdict MayPartWith(const Owner& owner, int64_t petID) {
  // The first reason that holds is the one that is told, so the order matters for a pet that is
  // busy in several ways.
  if (IsCalledOut(owner, petID)) return {StatusCode::CANNOT_SELECT_SPAWNED_PET, "Popup_SelectPet_SelectFailed_Spawned"};
  if (IsDispatched(owner, petID))
    return {StatusCode::CANNOT_SELECT_CONQUERING_PET, "Popup_SelectPet_SelectFailed_Dispatched"};
  return {IsInDuelTeam(owner, petID) ? StatusCode::CANNOT_SELECT_RANK_HONOR_PRESET_PET : StatusCode::SUCCESS};
}

bool IsMeantFor(const ResourceItem& recipe, int petDataID) {
  for (int key = 1; key <= recipe.targetItemID.Count(); key++) {
    if (recipe.targetItemID.Get(key) == petDataID) return true;
  }
  return false;
}

std::vector<AddItem> ReleaseLinesOf(const TItem& pet) {
  std::vector<AddItem> lines;
  const ResourceItem* row = GetData(pet);
  if (!row) return lines;
  for (const AddItemGroup& group : row->decomposeAddItemGroups) {
    // Groups of level 0 count at every level, others at exactly theirs: one for level 10 gives
    // nothing to a pet of level 12.
    if (group.level == 0 || group.level == pet.level())
      std::ranges::copy(group.addItems.Values(), std::back_inserter(lines));
  }
  return lines;
}

DispatchWork WorkOf(const TItem& pet, const ResourceMap* map, uint32_t startedAt, double now, int remaining) {
  const int closeness = pet.option().pet_option().closeness();
  const ResourceItem* row = GetData(pet);
  if (!row) return {.closeness = closeness};
  // Only closeness above the row's minimum can be spent. With 100, a minimum of 40 and 0.5 a
  // minute, the pet lasts 120 minutes.
  const float spare = float(closeness) - float(row->conquerMinCloseness);
  const int lasts = std::max(Saturate<int>(Ratio(spare, row->conquerClosenessPerMinute)), 0);

  DispatchWork work;
  // Kept between 0 and what the closeness allows, so a clock behind the start gives no negative
  // work, and a late look no extra. After 60 of those 120 minutes, 70 closeness is left.
  work.minutes = startedAt == 0 ? 0 : std::clamp(Saturate<int>((now - startedAt) / 60), 0, lasts);
  work.closeness = Saturate<int>(float(closeness) - row->conquerClosenessPerMinute * float(work.minutes));
  work.endsAt = int64_t(startedAt) + int64_t(lasts) * 60;
  if (!map) return work;
  work.speed = std::min(row->maxConquerSpeed, Ratio(row->conquerPower, map->requiredConquerPower));
  // Conquest is served first. At speed 1.5, 60 minutes make 90 units; if 200 remain and a unit
  // conquers 4, 50 go to the conquest and 40 are surplus.
  const int units = Saturate<int>(work.speed * float(work.minutes));
  const float needed = std::ceil(Ratio(float(std::max(remaining, 0)), map->conquerPetAchievementParam1PerMinute));
  work.toConquer = std::min(Saturate<int>(needed), units);
  work.surplus = units - work.toConquer;
  // Once nothing remains to conquer, this holds even before the first unit is done.
  work.isRewarding = remaining <= 0 || work.surplus > 0;
  return work;
}

float RubiesOf(const ResourceItem& pet, const DispatchWork& work) {
  // Paid by minutes worked, whatever the speed or the surplus.
  return pet.conquerRewardCash * float(work.minutes);
}
