#pragma once
// What luck makes of a ticket in the games of events. The servers play by these, and so does the check of what a
// ticket is worth.
#include <cstdint>
#include <vector>

class AddItems;
struct AddItemGroup;
struct ResourceItem;

// --- The wheel: a recipe whose product is opened at once

bool IsSpin(const ResourceItem& recipe);
const AddItems& WheelOf(const ResourceItem& spin);
// So many percents more coins for who has reached these steps of the event's ladder
int LuckOfWheel(const ResourceItem& event, int steps);

// --- The cards. Which one wins is drawn only as they are turned, so the client cannot be told.

// `turned` has a bit for each that lies open; they lie face down again after a win.
bool MayTurn(const ResourceItem& deck, int number, uint32_t turned);  // from 1
const AddItemGroup* TurnCard(const ResourceItem& deck, int number, uint32_t& turned);

// --- The dice board. A die rolls from its Param2 to its Param3; a full gauge makes that two or three times as much.

struct BoardPlace {
  int cell = 0, gauge = 0;
};
struct BoardRoll {
  int steps = 0, bonus = 0;  // the cell where the steps end may lead on
  int multiplier = 1;        // of the steps and of what is paid
  // The cells that give what they hold: the start for each lap, and the last one
  std::vector<const AddItemGroup*> paid;
};
BoardRoll RollOn(const ResourceItem& board, const ResourceItem& die, BoardPlace& place);

// --- What is caught or harvested earns more from a certain size on.

struct Catch {
  const ResourceItem* kind = nullptr;  // null for lines without any
  int size = 0;
  int rewardID = 0, rewardCount = 0, points = 0;
};
Catch DrawCatch(const AddItems& lines);
const AddItemGroup* DrawCrop(const ResourceItem& seed);  // null for a seed that grows nothing
// Of the seconds until a harvest, after so much fertilizer
double GrowthLeft(double seconds, const ResourceItem& fertilizer, int64_t count);
