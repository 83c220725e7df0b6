#pragma once
#include "core/Clock.h"
#include "rules/Verdict.h"

// Of a map or an event: those to which banners of the event board lead are on while one of these is up.
Verdict IsOn(int id, DateTime now);
