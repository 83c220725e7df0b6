/*
 * Gathers the table records that five menu buttons stand for, and tells whether one of them has a
 * relevance notice. HasAny pairs each list with the screen its button opens and stops at the first
 * hit; the lists are built anew on each call.
 */
#include "lobby/display/MenuNotices.h"

#include <algorithm>

#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "shell/PlayState.h"
#include "ui/OpenScreen.h"
#include "ui/badges/NoticeSystem.h"

namespace MenuNotices {

Records Conquests() { return {ResourceItem::Get(ItemIDs::CONQUER_REWARD)}; }

Records Relics() {
  const auto& relics = ResourceManager::Get().GetItemsByType(ItemType::SPAWN_RELIC);
  return {relics.begin(), relics.end()};
}

Records Rest() {
  const auto& goals = ResourceManager::Get().GetAchievementsByTag(Tag::AFK_DAILY_REWARD);
  return {goals.begin(), goals.end()};
}

Records Travel() {
  Records around;
  const ResourceMap* here = playState.map;
  // Without a map, or on one that is neither lobby nor huntable, the list stays empty, and an
  // empty list gives no dot.
  if (!here || (here->type != MapType::LOBBY && !here->IsHuntable())) return around;
  std::ranges::copy_if(here->GetRelativeMaps(), std::back_inserter(around), &ResourceMap::visible);
  return around;
}

Records Guide() {
  const auto& goals = ResourceManager::Get().GetAchievementsByType(AchievementType::GUIDE2);
  return {goals.begin(), goals.end()};
}

bool HasAny() {
  auto waits = [](const char* screen, Records (*records)()) {
    // The screen is checked first, so records of an absent one are not even gathered. A null
    // record counts as no notice.
    return HasScreen(screen) &&
           std::ranges::any_of(records(), [](auto* one) { return one && NoticeSystem::hasRelevanceNotice(*one); });
  };
  return waits("Popup_OfflineReward", Conquests) || waits("Popup_AFK", Rest) || waits("Popup_Relic", Relics) ||
         waits("Popup_QuickMove", Travel) || waits("Popup_ContentsGuide", Guide);
}

}  // namespace MenuNotices
