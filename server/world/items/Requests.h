#pragma once
// The requests about items that many subjects share, as their rules get them; model/Kinds.h tells how a rule is listed.
// Without a rule the row decides, by the function named ...ByTable here. A rule may call that, or its steps.
#include "data/ResourceAchievement.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/progress.pb.h"
#include "rules/Offers.h"
#include "server/model/Kinds.h"

class WorldPlayer;

template <class Request, class Row = ResourceItem>
struct AskedFor {
  WorldPlayer& player;
  Account& me;
  const Row& row;
  const Request& request;
  typename Request::Result& result;

  void Show(const Gifts& given) const { result.mutable_add_items()->MergeFrom(given); }  // use.Show(Give(...))
};

// --- UseCashItem, by the row of the item or of the coupon's code. Without a rule it is refused.

struct Using : AskedFor<network::UseCashItem> {
  network::TItem* item;           // null when the request names a row of which the player has no record
  network::TItem& Owned() const;  // the same; throws a Refusal unless it has a count or a level
};

// --- BuyCashItem, by the product. `cnt` is from 1 to mostAtOnce.

struct Buying : AskedFor<network::BuyCashItem> {};

void BuyByTable(Buying& purchase);       // the two steps
void PayForPurchase(Buying& purchase);   // is it for sale, ClaimOffer, the price
void DeliverPurchase(Buying& purchase);  // what it holds, or the chosen line of that; what lies in the bag as it is

// Refuses unless the dates, levels, achievements and limits of an offer or a recipe allow so many, and counts them.
void ClaimOffer(Account& account, const ResourceItem& offer, int count);
void Pay(Account& account, const Price& price, int count);  // that the shop shows for one

// A product for real money is paid by a rule for this, which refuses a bad receipt. Without one it is not sold.
struct PayingInStore : Buying {};

// --- CreateItem, by the recipe. `cnt` is as large as the stack that pays for it: no rule goes through them one by one.

struct Crafting : AskedFor<network::CreateItem> {};

void CraftByTable(Crafting& craft);  // PayForCraft, then what the recipe holds
void PayForCraft(Crafting& craft);   // ClaimOffer, the materials (the chosen ones first), the price

// --- LevelUpItem, by the item. What is named by its data id has a record from then on, of level 0 if it is new.

struct Raising : AskedFor<network::LevelUpItem> {
  network::TItem& item;
};

void RaiseByTable(Raising& raise);  // `cnt` levels: price, chance, support items, the guarantee, wear, the main option
void GainLevel(Account& account, network::TItem& item);  // and count it for the goals

// --- DecomposeItem, for each of its items

struct Decomposing : AskedFor<network::DecomposeItem> {
  network::TItem& item;
  int count;  // at most as many as there are
};

void DecomposeByTable(Decomposing& decomposition);

// --- GetAchievementReward, by the goal

struct Claiming : AskedFor<network::GetAchievementReward, ResourceAchievement> {};

void ClaimByTable(Claiming& claim);  // CloseGoal, then the goal's rewards
void CloseGoal(Claiming& claim);     // refuses unless it is completed or bought
