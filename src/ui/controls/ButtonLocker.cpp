#include "ui/controls/ButtonLocker.h"

#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "ui/controls/AnimatedButton.h"

REGISTER(ButtonLocker)

bool ButtonLocker::RefreshLock(std::string_view achievementKey) {
  lockAchievementKey = achievementKey;
  int id = GameData::Get().GetInt(achievementKey, -1);
  bool wasLocked = std::exchange(isLocked, id > 0 && !isAchievementCompleted(id));
  auto* button = node->Get<AnimatedButton>();
  if (!button || (!isLocked && !wasLocked)) return isLocked;
  const ResourceAchievement* achievement = ResourceAchievement::Get(id);
  button->SetLocked(isLocked);
  button->GetInteractor().Update(!isLocked, achievement ? achievement->descForLocker : "").Apply();
  node->SetActive(!isLocked || !deactivateWhenLocked);
  return isLocked;
}
