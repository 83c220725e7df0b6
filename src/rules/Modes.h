#pragma once
// What client and servers work out alike about the kinds of room.
#include <vector>

#include "core/Clock.h"

struct ResourceMap;

// The main maps of the ranked conquest in the week of `now`, a list for each grade. Everybody draws the same.
std::vector<std::vector<const ResourceMap*>> GetConquestMaps(DateTime now);

// The start of the entry window that is open at `now`, else of the next one. Windows open at these hours of the day,
// of which there is at least one. All in seconds since 1970.
double GetEntryTime(const std::vector<int>& hours, int joinableUntil, double now);

// How far a run has come through all the map's `RequiredScore` steps, from 0 to 1
float GetScoreProgress(const ResourceMap& map, int level, int score);
