// The bonuses for mastering a pet and for so many kinds of a grade come by themselves; that for getting one the player
// takes by looking at it. And the pets of the prepared players.
#include "data/AddItems.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/records/Parameters.h"
#include "server/Prepared.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"

namespace {

void GiveBonus(Account& account, const ResourceAchievement& goal) {
  auto isBonus = [](const AddItem& line) { return RowOf(line.id).ContainsTag(Tag::STAT_PET_COLLECTION); };
  if (StateOfGoal(account, goal.id) != GoalState::COMPLETED || std::ranges::none_of(goal.addItems, isBonus)) return;
  AchievementOf(account, goal.id).set_state(GoalState::GOT_REWARD);
  Give(account, goal.addItems);
}

void RewardMastery(Account& account, const Deed& deed) {
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByTag(deed.tag)) {
    if (goal->param1 == deed.what) GiveBonus(account, *goal);
  }
}

// Those that the player has ever had
int KindsOfGrade(Account& account, int grade) {
  return int(std::ranges::count_if(ResourceManager::Get().GetAchievementsByTag(Tag::ACH_GOT_ITEM), [&](auto* goal) {
    const ResourceItem* item = ResourceItem::Get(goal->param1);
    return item && item->type == ItemType::PET && item->grade == grade && HasAchieved(account, goal->id);
  }));
}

void RewardGrade(Account& account, const Deed& deed) {
  const int grade = RowOf(deed.what).grade, kinds = KindsOfGrade(account, grade);
  for (const ResourceAchievement* tier : ResourceManager::Get().GetAchievementsByTag(deed.tag)) {
    if (tier->param1 != grade) continue;
    AdvanceGoal(account, *tier, kinds - GoalProgress(AchievementOf(account, tier->id)));
    GiveBonus(account, *tier);
  }
}

const DeedListeners listeners{{Tag::ACH_LEVEL_UP_ITEM_CONDITION, RewardMastery}, {Tag::ACH_GOT_NEW_PET, RewardGrade}};

// The first form of each family, two spare ones of the plainest, and plenty of all that pets take. Only the plainest
// are still new in the collection.
const Prepared veteran("veteran", [](Account& account) {
  constexpr int plenty = 200;
  for (const ResourceItem* pet : ResourceManager::Get().GetItemsByType(ItemType::PET)) {
    if (pet->parentID == pet->id) Give(account, pet->id, (pet->grade == 1 ? 3 : 1) - CountOf(account, pet->id));
  }
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByTag(Tag::ACH_GOT_ITEM)) {
    if (const ResourceItem* item = ResourceItem::Get(goal->param1); item && item->grade > 1) GiveBonus(account, *goal);
  }
  for (const ResourceItem* item : ResourceManager::Get().GetItemsByTag(Tag::PET_ITEM)) Give(account, item->id, plenty);
});

}  // namespace
