/*
 * Sorts the pets of the resource tables into the collection, finds the achievements tied to a pet,
 * and turns the rewards of achievements into stat bonuses, either as a map or as text. Everything
 * is worked out anew from the tables and the player's state on each call, so nothing here has to
 * be invalidated. Sums of bonuses run through AddBonus, which decides what counts. The text for a
 * grade formats its rewards itself, since it shows them tier by tier instead of summed.
 */
#include "features/pets/PetCollectionRules.h"

#include <fmt/format.h>

#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "shell/BadgeSource.h"
#include "shell/player/CombatPets.h"
#include "shell/player/MyPlayer.h"

// The map keeps grades ascending, and a grade without a collectable pet has no entry. Combat pets
// drop out as long as that feature is unavailable.
std::map<int, std::vector<const ResourceItem*>> CollectablePetsByGrade() {
  const bool hasCombatPets = AreCombatPetsAvailable();
  std::map<int, std::vector<const ResourceItem*>> grades;
  for (const ResourceItem* pet : ResourceManager::Get().GetItemsByType(ItemType::PET)) {
    if (pet->visible && !pet->ContainsTag(Tag::NFT) && (hasCombatPets || !pet->ContainsTag(Tag::COMBAT)))
      grades[pet->grade].push_back(pet);
  }
  for (auto& [grade, pets] : grades) std::ranges::sort(pets, {}, &ResourceItem::id);
  return grades;
}

ItemPtr BestPetOf(const ResourceItem& kind) {
  ItemPtr best;
  for (const ItemPtr& pet : MyPlayer::Get()->GetItemsByType(ItemType::PET)) {
    // The strict comparison keeps the first of equals: with levels 3, 7 and 7 the second pet wins.
    if (pet->data_id() == kind.id && pet->count() > 0 && (!best || pet->level() > best->level())) best = pet;
  }
  if (best) return best;
  auto missing = std::make_shared<network::TItem>();
  missing->set_data_id(kind.id);
  return missing;
}

bool PetCollection::HasNew() {
  return MyPlayer::Get() &&
         std::ranges::any_of(ResourceManager::Get().GetAchievementsByTag(Tag::ACH_GOT_ITEM), [](auto* goal) {
           // A hidden goal gives a null item, which the next test turns down.
           const ResourceItem* item = goal->visible ? ResourceItem::Get(goal->param1) : nullptr;
           return item && item->type == ItemType::PET && MyPlayer::Get()->IsAchievementCompleted(goal->id);
         });
}

const ResourceAchievement* GoalOfGetting(const ResourceItem& pet) {
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByTag(Tag::ACH_GOT_ITEM)) {
    if (goal->param1 == pet.id) return goal;
  }
  return nullptr;
}

const ResourceAchievement* GoalOfMastering(const ResourceItem& pet) {
  for (auto* goal : ResourceManager::Get().GetAchievementsByTag(Tag::ACH_LEVEL_UP_ITEM_CONDITION)) {
    // The level asked for must be the pet's own highest: with a maxLevel of 30, a goal for level
    // 10 is passed over.
    if (goal->param1 == pet.id && goal->param2 == pet.maxLevel) return goal;
  }
  return nullptr;
}

// Values are taken at level 1 and added to what the map holds, so two rewards of 2 and 3 for one
// stat give 5.
static void AddBonus(PetBonuses& bonuses, const ResourceItem* reward) {
  if (!reward || !reward->ContainsTag(Tag::STAT_PET_COLLECTION)) return;
  for (auto& stat : reward->addStats.Stats()) bonuses[stat.key] += stat.value.Get(1);
}

const BadgeSource newReward("Collection", {GameEventType::MY_ACHIEVEMENT_UPDATED}, PetCollection::HasNew);

PetBonuses BonusesOf(const ResourceAchievement* goal) {
  PetBonuses bonuses;
  if (!goal) return bonuses;
  for (const AddItem& line : goal->addItems) AddBonus(bonuses, ResourceItem::Get(line.id));
  return bonuses;
}

std::string DescribeUnlockedBonuses() {
  PetBonuses bonuses;
  for (const ResourceItem* reward : ResourceManager::Get().GetItemsByTag(Tag::STAT_PET_COLLECTION)) {
    // A reward counts as unlocked from level 1 on.
    if (reward->visible && MyPlayer::Get()->GetOrCreateItem(reward->id)->level() >= 1) AddBonus(bonuses, reward);
  }
  std::string text;
  for (auto [stat, value] : bonuses)
    text += fmt::format("{}· {} {}", text.empty() ? "" : "\n", PetStatName(stat), Utility::ToStatString(stat, value));
  return text;
}

std::string DescribeGradeBonuses(int grade) {
  std::vector<const ResourceAchievement*> tiers;
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByTag(Tag::ACH_GOT_NEW_PET)) {
    if (goal->visible && goal->param1 == grade) tiers.push_back(goal);
  }
  // Tiers go from the smallest required number up; those with equal numbers keep the order of the
  // table.
  std::ranges::stable_sort(tiers, {}, &ResourceAchievement::completeParam1);
  std::string text;
  for (const ResourceAchievement* tier : tiers) {
    const char* color = MyPlayer::Get()->IsAchievementCompletedOrGotReward(tier->id) ? "#FFC528" : "#BEBEBE";
    text += fmt::format("<size=35><color={}>{}</color></size>", color,
                        L("Tab_Pet_Collection_Grade_Sub_F", tier->completeParam1));
    for (const AddItem& line : tier->addItems) {
      const ResourceItem* reward = ResourceItem::Get(line.id);
      if (!reward || !reward->ContainsTag(Tag::STAT_PET_COLLECTION)) continue;
      // The block begins and ends with a line break and the tier adds one more, which leaves an
      // empty line before the next heading.
      std::string block = "\n";
      for (auto& stat : reward->addStats.Stats())
        block += fmt::format("· {} {}\n", L(fmt::format("UnitStat_{}", int(stat.key))),
                             Utility::ToStatString(stat.key, stat.value.Get(1)));
      text += fmt::format("<size=30><color={}>{}</color></size>", color, block);
    }
    text += "\n";
  }
  return text;
}
