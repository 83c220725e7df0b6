#pragma once
// When a banner of the event board is up. Most have dates of their own; the games of the festival take turns: of those
// in `EventTurns` each week another one rests.
#include <optional>

#include "core/Clock.h"
#include "rules/Verdict.h"

struct ResourceItem;

bool IsUp(const ResourceItem& banner, DateTime now);
std::optional<DateTime> EndOf(const ResourceItem& banner, DateTime now);  // of one that is up; none when it stays

// Of a map or an event: those to which banners lead rest while none of these is up.
Verdict IsOn(int id, DateTime now);
