#pragma once
#include <functional>
#include <vector>

#include "engine/base/Math.h"

// Where in the upper third of the screen something of this size covers least of what one presses, reads or fights: its
// middle, in canvas units, by what the last frame has drawn.
Vec2 FindNoticePlace(Vec2 size);

// The world fills this in: who stands on the field, in canvas units.
inline std::function<std::vector<Rect>()> areasOfUnits = [] { return std::vector<Rect>(); };
