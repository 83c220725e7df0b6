#pragma once
// What a player may do on a map, and has done there.
#include "rules/Best.h"
#include "rules/Entry.h"
#include "rules/Maps.h"
#include "server/model/Items.h"

// Of the day, at which the map opens for `JoinableUntil` seconds: the tunable EntryHours_MAPID. None: it is always
// open.
const std::vector<int>& EntryHoursOf(const ResourceMap& map);
Verdict IsOpenNow(const ResourceMap& map);
Verdict IsDrawnThisWeek(const ResourceMap& map);  // as ranked conquests have to be

Verdict IsWorldOpen(Account& account, const ResourceMap& map);  // this week

void CountWins(Account& account, const ResourceMap& map, int wins = 1);  // for goals, also of who skips the game

// How far a run has come: rules/Best.h.
void KeepBestResult(Account& account, const ResourceMap& map, int reached);  // of those that have earned something
Gifts DrawMapRewards(Account& account, const ResourceMap& map, int reached, int times = 1);  // nothing is given yet
Gifts GiveMapRewards(Account& account, const ResourceMap& map, int reached, int times = 1);  // with the day's bonus
