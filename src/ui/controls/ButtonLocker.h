#pragma once
#include "core/EventBehaviour.h"
#include "engine/base/Upcall.h"
#include "ui/controls/AnimatedButton.h"

// Keeps a button locked until an achievement is completed; a click on the lock says which one.
class ButtonLocker : public EventBehaviour {
  FIELDS(EventBehaviour, btAnim, lockAchievementKey, deactivateWhenLocked)
 public:
  Maybe<AnimatedButton> btAnim;       // default: the one on its own node or above
  std::string lockAchievementKey;     // of the number in GameData with the achievement's id
  bool deactivateWhenLocked = false;  // then the button is not seen at all

  // Whether the player has it. The player's model fills this in.
  static inline Upcall<bool(int achievementID)> isAchievementCompleted = [](int) { return true; };

  // For cells that are used again with another key, or with "" for no lock. True when it is locked now. The locker
  // shows with the lock when it has a node of its own.
  bool RefreshLock(std::string_view achievementKey);
  void ReleaseLock();  // a button that it hasn't locked stays as it is
  void OnClickDisabled();

  // For who lays out a screen: the button around it, whose picture its own "Image" takes when that has none.
  void Apply();
  void AutoFitDimmedImage();

  void Refresh() override {
    if (!IsLocked()) RefreshLock(lockAchievementKey);
  }
  void HandleEvent(const GameEvent& event) override;

 private:
  bool IsLocked() const { return lockedAchievementID != -1; }
  void Show(bool on);  // the locker

  int lockedAchievementID = -1;  // that is awaited
  bool isWatching = false;
  std::string internalDesc;  // what a click says
};
