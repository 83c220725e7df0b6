#pragma once
// Roads name what they see in English, whatever language the game shows.
#include <string>
#include <vector>

// What these words of a road may read in the player's language. Where no text has them, another player's line for
// example, they stand for themselves.
const std::vector<std::string>& AsShown(const std::string& words);
