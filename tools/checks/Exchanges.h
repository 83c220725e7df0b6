#pragma once
// What can be turned into what as often as one likes, by the tables: offers, recipes, boxes, draws, the games of
// events, and what is left of a thing that is taken apart. Where luck and rules decide, the game's own functions play.
#include <map>
#include <vector>

#include "data/AddItems.h"

using Amounts = std::map<int, double>;  // of items, by their ids

struct Exchange {
  int itemID;            // whose row says so
  Amounts takes, gives;  // on average
};

enum class Often { ALWAYS, DAILY };
std::vector<Exchange> ReadExchanges(Often often);  // without what may be had more rarely
std::vector<Exchange> ReadOffers(int currencyID);  // all that are sold for it

// What lines give on average: of a group one by its weight, the others each for itself.
Amounts Average(const std::vector<AddItem>& lines);
