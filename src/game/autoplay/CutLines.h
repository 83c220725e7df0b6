#pragma once
// Whoever loses a line plays on, wherever it breaks: at each message of a sign-in, of a change of map and of a
// purchase.
#include <string>
#include <vector>

#include "game/autoplay/SlowLine.h"

std::vector<std::string> AllWays();

// In a Session whose line `isCut`: goes this way again and again, each time one message further, until the line holds.
// A sentence for each time after which no taps have made the hero walk.
std::vector<std::string> CutAlong(const std::string& way, Cut which, double silence);
void CutLines(const std::string& way);  // the same for each line, broken at once, later or without a word; prints them
