#pragma once
// Which lines of a box, a set or a draw are for a player.
#include <vector>

#include "core/Clock.h"

class AddItems;
class Owner;
struct AddItem;

bool IsFor(const Owner& owner, const AddItem& line, DateTime now);
std::vector<AddItem> LinesFor(const Owner& owner, const AddItems& lines, DateTime now);
