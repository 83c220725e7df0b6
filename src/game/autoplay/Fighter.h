#pragma once
// A player in a fight. The automatic mode hunts and shoots; who plays well also steps out of marked ground, as soon as
// an eye can have seen it, and presses what is ready on the way.
#include <functional>

#include "game/autoplay/Steps.h"

enum class Fighter { Watches, PlaysWell };

void Fight(const std::string& until, const std::function<bool()>& isOver, double seconds,
           Fighter fighter = Fighter::PlaysWell, Where where = Where::current());
