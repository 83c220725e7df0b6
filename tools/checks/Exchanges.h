#pragma once
// What can be turned into what as often as one likes, by the tables: offers, recipes, boxes, draws, the games of
// events, and what is left of a thing that is taken apart. What may be had only so often is left out.
#include <map>
#include <vector>

#include "data/AddItems.h"

using Amounts = std::map<int, double>;  // of items, by their ids

struct Exchange {
  int itemID;            // whose row says so
  Amounts takes, gives;  // on average
};

std::vector<Exchange> ReadExchanges();

// What lines give on average: of a group one by its weight, the others each for itself.
Amounts Average(const std::vector<AddItem>& lines);
