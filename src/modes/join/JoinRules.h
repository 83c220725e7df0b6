#pragma once
// The tickets that a map costs, and who is met there.
#include "core/Clock.h"

struct ResourceItem;
struct ResourceMap;
struct ResourceUnit;

int64_t GetTicketCount(int ticketID);        // with the extra ones
bool ComesBack(const ResourceItem& ticket);  // by itself
DateTime GetNextTicketReset(const ResourceItem& ticket, DateTime now = worldClock.ServerDateTime());

const ResourceUnit* GetBoss(const ResourceMap& map);  // else the last one in its group; null when there is none
