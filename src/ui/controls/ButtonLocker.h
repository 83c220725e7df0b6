#pragma once
#include "core/EventBehaviour.h"

// Keeps the button on its node locked until an achievement is completed; the lock says which one.
class ButtonLocker : public EventBehaviour {
  FIELDS(EventBehaviour, lockAchievementKey, deactivateWhenLocked)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  std::string lockAchievementKey;     // of the number in GameData with the achievement's id
  bool deactivateWhenLocked = false;  // then the button is not seen at all

  // Whether the player has it. The player's model fills this in.
  static inline bool (*isAchievementCompleted)(int achievementID) = [](int) { return true; };

  // For cells that are used again with another key, or with "" for no lock. True when it is locked now.
  bool RefreshLock(std::string_view achievementKey);

  void Refresh() override { RefreshLock(lockAchievementKey); }

 private:
  bool isLocked = false;
};
