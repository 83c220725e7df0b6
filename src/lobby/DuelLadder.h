#pragma once
#include <string>

#include "core/TownMap.h"
#include "rules/Ladder.h"

// Whether ranked duels can be played, and how their button looks. The ladder itself is in features/ranking.
struct DuelLadder {
  static LadderSeason Season() { return LadderSeason::At(worldClock.ServerDateTime()); }
  static bool Playable() { return Season().isRunning; }

  bool isAvailable = false;  // on the player's chain
  bool isPlayable = false;
  bool isHighlighted = false;
  std::string label;

  static DuelLadder Read();
};
