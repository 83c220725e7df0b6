#pragma once
// Conversations and screens that have come up while there was no room for them. They open one after the other once the
// player is in a town or on a hunting field. What the game has no screen for yet waits. Missions whose time is over are
// given up here, and may leave a conversation behind.
#include <set>

#include "core/EventBus.h"
#include "ui/UIPopup.h"

class RecordedScreens {
 public:
  void Open(double lastTouchAt = 0);  // once a second
  void HandleEvent(const GameEvent& event);

 private:
  static void EndMissions();
  void OpenDialogs();
  void OpenPopups();

  std::set<int> openDialogs;
  Ref<UIPopup> shown;  // of the screens; some let touches through, and go by themselves
};
