#pragma once
// The tour goes through the game by itself, as a player would: with real taps and keys, by what can be seen. At each
// station it leaves a picture. Where it gets stuck, or the game logs an error, the program fails.
//
//   STATION(20, Bag) {                       // in the order of their numbers; below 0 only when asked for by name
//     co_await TapOn("Bag");
//     co_await Sees("Popup_Inventory");
//     co_await TakePicture("bag");
//   }
#include <filesystem>
#include <functional>
#include <string>

#include "engine/frame/Routine.h"

// Waits until the named element can be tapped, then taps it. The name may be a path: "Popup_Clan/Ranking".
Routine TapOn(std::string name);
// Waits until the named element is visible, or gone.
Routine Sees(std::string name);
Routine SeesNoMore(std::string name);
// Waits for anything else; `what` is told when it does not come in that time.
Routine WaitFor(std::string what, std::function<bool()> condition, double seconds = 60);
// Waits for movements to end, then saves the screen as NNN-name.png. What is over soon needs a shorter wait.
Routine TakePicture(std::string name, double seconds = 0.7);

void StartTour(const std::filesystem::path& pictures, const std::string& only = {});

using Station = Routine (*)();
bool AddStation(int order, const char* name, Station station);

#define STATION(order, Name)                                               \
  static Routine Name##Station();                                          \
  static const bool added##Name = AddStation(order, #Name, Name##Station); \
  static Routine Name##Station()
