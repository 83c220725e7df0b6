#pragma once
// Whether the player may play a map, and the tickets that it costs.
#include <string>

#include "core/Clock.h"
#include "engine/base/Enum.h"
#include "engine/object/OwnedCall.h"

struct ResourceItem;
struct ResourceMap;

// The last two are for modes that open at certain hours or have a time of their own.
ENUM(BlockPlayReason, NONE, ACHIEVEMENT_NOT_CLEAR, NOT_ENOUGH_MIN_LEVEL, NOT_ENOUGH_MIN_WORLD_LEVEL,
     NOT_ENOUGH_MIN_REALM_LEVEL, NOT_ENOUGH_MAX_LEVEL, NOT_ENOUGH_MAX_WORLD_LEVEL, NOT_ENOUGH_MAX_REALM_LEVEL,
     NOT_ENOUGH_TICKET, NOT_ENTRY_TIME, NOT_ENOUGH_TIME)

// Without a ticket only the map's achievements count.
BlockPlayReason GetBlockPlayReason(const ResourceMap& map, const ResourceItem* ticket);
BlockPlayReason GetLevelBlockReason(const ResourceMap& map);  // the six about levels
int GetPendingAchievement(const ResourceMap& map);            // the first that the player lacks; 0 for none
std::string GetBlockPlayText(const ResourceMap& map, BlockPlayReason reason);

// --- Tickets

int64_t GetTicketCount(int ticketID);  // with the extra ones
bool HasTicketsFor(const ResourceMap& map, const ResourceItem& ticket);  // some maps cost several
DateTime GetNextTicketReset(const ResourceItem& ticket, DateTime now = worldClock.Date());
int GetTicketLimitLeft(const ResourceItem& ticket);  // purchases, today
inline bool IsTicketBuyable(const ResourceItem& ticket) { return GetTicketLimitLeft(ticket) > 0; }

// Both let the player buy tickets. `done` hears whether they came, and nothing when the player declines.
void ShowTicketPurchase(const ResourceItem& ticket, OwnedCall<bool> done = {});  // Popup_Raid_BuyTicket: how many?
void ConfirmTicketPurchase(const ResourceItem& ticket, int count, OwnedCall<bool> done = {}, bool isSkip = false);
