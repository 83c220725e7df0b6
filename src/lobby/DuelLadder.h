#pragma once
#include <string>

// How the button for ranked duels looks.
struct DuelLadder {
  bool isAvailable = false;  // on the player's chain
  bool isPlayable = false;   // its season runs
  bool isHighlighted = false;
  std::string label;

  static DuelLadder Read();
};
