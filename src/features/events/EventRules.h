#pragma once
// What the screens of events work out. An event is an item row; whatever belongs to it names that as its EventID.
#include <string>
#include <vector>

#include "core/Clock.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "net/messages/Names.h"

using ItemRows = std::vector<const ResourceItem*>;
using GoalRows = std::vector<const ResourceAchievement*>;

const ResourceItem* GetLinkedItem(const std::vector<std::string>& tokens);   // that the first one names, or null
const ResourceItem* GetLinkedEvent(const std::vector<std::string>& tokens);  // to which that belongs
bool IsOnShow(const ResourceItem& row);                                      // visible, and within its dates

// --- Goals
int GetProgress(const ResourceAchievement& goal);
void SortClaimableFirst(GoalRows& goals);  // and rewarded ones last; the others keep their order
bool IsAnyClaimable(const GoalRows& goals);

// --- Boards
ItemRows GetOpenBoards();  // in the order of their tabs
struct BoardGoals {
  GoalRows listed;
  const ResourceAchievement* emphasized = nullptr;
};
BoardGoals GetBoardGoals(const ResourceItem& board);

// --- Shops
ItemRows GetShopTokens(const ResourceItem& shop);
ItemRows GetShopOffers(const ResourceItem& shop, int tokenID);  // those that are used up come last

// --- The wheel
int FindWheelSlot(const std::vector<AddItem>& slots, int wonID);
float GetWheelStop(int slot, int turns);  // degrees

// --- Catches and crops; sizes are millimetres
std::string GetSizeText(float size);
// Where the size lies in its band, from 0 to 1. Without a band it is in the middle. An `itemID` of 0 takes any line.
float GetShareOfBand(const AddItems& bands, int itemID, int size);
GoalRows GetBookGoals(int eventID);  // of a harvest's book, whatever their dates
const ResourceItem* GetFishingBook(bool isOpen);

// --- The books of these: whether one of their rewards waits
namespace FishingWiki {
bool IsNotice();  // only missions
}
namespace AcquisitionWiki {
bool IsNotice(int eventID);
}

// --- The farm
ENUM(FieldState, INVALID, NONE, LOCKED, PLANTED, CAN_HARVEST)
FieldState GetFieldState(const ResourceItem& field, const network::TItem& record);
bool IsLastDayOfWeek();  // nothing is sown then
int GetMostFertilizers(double secondsLeft, int minutesEach, int64_t owned);

// --- The new year's missions
namespace LunarNewYear {
GoalRows GetEventAchievements(bool onlyInWindow = true);
bool IsActive();
bool IsNotice();
}  // namespace LunarNewYear
