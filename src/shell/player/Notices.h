#pragma once
// Red dots: whether there is something for the player to do about a record of the game tables.

struct ResourceBase;
struct ResourceItem;

// Of items, achievements and maps; all others never have one.
bool HasRelevanceNotice(const ResourceBase& record);
bool HasReceivableRewards(const ResourceItem& pass);
