#pragma once
// The tickets that a map costs.
#include <optional>

#include "core/Clock.h"

struct ResourceItem;

int64_t GetTicketCount(int ticketID);  // with the extra ones
DateTime GetNextTicketReset(const ResourceItem& ticket, DateTime now = worldClock.Date());
// None when there are enough, or none come by themselves
std::optional<double> GetNextTicketAt(const ResourceItem& ticket);
