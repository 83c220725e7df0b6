#include "features/shop/Catalogue.h"

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "rules/Offers.h"
#include "rules/Periods.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"

static const MyPlayer& Me() { return *MyPlayer::Get(); }

static bool IsOnOffer(const ResourceItem& page) { return page.group > 0 && IsOnSale(page); }

const BadgeSource freeProduct("Shop", {GameEventType::MY_PLAYER_ITEM_UPDATED}, IsFreeProduct);
const BadgeSource freeBuff("Shop", {GameEventType::MY_PLAYER_ITEM_UPDATED}, [] { return IsFreeBuff(); });

static bool IsListed(const ResourceItem& offer) {
  if (IsRandomSlot(offer)) return true;
  if (offer.id == ItemIDs::DAILY_PACKAGE && PackageOfToday(*Me().GetOrCreateItem(offer.id)) == 0) return false;
  if (offer.achievementIDs.size() == 1 && Me().IsAchievementGotReward(offer.achievementID)) return false;
  return IsOnSale(offer) && (offer.chainID < 1 || offer.chainID == selectedChainID.Get());
}

// What is sold out goes to the end, or away.
static void Prune(std::vector<ShopRow>& rows) {
  auto soldOut =
      std::ranges::stable_partition(rows, [](const ShopRow& row) { return JudgeOffer({row.offers[0]}).buyable; });
  auto gone = std::ranges::remove_if(soldOut, [](const ShopRow& row) {
    return !row.offers[0]->ContainsTag(Tag::TOP_PACKAGE) || row.offers[0]->ContainsTag(Tag::FORCE_REMOVE_PACKAGE);
  });
  rows.erase(gone.begin(), gone.end());
}

PlayerLevels PlayerLevels::Now() { return {Me().Level(), Me().WorldLevel(), Me().RealmLevel()}; }

Catalogue Catalogue::OfNow() {
  Pages pages;
  for (const ResourceItem* page : ResourceManager::Get().GetItemsByTag(Tag::CLIENT_SHOP)) {
    if (IsOnOffer(*page)) pages.push_back(page);
  }
  std::ranges::stable_sort(pages, {}, [](auto* page) { return int64_t(page->group) * 1000 + page->subGroup; });

  Catalogue catalogue;
  catalogue.levels = PlayerLevels::Now();
  for (const ResourceItem* page : pages) {
    auto& groups = catalogue.groups;
    auto group = std::ranges::find(groups, page->group, [](const Pages& known) { return known[0]->group; });
    if (group == groups.end()) group = groups.emplace(group);
    auto same = std::ranges::find(*group, page->subGroup, &ResourceItem::subGroup);
    same == group->end() ? group->push_back(page) : void(*same = page);
    for (const AddItemGroup& row : page->addItemGroups) {
      for (const AddItem& line : row.addItems.Values()) {
        const ResourceItem* offer = ResourceItem::Get(line.id);
        if (offer && IsLevelTopPackage(*offer, catalogue.levels)) catalogue.topPackages.push_back({&row, {offer}});
      }
    }
  }
  return catalogue;
}

std::vector<ShopRow> Catalogue::RowsOf(const ResourceItem& page) const {
  std::vector<ShopRow> rows;
  for (const AddItemGroup& group : page.addItemGroups) {
    if (!IsOpen(group, worldClock.ServerDateTime())) continue;
    ShopRow row{&group};
    for (const AddItem& line : group.addItems.Values()) {
      const ResourceItem* offer = ResourceItem::Get(line.id);
      if (offer && IsListed(*offer)) row.offers.push_back(offer);
    }
    if (!row.offers.empty()) rows.push_back(std::move(row));
  }
  std::ranges::stable_sort(rows, {}, [](const ShopRow& row) { return row.group->id; });

  const bool isTopPackageTab =
      std::ranges::any_of(rows, [](const ShopRow& row) { return row.offers[0]->ContainsTag(Tag::TOP_PACKAGE); });
  if (isTopPackageTab) {
    if (page.ContainsTag(Tag::TOP_PACKAGE)) rows.insert(rows.end(), topPackages.begin(), topPackages.end());
    std::ranges::stable_sort(rows, {}, [now = PlayerLevels::Now()](const ShopRow& row) {
      return TopPackageSortKey(*row.offers[0], row.group->id, now);
    });
    Prune(rows);
  }
  for (ShopRow& row : rows) row.kind = KindOf(row, isTopPackageTab);
  return rows;
}

ShopRowKind Catalogue::KindOf(const ShopRow& row, bool isTopPackageTab) const {
  if (isTopPackageTab && IsTopPackage(*row.offers[0], levels)) return ShopRowKind::TopPackage;
  for (const ResourceItem* offer : row.offers) {
    if (offer->ContainsTag(Tag::PACKAGE)) return ShopRowKind::Package;
    if (offer->ContainsTag(Tag::CONSUMABLE_SHOP)) return ShopRowKind::Consumable;
    if (IsRandomSlot(*offer)) return ShopRowKind::Random;
    if (offer->ContainsTag(Tag::BANNER)) return ShopRowKind::Banner;
    if (offer->type == ItemType::EVENT_SPECIAL_BONUS) return ShopRowKind::EventBonus;
  }
  return ShopRowKind::Plain;
}

bool IsLevelTopPackage(const ResourceItem& offer, PlayerLevels levels) {
  auto holds = [](int level, int min, int max) { return (min != 0 || max != 0) && min <= level && level <= max; };
  return holds(levels.level, offer.topPackageMinLevel, offer.topPackageMaxLevel) ||
         holds(levels.world, offer.topPackageMinWorldLevel, offer.topPackageMaxWorldLevel) ||
         holds(levels.realm, offer.topPackageMinRealmLevel, offer.topPackageMaxRealmLevel);
}

bool IsTopPackage(const ResourceItem& offer, PlayerLevels levels) {
  return offer.ContainsTag(Tag::TOP_PACKAGE) || IsLevelTopPackage(offer, levels);
}

// Tables count on keys that wrap around in 32 bits.
int64_t TopPackageSortKey(const ResourceItem& offer, int rowID, PlayerLevels levels) {
  constexpr int64_t band = -(int64_t(1) << 31);
  const int64_t order = offer.order, maxLevel = GameData::Get().MaxLevel();
  auto wrapped = [](int64_t value) { return int64_t(int32_t(uint32_t(value))); };
  auto isReached = [](int level, int min) { return min != 0 && level >= min; };

  if (offer.achievementID > 0) return INT64_MIN;
  if (isReached(levels.realm, offer.topPackageMinRealmLevel))
    return 5 * band + wrapped(order - offer.topPackageMinRealmLevel);
  if (isReached(levels.world, offer.topPackageMinWorldLevel))
    return 5 * band + wrapped(order - offer.topPackageMinWorldLevel);
  if (isReached(levels.level, offer.topPackageMinLevel)) return 4 * band + wrapped(order - offer.topPackageMinLevel);
  if (IsNewOffer(offer)) return 3 * band + order;
  if (!offer.ContainsTag(Tag::TOP_PACKAGE)) return 2 * band + order;
  if (offer.minLevel > 0) return wrapped(order * INT32_MAX + offer.minLevel);
  if (offer.minWorldLevel > 0) return wrapped(maxLevel + offer.minWorldLevel - 2 * order);
  if (offer.minRealmLevel > 0)
    return wrapped(order * (INT32_MAX - 2) + maxLevel + GameData::Get().MaxWorldLevel() + offer.minRealmLevel);
  return offer.ContainsTag(Tag::ONLY_ONCE) && OwnsItem(offer.id) ? INT64_MAX : rowID;
}

bool IsRandomSlot(const ResourceItem& offer) {
  return offer.id >= ItemIDs::RANDOM_SHOP_1 && offer.id <= ItemIDs::RANDOM_SHOP_END;
}

bool Sells(const ResourceItem& page, int offerID) {
  return std::ranges::any_of(page.addItemGroups,
                             [&](const AddItemGroup& row) { return row.addItems.Contains(offerID); });
}

int ServerWeekday() {
  return int(std::chrono::weekday(std::chrono::floor<std::chrono::days>(worldClock.ServerDateTime())).c_encoding());
}

Offer ResolveOffer(const ResourceItem& listed) {
  Offer offer{&listed};
  const network::TItem& record = *Me().GetOrCreateItem(listed.id);
  if (listed.id == ItemIDs::DAILY_PACKAGE) {
    offer = {ResourceItem::Get(PackageOfToday(record)), 0, listed.id};
  } else if (IsRandomSlot(listed) && StallItem(record) != 0) {
    offer = {ResourceItem::Get(StallItem(record)), StallCount(record), listed.id};
    offer.monies = {.price = StallPrice(record), .cashPrice = StallCashPrice(record)};
    offer.buyable = record.exp() == 0;
  }
  if (!offer.resItem) return offer;
  const ResourceItem& row = *offer.resItem;
  return row.replaceTargetID > 0 && !JudgeOffer(offer).buyable ? Offer{ResourceItem::Get(row.replaceTargetID)} : offer;
}

// --- Red dots

bool IsFreeProduct() {
  const ItemPtr slot = MyPlayer::Get() ? Me().GetItemByDataID(ItemIDs::RANDOM_SHOP_1) : nullptr;
  return slot && slot->exp() == 0;
}

static bool IsFreeBuff(const ResourceItem& offer) {
  if (offer.type != ItemType::POTION || !offer.ContainsTag(Tag::AD_SHOP)) return false;
  const ItemPtr& counter = Me().GetItemByDataID(offer.id);
  const int today = NumberOf(Period::DAY, worldClock.ServerDateTime());
  return counter && (CounterPeriod(*counter) != today || CounterCount(*counter) < offer.maxCount);
}

bool IsFreeBuff() {
  if (!MyPlayer::Get()) return false;
  return std::ranges::any_of(ResourceManager::Get().GetItemsByTag(Tag::AD_SHOP),
                             [](auto* offer) { return IsFreeBuff(*offer); });
}

bool HasNews(const ResourceItem& page) {
  if (page.ContainsTag(Tag::CLIENT_DAILY_SHOP) && IsFreeProduct()) return true;
  if (page.ContainsTag(Tag::CLIENT_BUFF_SHOP) && IsFreeBuff()) return true;
  for (const AddItemGroup& row : page.addItemGroups) {
    for (const AddItem& line : row.addItems.Values()) {
      const ResourceItem* offer = ResourceItem::Get(line.id);
      if (offer && offer->achievementID > 0 && Me().IsAchievementCompleted(offer->achievementID)) return true;
    }
  }
  return false;
}
