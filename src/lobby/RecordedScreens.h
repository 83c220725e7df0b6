#pragma once
// Conversations and screens that have come up while there was no room for them. They open one after the other once the
// player is in a town or on a hunting field. What the game has no screen for yet waits.
#include <set>

#include "core/EventBus.h"

class RecordedScreens {
 public:
  void Open();  // once a second
  void HandleEvent(const GameEvent& event);

 private:
  void OpenDialogs();
  static void OpenPopups();

  std::set<int> openDialogs;
};
