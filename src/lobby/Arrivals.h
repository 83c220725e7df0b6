#pragma once
#include <set>

struct ResourceMap;

// What the player is told on arriving somewhere, and what has waited for a quiet moment: dialogs and screens that the
// player's achievements have brought up.
class Arrivals {
 public:
  void HandleMapLoaded(const ResourceMap& map);
  void RunEverySecond();

 private:
  void ShowDialogs();
  static void ShowScreens();
  void RemindOfFullBag();

  std::set<int> openDialogs;
  double nextReminderAt = 0;  // Time().utc
};
