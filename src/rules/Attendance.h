#pragma once
// A sheet has a gift for each day on which the player comes. The player's item of it has the days taken in `param1`,
// the last one's date in `param2`.
#include "core/Clock.h"
#include "rules/Verdict.h"

class Owner;
struct ResourceItem;

int DaysLeft(const Owner& owner, const ResourceItem& sheet);
Verdict MayAttend(const Owner& owner, const ResourceItem& sheet, DateTime now);
