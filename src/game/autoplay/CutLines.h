#pragma once
// Whoever loses a line plays on, wherever it breaks: at each message of a sign-in, of a change of map, of a purchase
// and of whatever can be tapped on a screen.
#include <string>
#include <vector>

#include "game/autoplay/SlowLine.h"

std::vector<std::string> AllWays();

// In a Session whose line `isCut`: goes this way again and again, each time one message further, until the line holds.
// A sentence for each time after which no taps have made the hero walk.
std::vector<std::string> CutAlong(const std::string& way, Cut which, double silence);
// The same for each tap on the screen, and on what one tap there leads to. Each of them loses another line: at once,
// later or without a word.
std::vector<std::string> CutAfterTaps(const std::string& screen);
void CutLines(const std::string& from);  // such a screen, or a way with each line in turn; prints the faults
