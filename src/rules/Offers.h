#pragma once
// What an offer costs, and whether somebody may buy it now.
#include <vector>

#include "net/messages/Names.h"
#include "rules/Periods.h"
#include "rules/Verdict.h"

class Owner;
struct AddItemGroup;
struct ResourceItem;

constexpr int mostAtOnce = 10'000;  // of what is bought, made, opened or raised with one request

struct Price {
  enum Kind { NONE, FREE, CURRENCY, STORE, MATERIAL, ADVERT } kind = NONE;  // a recipe is paid with its material
  int currencyID = 0;                                                       // or the material's
  int64_t amount = 0;
};
struct Monies {
  int64_t price = -1;  // gold
  int cashPrice = -1, rozurPrice = -1;
  bool operator==(const Monies&) const = default;
};
// A row may have many prices: tickets and tokens come first, then real money, rubies, gold and rozur. Of these three,
// what is `given` takes the place of the row's own.
Price PriceOf(const ResourceItem& offer, const Monies& given = {});
bool IsRecipeOffer(const ResourceItem& row);  // paid with its first material
// In rubies, for who does not want to earn the next step of a pass. Below 1 it is not for sale.
int StepPriceOf(const ResourceItem& pass, const network::TItem& own);

// How often more it can be had in a day, a week, a month or at all. Of several that are told the last is shown.
struct OfferLimit {
  const char* textKey;  // "2/3 today"; "" for what is only told once it is reached
  int most;
  Period period;  // without one it is what the player has of the offer
  int counterID;
  int status;
  int64_t left = 0;
};
std::vector<OfferLimit> LimitsOf(const Owner& owner, const ResourceItem& offer, DateTime now);

bool IsOpen(const AddItemGroup& row, DateTime now);  // of a page of the shop: some are there on Sundays only
int BoughtToday(const Owner& owner, int offerID, DateTime now);
// Purchases, by its `dailyLimit`; none when it has no such limit. What is for sale without one has no end all the same:
// LimitsOf. Tickets, extra time and draws go by this, and are sold only as often as their rows say.
Allowance PurchasesToday(const Owner& owner, const ResourceItem& offer, DateTime now);

Verdict IsOfClanLevel(int clanLevel, const ResourceItem& offer);  // 1 without a clan
Verdict MayBuy(const Owner& owner, const ResourceItem& offer, DateTime now, int count = 1);
// The two halves of that: by the offer itself, and by what the player has instead of it.
Verdict IsForSaleTo(const Owner& owner, const ResourceItem& offer, DateTime now, int count = 1);
Verdict HasNothingInstead(const Owner& owner, const ResourceItem& offer);
bool OwnsWhatBarsIt(const Owner& owner, const ResourceItem& offer);  // by its `dependentItemIDs`
// Whether paying for a track of a pass or road brings anything. What is no track always does.
Verdict OpensRewards(const Owner& owner, const ResourceItem& offer);

// It is bought as it is, such as a box or a weapon, and not for what it holds.
bool IsKeptAsItIs(const ResourceItem& offer);
