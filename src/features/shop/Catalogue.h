#pragma once
// What the shop lists, and in which order. A page is an item tagged CLIENT_SHOP; its reward groups are its rows.
#include <vector>

#include "data/ResourceItem.h"
#include "features/shop/offers/OfferRules.h"

struct PlayerLevels {
  int level = 0, world = 0, realm = 0;
  static PlayerLevels Now();
};

// In the order of the list's templates
enum class ShopRowKind { Plain, TopPackage, Package, Consumable, Random, Banner, EventBonus };

struct ShopRow {
  const AddItemGroup* group;
  std::vector<const ResourceItem*> offers;  // never empty
  ShopRowKind kind = ShopRowKind::Plain;
};

class Catalogue {
 public:
  using Pages = std::vector<const ResourceItem*>;

  static Catalogue OfNow();
  std::vector<Pages> groups;  // the main tabs, each with its sub tabs
  std::vector<ShopRow> RowsOf(const ResourceItem& page) const;

 private:
  ShopRowKind KindOf(const ShopRow& row, bool isTopPackageTab) const;

  PlayerLevels levels;
  std::vector<ShopRow> topPackages;  // of all pages: those that are meant for these levels
};

bool IsLevelTopPackage(const ResourceItem& offer, PlayerLevels levels);
bool IsTopPackage(const ResourceItem& offer, PlayerLevels levels);
int64_t TopPackageSortKey(const ResourceItem& offer, int rowID, PlayerLevels levels);
bool IsRandomSlot(const ResourceItem& offer);
bool Sells(const ResourceItem& page, int offerID);
int ServerWeekday();  // 0 is Sunday

// What a cell really sells: the goods of a random slot or of the day, or what follows an offer that is sold out.
// Without `resItem` there is nothing.
Offer ResolveOffer(const ResourceItem& listed);

// --- Red dots
bool IsFreeProduct();
bool IsFreeBuff();
bool HasNews(const ResourceItem& page);
