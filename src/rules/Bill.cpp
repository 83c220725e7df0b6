/*
 * Adds up a bill line by line and checks each running sum against what the owner has, so the first
 * line that goes over decides the refusal. Lines of the same item share one sum.
 */
#include "rules/Bill.h"

#include <map>

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "rules/Items.h"
#include "rules/Owner.h"

static Verdict Lacks(int dataID, const ResourceItem* row) {
  switch (dataID) {
    case ItemIDs::COIN:
      return {StatusCode::NOT_ENOUGH_GAME_MONEY};
    case ItemIDs::RUBY:
      return {StatusCode::NOT_ENOUGH_CASH_MONEY};
    case ItemIDs::CLAN_TOKEN:
      return {StatusCode::NOT_ENOUGH_CLAN_MONEY};
  }
  const bool isTicket = row && row->type == ItemType::TICKET;
  return {isTicket ? StatusCode::NOT_ENOUGH_TICKET : StatusCode::NOT_ENOUGH_ITEM};
}

Verdict MayPay(const Owner& owner, const Bill& bill, int64_t times) {
  std::map<int, __int128> sums;
  for (auto [dataID, count] : bill) {
    if (dataID == 0 || count <= 0) continue;
    const ResourceItem* row = ResourceItem::Get(dataID);
    // A piece can't be paid through a bill, however many the owner has.
    if (row && IsPiece(*row)) return {StatusCode::NOT_ENOUGH_ITEM};
    // With 100 coins, two lines of 60 fail at the second, as 120 > 100. The product is taken in
    // 128 bits so that a large `times` can't overflow it.
    if ((sums[dataID] += __int128(count) * times) > AmountOf(owner, dataID)) return Lacks(dataID, row);
  }
  return {};
}
