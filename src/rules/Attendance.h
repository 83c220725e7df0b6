#pragma once
// A sheet has a gift for each day on which the player comes.
#include "core/Clock.h"
#include "rules/Verdict.h"

class Owner;
struct ResourceItem;

int DaysLeft(const Owner& owner, const ResourceItem& sheet);
Verdict MayAttend(const Owner& owner, const ResourceItem& sheet, DateTime now);
