#pragma once
#include <string>

struct ResourceItem;

// Whether ranked duels can be played, and how their button looks. The ladder itself is in features/ranking.
struct DuelLadder {
  static constexpr int arena = 70000;

  struct Requirements {
    bool passed;
    int minLevel, minCharacters;
  };
  static Requirements CheckRequirements();
  static const ResourceItem* Season();  // null when the tables have no ladder
  static int SeasonNumber();
  static bool Playable();  // the season runs

  bool isAvailable = false;  // on the player's chain
  bool isPlayable = false;
  bool isHighlighted = false;
  std::string label;

  static DuelLadder Read();
};
