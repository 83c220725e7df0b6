/*
 * Reads levels, amounts and fittings of owned items by joining each record with its row of the
 * game tables, and brings lists of items into a common form. An amount lives in two fields, a
 * narrow and a wide one: readers take the larger, and SetAmount writes both. Sums are therefore
 * formed in a wider type and cut to the limit only when written. Most readers have an answer of
 * their own for an id without a row.
 */
#include "rules/Items.h"

#include <algorithm>
#include <climits>

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "engine/base/Guard.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"

// Of items whose kind has no highest level, each has its own.
static int OwnMaxLevel(const network::TItem& item) { return item.has_option() ? item.option().max_level() : 1; }

const ResourceItem* GetData(const network::TItem& item) { return ResourceItem::Get(item.data_id()); }

int64_t GetItemCount(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  const int64_t count = std::max<int64_t>(item.count(), item.int64_count());
  const bool isTicket = data && data->type == ItemType::TICKET;
  // Added as floating point, since the sum of two large integers could overflow before Saturate
  // sees it.
  return isTicket ? Saturate<int64_t>(count + (long double)ExtraTickets(item)) : count;
}

bool IsPiece(const ResourceItem& row) { return row.ContainsTag(Tag::UNSTACKABLE_ITEM); }

int GetMaxLevel(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  int own = OwnMaxLevel(item);
  // An item raised beyond its row's cap keeps the higher one: row 50, own 60 gives 60.
  return data && data->maxLevel < INT_MAX ? std::max(data->maxLevel, own) : own;
}

bool IsDefaultMaxLevel(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  // Here the row's cap counts even if the item's own is higher: at level 50 with a row cap of 50
  // and an own cap of 60 this is true.
  return data && item.level() >= (data->maxLevel < INT_MAX ? data->maxLevel : OwnMaxLevel(item));
}

int GetOptionLevel(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  return data && data->ContainsTag(Tag::FORCE_LEVEL_STATS) ? item.level() : item.option().main_option_level();
}

int GetMainOptionMaxLevel(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  if (!data) return 1;
  auto& chances = data->mainOptionLevelUpProbPercent.Entries();
  // The first step without a chance ends the climb: chances of 50, 30 and 0 give index 2 and so
  // level 3. If no entry is 0, the result is one more than their number.
  auto last = std::ranges::find_if(chances, [](auto& chance) { return chance.second <= 0; });
  return int(last - chances.begin()) + 1;
}

std::vector<int64_t> GetRegisteredOrbs(const network::TItem& item) {
  std::vector<int64_t> ids;
  for (auto& orb : item.option().orbs()) {
    if (orb.data_id() > 0) ids.push_back(orb.id());
  }
  return ids;
}

std::vector<int64_t> GetRegisteredTamas(const network::TItem& item) {
  std::vector<int64_t> ids;
  for (auto& tama : item.option().tamas()) {
    if (tama.id() > 0) ids.push_back(tama.id());
  }
  return ids;
}

const AddItemGroup* GetDecomposeAddItemGroup(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  if (!data) return nullptr;
  bool isTama = data->ContainsTag(Tag::TAMA) && item.has_option();
  int level = isTama ? item.option().main_option_level() : item.level();
  // A group of level 0 fits any level. The first fit wins, so the order of the groups in the row
  // matters.
  auto fits = [&](const AddItemGroup& group) { return group.level == 0 || group.level == level; };
  auto found = std::ranges::find_if(data->decomposeAddItemGroups, fits);
  return found == data->decomposeAddItemGroups.end() ? nullptr : &*found;
}

int64_t RerollTargetID(const network::TItem& ticket) {
  // The record's parameters are set as ints, so the id is split by INT32_MAX: 2147483650 is held
  // as high 1 and low 3. SetRerollTargetID has to use the same divisor.
  return int64_t(RerolledItemHigh(ticket)) * INT32_MAX + RerolledItemLow(ticket);
}

void SetRerollTargetID(network::TItem& ticket, int64_t id) {
  RerolledItemLow.Set(ticket, int(id % INT32_MAX));
  RerolledItemHigh.Set(ticket, int(id / INT32_MAX));
}

// --- Amounts

constexpr int64_t bigUnit = 100'000'000;
constexpr std::pair<int, int> plainOfBig[] = {{ItemIDs::BIG_REALM_EXP, ItemIDs::REALM_EXP},
                                              {ItemIDs::BIG_WORLD_EXP, ItemIDs::WORLD_EXP},
                                              {ItemIDs::BIG_EXP, ItemIDs::EXP},
                                              {ItemIDs::BIG_COIN, ItemIDs::COIN}};

static int64_t AmountOf(const network::TItem& item) { return std::max<int64_t>(item.count(), item.int64_count()); }

PlainCurrency ToPlainCurrency(int dataID) {
  for (auto [big, plain] : plainOfBig) {
    if (dataID == big) return {plain, bigUnit};
  }
  return {dataID};
}

void SetAmount(network::TItem& item, __int128 amount) {
  item.set_int64_count(int64_t(std::min<__int128>(amount, INT64_MAX)));
  item.set_count(int(std::min<__int128>(amount, INT_MAX)));
}

void Gather(google::protobuf::RepeatedPtrField<network::TItem>& items) {
  google::protobuf::RepeatedPtrField<network::TItem> gathered;
  for (const network::TItem& item : items) {
    const ResourceItem* row = GetData(item);
    auto known =
        row && IsPiece(*row) ? gathered.end() : std::ranges::find(gathered, item.data_id(), &network::TItem::data_id);
    if (known == gathered.end()) {
      *gathered.Add() = item;
      continue;
    }
    SetAmount(*known, __int128(AmountOf(*known)) + AmountOf(item));
    ExtraTickets.Set(*known, ExtraTickets(*known) + ExtraTickets(item));
  }
  items.Swap(&gathered);
}

void Utility::UpdateAddItems(std::vector<network::TItem>& items) {
  std::erase_if(items, [](auto& item) { return AmountOf(item) < 1; });
  for (network::TItem& item : items) SetAmount(item, AmountOf(item));
  std::ranges::stable_sort(items, {}, &network::TItem::data_id);
  for (auto [big, plain] : plainOfBig) {
    auto isPlain = [plain](auto& item) { return item.data_id() == plain; };
    for (size_t i = 0; i < items.size(); i++) {
      if (items[i].data_id() != big) continue;
      __int128 amount = __int128(AmountOf(items[i])) * bigUnit;
      // Once the first big entry has become the plain one, later entries of the same currency find
      // it here and are merged. 3 big coins and 50 coins make 300,000,050.
      auto known = std::ranges::find_if(items, isPlain);
      if (known == items.end()) {
        items[i].set_data_id(plain);
        SetAmount(items[i], amount);
      } else {
        SetAmount(*known, AmountOf(*known) + amount);
        // Erased only after `known` was written, as erasing may invalidate it. The index steps
        // back because the next item moves into this place.
        items.erase(items.begin() + int(i--));
      }
    }
  }
}
