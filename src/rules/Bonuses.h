#pragma once
// What passes and charms add. Each is an item with the tag of what it adds to (content/tables/Tags.md).
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "rules/Owner.h"

inline std::vector<const ResourceItem*> BonusesOf(const Owner& owner, Tag tag) {  // that this player has now
  std::vector<const ResourceItem*> bonuses = ResourceManager::Get().GetItemsByTag(tag);
  std::erase_if(bonuses, [&](const ResourceItem* bonus) { return AmountOf(owner, bonus->id) < 1; });
  return bonuses;
}

// What they add together: BonusOf(me, Tag::BONUS_AFK_REWARD, &ResourceItem::bonusPercent)
template <class Number>
auto BonusOf(const Owner& owner, Tag tag, Number number) {
  std::remove_cvref_t<std::invoke_result_t<Number, const ResourceItem&>> sum = 0;
  for (const ResourceItem* bonus : BonusesOf(owner, tag)) sum += std::invoke(number, *bonus);
  return sum;
}
