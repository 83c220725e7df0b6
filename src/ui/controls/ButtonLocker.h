#pragma once
#include "core/EventBehaviour.h"
#include "ui/controls/AnimatedButton.h"

// Keeps a button locked until an achievement is completed; a click on the lock says which one.
class ButtonLocker : public EventBehaviour {
  FIELDS(EventBehaviour, btAnim, lockAchievementKey, deactivateWhenLocked)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  Maybe<AnimatedButton> btAnim;       // default: the one on its own node or above
  std::string lockAchievementKey;     // of the number in GameData with the achievement's id
  bool deactivateWhenLocked = false;  // then the button is not seen at all

  // Whether the player has it. The player's model fills this in.
  static inline bool (*isAchievementCompleted)(int achievementID) = [](int) { return true; };

  // For cells that are used again with another key, or with "" for no lock. True when it is locked now.
  bool RefreshLock(std::string_view achievementKey);
  void ReleaseLock();  // a button that it hasn't locked stays as it is
  void OnClickDisabled();

  // For who lays out a screen: the button around it, whose picture its own "Image" takes when that has none.
  void Apply();
  void AutoFitDimmedImage();

  void Refresh() override { RefreshLock(lockAchievementKey); }

 private:
  bool isLocked = false, isWatching = false;
  std::string internalDesc;  // what a click says
};
