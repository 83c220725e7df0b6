#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "engine/base/Math.h"

// Where in the upper third of the screen something of this size covers least of what one presses, reads or fights: its
// middle, in canvas units, by what the last frame has drawn. One that stands somewhere stays unless it gains by moving.
Vec2 FindNoticePlace(Vec2 size, std::optional<Vec2> standsAt = {});
bool LiesOnHero(const Rect& notice);

struct StandingUnit {
  Rect area;  // canvas units
  bool isHero = false;
};
// The world fills this in: who is on the field.
inline std::function<std::vector<StandingUnit>()> standingUnits = [] { return std::vector<StandingUnit>(); };
