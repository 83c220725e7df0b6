#pragma once
// Variants of a map, its `Prefix` rows: all its monsters are then under a buff, are called by a title, and leave more.
#include <vector>

class EdgeRoom;
struct AddItem;

// From now on. A place may become another one every few minutes; a game stays what it was when it was opened.
void KeepVariant(EdgeRoom& room);

std::vector<AddItem> LootOfVariant(const EdgeRoom& room);  // besides what its monsters leave anyway
