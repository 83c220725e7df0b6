#pragma once
// Whether a line of a box, a set or a draw is for a player.
#include "core/Clock.h"

class Owner;
struct AddItem;

bool IsFor(const Owner& owner, const AddItem& line, DateTime now);
