#pragma once
#include <string>
#include <vector>

// In a Session: buys whatever the screen in front offers for something that the game has, each from the same state: as
// it is, and with another count or other pieces chosen. What was promised must come: see Bargain.h.
struct ShownPrices {
  bool hasCount = false;
  int bought = 0;
  std::vector<std::string> wrong;  // a line for each promise that was not kept
};
ShownPrices TryShownPrices();

// Buys each offer twice, the second time as soon as its button lives again. Beside servers that tell the news late it
// may then still say the price of before. A line for each that does.
std::vector<std::string> BuyAllTwice();
