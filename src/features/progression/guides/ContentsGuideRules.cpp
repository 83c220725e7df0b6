#include "features/progression/guides/ContentsGuideRules.h"

#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "net/AchIDs.h"
#include "shell/player/MyPlayer.h"

static bool Waits(const MyPlayer& me, std::optional<int> category) {
  return std::ranges::any_of(
      ResourceManager::Get().GetAchievementsByType(AchievementType::GUIDE2), [&](const ResourceAchievement* goal) {
        return goal->visible && (!category || goal->category == *category) && me.IsAchievementCompleted(goal->id);
      });
}

bool ContentsGuide::HasNew(const MyPlayer& me) { return Waits(me, std::nullopt); }
bool ContentsGuide::HasNewByCategory(const MyPlayer& me, int category) { return Waits(me, category); }

bool ContentsGuide::Available(const MyPlayer& me) {
  auto has = [&](int id) { return me.IsAchievementCompletedOrGotReward(id); };
  return !has(AchIDs::CONTENTS_GUIDE_COMPLETE) &&
         (has(AchIDs::CONTENTS_GUIDE_NEWBIE) || has(AchIDs::CONTENTS_GUIDE_OLDBIE));
}
