#pragma once
// Conversations and screens that achievements have brought up. They open once the player is in a town or on a hunting
// field. Missions whose time is over are given up here, and may leave a conversation behind.
#include <map>

#include "core/EventBus.h"

class Component;

// Ends a mission that runs. With `verbose` the player is asked first, and told what goes wrong.
void OnAchGiveUp(Component* asker, int achID, bool verbose);

class RecordedScreens {
 public:
  void Open();  // once a second
  void HandleEvent(const GameEvent& event);

 private:
  void CheckRecordedExpiringMissionsAndShowDialogs();
  static void CheckRecordedShowPopups();
  static void EndMissions();
  void OpenDialogs();

  std::map<int, bool> openDialogs;  // true: a lazy one
};
