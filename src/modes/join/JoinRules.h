#pragma once
// The tickets that a map costs.
#include "core/Clock.h"

struct ResourceItem;

int64_t GetTicketCount(int ticketID);  // with the extra ones
DateTime GetNextTicketReset(const ResourceItem& ticket, DateTime now = worldClock.ServerDateTime());
