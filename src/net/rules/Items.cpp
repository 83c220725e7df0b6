/*
 * Converts the amounts and ids that item records hold. UpdateAddItems drops empty items, writes
 * each amount to both counts and then folds big currencies into plain ones, with AmountOf and
 * SetAmount as the only way to read and write an amount.
 */
#include "net/rules/Items.h"

#include <algorithm>
#include <climits>

#include "core/ItemIDs.h"
#include "net/messages/items.pb.h"

namespace {

constexpr int64_t bigUnit = 100'000'000;
constexpr std::pair<int, int> plainOfBig[] = {{ItemIDs::BIG_REALM_EXP, ItemIDs::REALM_EXP},
                                              {ItemIDs::BIG_WORLD_EXP, ItemIDs::WORLD_EXP},
                                              {ItemIDs::BIG_EXP, ItemIDs::EXP},
                                              {ItemIDs::BIG_COIN, ItemIDs::COIN}};

// A record may have just one of its two counts filled, or the smaller one capped, so the larger
// one is right.
int64_t AmountOf(const network::TItem& item) { return std::max<int64_t>(item.count(), item.int64_count()); }

}  // namespace

PlainCurrency ToPlainCurrency(int dataID) {
  for (auto [big, plain] : plainOfBig) {
    if (dataID == big) return {plain, bigUnit};
  }
  return {dataID};
}

// An id of 2147483650 is kept as 1 in param4 and 3 in param1: 1 * 2147483647 + 3.
// SetRerollTargetID has to cut it by the same divisor.
int64_t RerollTargetID(const network::TItem& ticket) { return int64_t(ticket.param4()) * INT32_MAX + ticket.param1(); }

void SetRerollTargetID(network::TItem& ticket, int64_t id) {
  ticket.set_param1(int(id % INT32_MAX));
  ticket.set_param4(int(id / INT32_MAX));
}

void SetAmount(network::TItem& item, __int128 amount) {
  // Both counts stop at their maximum instead of wrapping: 3,000,000,000 fits `int64_count`, while
  // `count` gets 2147483647.
  item.set_int64_count(int64_t(std::min<__int128>(amount, INT64_MAX)));
  item.set_count(int(std::min<__int128>(amount, INT_MAX)));
}

void Utility::UpdateAddItems(std::vector<network::TItem>& items) {
  std::erase_if(items, [](auto& item) { return AmountOf(item) < 1; });
  for (network::TItem& item : items) SetAmount(item, AmountOf(item));
  for (auto [big, plain] : plainOfBig) {
    auto isPlain = [plain](auto& item) { return item.data_id() == plain; };
    for (size_t i = 0; i < items.size(); i++) {
      if (items[i].data_id() != big) continue;
      // 128 bits, as a large 64-bit amount times a hundred million would overflow.
      __int128 amount = __int128(AmountOf(items[i])) * bigUnit;
      auto known = std::ranges::find_if(items, isPlain);
      if (known == items.end()) {
        // Without a plain entry this one becomes it, and a further big entry of that currency
        // finds it and is added: 2 big coins and 5 coins end as 200,000,005 coins.
        items[i].set_data_id(plain);
        SetAmount(items[i], amount);
      } else {
        SetAmount(*known, AmountOf(*known) + amount);
        // The next item moves into this place, so the index steps back to meet it. At 0 it wraps,
        // and the loop's increment brings it back to 0.
        items.erase(items.begin() + int(i--));
      }
    }
  }
  // Stable, so entries with the same id keep the order in which they came.
  std::ranges::stable_sort(items, {}, &network::TItem::data_id);
}
