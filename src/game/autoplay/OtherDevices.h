#pragma once
// What a screen says, shows and places is the same however its device came to be as it is, and whatever its clock says.
#include <string>

#include "game/autoplay/Lines.h"

Lines TryOtherDevices(const std::string& screen);  // a line for each difference
