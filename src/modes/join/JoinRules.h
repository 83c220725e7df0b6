#pragma once
// The tickets that a map costs.
#include "core/Clock.h"

struct ResourceItem;

int64_t GetTicketCount(int ticketID);        // with the extra ones
bool ComesBack(const ResourceItem& ticket);  // by itself, and there is room for more
DateTime GetNextTicketReset(const ResourceItem& ticket, DateTime now = worldClock.ServerDateTime());
