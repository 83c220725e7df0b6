#include "rules/Bill.h"

#include <map>

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "rules/Items.h"
#include "rules/Owner.h"

using network::TItem;

namespace {

Verdict Lacks(int dataID, const ResourceItem* row) {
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

}  // namespace

Verdict MayPay(const Owner& owner, const Bill& bill, int64_t times) {
  std::map<int, __int128> sums;
  for (auto [dataID, count] : bill) {
    if (dataID == 0 || count <= 0) continue;
    const ResourceItem* row = ResourceItem::Get(dataID);
    if (row && IsPiece(*row)) return {StatusCode::NOT_ENOUGH_ITEM};
    if ((sums[dataID] += __int128(count) * times) > AmountOf(owner, dataID)) return Lacks(dataID, row);
  }
  return {};
}

bool IsPiece(const ResourceItem& row) { return row.ContainsTag(Tag::UNSTACKABLE_ITEM); }

void Gather(google::protobuf::RepeatedPtrField<TItem>& items) {
  auto amountOf = [](const TItem& item) { return std::max<int64_t>(item.count(), item.int64_count()); };
  google::protobuf::RepeatedPtrField<TItem> gathered;
  for (const TItem& item : items) {
    const ResourceItem* row = ResourceItem::Get(item.data_id());
    auto known = row && IsPiece(*row) ? gathered.end() : std::ranges::find(gathered, item.data_id(), &TItem::data_id);
    if (known == gathered.end()) {
      *gathered.Add() = item;
      continue;
    }
    SetAmount(*known, __int128(amountOf(*known)) + amountOf(item));
    known->set_param3(known->param3() + item.param3());  // of a ticket: extra ones
  }
  items.Swap(&gathered);
}
