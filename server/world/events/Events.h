#pragma once
// What the games of events share.
#include "server/model/Items.h"

const ResourceItem& RunningEventOf(const ResourceItem& row);  // throws a Refusal outside its dates,
const ResourceItem& OpenGameOf(const ResourceItem& row);      // and while it rests

// They raise the level of the event's point item, and count for its board and its goals.
void AddEventPoints(Account& account, const ResourceItem& event, int points);

// A fish or a crop by the weights of the lines, and after it what it has earned.
Gifts Gather(Account& account, const AddItems& lines);
