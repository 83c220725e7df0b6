#pragma once
// Whether the player can buy something now, and what a cell says about that. The server has the last word.
#include <cstdint>
#include <string>

#include "core/ServerMoment.h"
#include "data/AddItems.h"
#include "data/Tag.h"
#include "rules/Offers.h"

// A row of the items table as it is sold. Mostly the row says it all: {&row}.
struct Offer {
  const ResourceItem* resItem = nullptr;
  int count = 0;           // shown from 1 on
  int buyProxyDataID = 0;  // what the server is asked for, if that is not the row itself
  Monies monies;           // when one of them is given, they take the place of the row's own
  bool buyable = true;     // false when the caller knows a reason against it

  int BuyID() const;
  Offer WithPrices() const;  // the row's, unless it has others
  bool operator==(const Offer&) const = default;
};

struct OfferState {
  bool buyable = true;
  std::string limit;   // "2/3 today", or what is asked of the player
  std::string reason;  // what the player has instead
  ServerMoment untilAt;
  ServerMoment availableAt;  // of what can be had once in some days
};
OfferState JudgeOffer(const Offer& offer);

bool IsOnSale(const ResourceItem& row);  // buyable, visible and within its dates
bool IsNewOffer(const ResourceItem& row);
bool OwnsItem(int dataID);
const ResourceItem* FindOfferOf(const ResourceItem& thing, Tag shelf);  // null when nothing there holds it now

bool IsForMe(const AddItem& line);  // of what an offer holds, such as coins by level: the others don't come
Allowance PurchasesToday(const ResourceItem& row);
int AdvertsWatchedToday(const ResourceItem& row);
void CountLocalAdvert(const ResourceItem& row);  // of an offer that the server keeps no count of

// "Level 10+": the first kind of level that the row asks for, or the first that the player lacks. "" for none.
std::string GetRequirementText(const ResourceItem& row);
std::string GetUnmetRequirementText(const ResourceItem& row);

ServerMoment NextMidnight();
ServerMoment NextMonday();
ServerMoment EndOfPeriod(const ResourceItem& row);  // by its tag DAILY, WEEKLY or MONTHLY
ServerMoment EndOf(const ResourceItem& row);        // by its date
