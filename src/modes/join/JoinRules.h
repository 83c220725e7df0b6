#pragma once
// The tickets that a map costs.
#include <optional>

#include "core/Clock.h"
#include "engine/object/OwnedCall.h"
#include "rules/Periods.h"

struct ResourceItem;
struct ResourceMap;

int64_t GetTicketCount(int ticketID);                                    // with the extra ones
bool HasTicketsFor(const ResourceMap& map, const ResourceItem& ticket);  // some maps cost several
DateTime GetNextTicketReset(const ResourceItem& ticket, DateTime now = worldClock.Date());
// None when there are enough, or none come by themselves
std::optional<double> GetNextTicketAt(const ResourceItem& ticket);
Allowance GetTicketLimit(const ResourceItem& ticket);  // purchases, today
inline bool IsTicketBuyable(const ResourceItem& ticket) { return GetTicketLimit(ticket).left > 0; }

// Both let the player buy tickets. `done` hears whether they came, and nothing when the player declines.
void ShowTicketPurchase(const ResourceItem& ticket, OwnedCall<bool> done = {});  // Popup_Raid_BuyTicket: how many?
void ConfirmTicketPurchase(const ResourceItem& ticket, int count, OwnedCall<bool> done = {}, bool isSkip = false);
