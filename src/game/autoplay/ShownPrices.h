#pragma once
#include <string>
#include <vector>

// In a Session: buys whatever the screen in front offers for something that the game has, each from the same state: as
// it is, and with another count or other pieces chosen. What the button says has to be what is gone from the purse.
struct ShownPrices {
  bool hasCount = false;
  int bought = 0;
  std::vector<std::string> wrong;  // a line for each price that was not what was taken
};
ShownPrices TryShownPrices();

// Buys each offer twice, the second time as soon as its button lives again. Beside servers that tell the news late it
// may then still say the price of before. A line for each that does.
std::vector<std::string> BuyAllTwice();
