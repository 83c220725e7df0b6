/*
 * Checks how a list of received items is rewritten in place before it is shown. Big coins become
 * coins and join those already in the list, lines that hold nothing vanish, and two lines of
 * rubies stay apart.
 */
#include "rules/Items.h"

#include <gtest/gtest.h>

#include "core/ItemIDs.h"
#include "net/messages/items.pb.h"

TEST(Items, AreMadeFitToBeShown) {
  using Amounts = std::vector<std::pair<int, int64_t>>;
  using namespace ItemIDs;
  // One big coin is worth 100'000'000 coins, so 25 and 1 of them give a sum beyond 32 bits.
  // INT64_MAX of big experience stays at INT64_MAX instead of overflowing.
  for (auto& [received, shown] : {std::pair<Amounts, Amounts>{{{BIG_COIN, 3}}, {{COIN, 300'000'000}}},
                                  {{{COIN, 500}, {BIG_COIN, 3}, {5, 7}, {4, 0}}, {{COIN, 300'000'500}, {5, 7}}},
                                  {{{BIG_COIN, 25}, {BIG_COIN, 1}}, {{COIN, 2'600'000'000}}},
                                  {{{RUBY, 2}, {RUBY, 3}}, {{RUBY, 2}, {RUBY, 3}}},
                                  {{{BIG_EXP, INT64_MAX}}, {{EXP, INT64_MAX}}}}) {
    std::vector<network::TItem> items;
    for (auto [id, amount] : received) {
      network::TItem& item = items.emplace_back();
      item.set_data_id(id);
      // Amounts below 100 go into count and others into int64_count, so both fields are put to
      // use.
      amount < 100 ? item.set_count(int(amount)) : item.set_int64_count(amount);
    }
    Utility::UpdateAddItems(items);
    Amounts result;
    for (auto& item : items) result.emplace_back(item.data_id(), std::max<int64_t>(item.count(), item.int64_count()));
    EXPECT_EQ(result, shown);
  }
}
