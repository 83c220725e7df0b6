/*
 * Decides whether a player may send something today and which refusal to show. The gift of the day
 * keeps its receivers as player ids in one item record, so the length of that list is also the
 * number of gifts used. Items for clan mates go by a daily counter for each item instead. Nothing
 * is booked here; the functions only read the owner's records.
 */
#include "rules/Gifts.h"

#include <algorithm>

#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Bill.h"
#include "rules/ItemParams.h"
#include "rules/Owner.h"

std::vector<int64_t> GiftedToday(const Owner& owner, const ResourceItem& day, DateTime now) {
  const network::TItem* record = owner.ItemRecord(day.id);
  // A record left from an earlier day counts as empty, so the list needs no reset at midnight.
  if (!record || CounterPeriod(*record) != NumberOf(Period::DAY, now)) return {};
  return {record->option().player_ids().begin(), record->option().player_ids().end()};
}

Allowance GiftsOfToday(const Owner& owner, const ResourceItem& day, DateTime now) {
  const int most = GiftsADay(day);
  return {std::max(most - int(GiftedToday(owner, day, now).size()), 0), most};
}

Verdict MayGift(const Owner& owner, const ResourceItem& day, int64_t friendID, DateTime now) {
  // The quota is tested first, so a player without gifts left hears of that even for a friend who
  // already has one.
  if (GiftsOfToday(owner, day, now).left < 1) return {StatusCode::SEND_TOO_MANY_ITEMS};
  const bool hasOne = std::ranges::count(GiftedToday(owner, day, now), friendID) > 0;
  return {hasOne ? StatusCode::SEND_ITEM_PLAYER_DUPLICATED : StatusCode::SUCCESS};
}

int SentToday(const Owner& owner, const ResourceItem& item, DateTime now) {
  return CountedIn(Period::DAY, owner, CounterOf(ItemIDs::DAILY_SEND_LIMIT_0, item.id), now);
}

Verdict MaySend(const Owner& owner, const ResourceItem& item, DateTime now) {
  if (!item.sendable || item.sendUnitCount < 1) return {StatusCode::BAD_REQUEST};
  // A limit below 1 means none. With a limit of 10, steps of 3 and 8 sent, 3 is more than the 2
  // left, so the whole step is refused.
  if (item.sendDailyLimit >= 1 && item.sendUnitCount > item.sendDailyLimit - SentToday(owner, item, now))
    return {StatusCode::SEND_TOO_MANY_ITEMS, "Popup_SendGift_Toast_DailyLimit"};
  const Verdict enough = MayPay(owner, {{item.id, item.sendUnitCount}});
  return enough ? enough : Verdict{enough.status, "Popup_SendGift_Toast_NotEnoughItem"};
}

Verdict MayNameInviter(const Owner& owner) {
  const int level = GameData::Get().GetInt("NameInviterMinLevel", 1);
  if (owner.PlayerRecord().public_().level() >= level) return {};
  return {StatusCode::NOT_ENOUGH_LEVEL, "Popup_EventFriendInvite_Level", {level}};
}
