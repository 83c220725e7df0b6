// The veteran can open every box and craft every recipe of the bag.
#include "data/ResourceItem.h"
#include "data/Tag.h"
#include "server/Prepared.h"
#include "server/model/Items.h"

constexpr Charge stock[] = {{1500001, 120}, {1500002, 45}, {1500003, 26}, {1500011, 12}, {1500012, 4}, {1500021, 5},
                            {53001, 12},    {50701, 60},   {50702, 90},   {50703, 70},   {50704, 3},   {10202, 5},
                            {10203, 4},     {31002, 3},    {1500013, 1},  {1500301, 2}};

const Prepared veteran("veteran", [](Account& account) {
  for (auto [dataID, count] : stock) {
    network::TItem gift = GiftOf(dataID, count - CountOf(account, dataID));
    if (RowOf(dataID).ContainsTag(Tag::REROLL_GACHA)) gift.set_days(3);
    Give(account, gift);
  }
});
