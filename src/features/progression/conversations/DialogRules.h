#pragma once
// The way through the table of dialogs.
#include <map>

#include "data/ResourceDialog.h"
#include "data/ResourceUnit.h"

// What conversations remember of each other while the game runs.
struct DialogMemory {
  std::map<int, int> runs;       // how often each node was passed
  std::map<int, int> lastPicks;  // of the random ones
};

// The line that is spoken next when a conversation comes to this node: branches and random nodes are passed by what
// holds for the player now. Null at the end, which is also where nodes lead that only go round in a circle.
const ResourceDialog* FindLine(int dialogID, DialogMemory& memory);

// The first group of a unit's lines, or the one of this id, after all that the player's achievements skip. Null: none.
const ResourceUnit::ShowDialogGroup* FindFirstGroup(const ResourceUnit& unit);
const ResourceUnit::ShowDialogGroup* FindGroup(const ResourceUnit& unit, int groupID);
