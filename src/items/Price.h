#pragma once
// What an offer costs, on a button or a tag.
//
//   <PriceButton name="Buy" text="Buy"/>      <PriceTag name="Price"/>
//
//   Utility::ApplyPriceInfo(offer, *btBuy->node);                     the price of its row
//   Utility::ApplyPriceInfo(offer, *btBuy->node, {.count = 10});
//   ShowPrice(*btUpgrade->node, ItemIDs::COIN, 1200);                 any other
#include <cstdint>
#include <string>

#include "rules/Offers.h"

class Image;
class Label;
class Node;
struct Picture;
struct ResourceItem;

struct PriceOptions {
  Monies monies;            // those that are given take the place of the row's own
  int count = -1;           // how many are bought
  bool useStrings = false;  // gold, rubies and rozur in words: "500 rubies"
};

struct PriceInfo {
  std::string text;
  const Picture* icon = nullptr;  // none for real money
  int currencyID = 0;             // 0 for real money, an advert and what is free
  int64_t amount = 0;
};
// Of a row's many prices that which PriceOf of rules/Offers.h finds.
PriceInfo GetPriceInfo(const ResourceItem& offer, const PriceOptions& options = {});

namespace Utility {

void ApplyPriceInfo(const ResourceItem& offer, Node& holder, const PriceOptions& options = {});  // "Amount", "Coin"
void ApplyPriceInfo(const ResourceItem& offer, Label* txtPrice, Image* imgPriceType, const PriceOptions& options = {});

}  // namespace Utility

bool ShowPrice(Node& holder, int currencyID, int64_t amount);           // true when the player has enough
void DrawPrice(Node& holder, int currencyID, std::string_view amount);  // the words as they are
void DrawPrice(Node& holder, const Picture* icon, std::string_view amount);

// For a button that stays live while something is missing: its words turn red, on a ground where red can be read.
void ShowMissing(Node& button, bool isMissing);

// In the player's own money, as the store says; until it does, the row's price. "" for what it does not sell.
std::string GetProductPrice(const ResourceItem* offer);
