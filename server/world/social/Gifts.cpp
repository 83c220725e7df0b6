// The daily gift to friends, which costs nothing, and items that clan mates give each other. Both come by mail.
#include "rules/Gifts.h"
#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "net/messages/items/using.pb.h"
#include "net/records/Parameters.h"
#include "rules/ItemParams.h"
#include "server/Players.h"
#include "server/edge/residents/Answers.h"
#include "server/model/Items.h"
#include "server/model/Mail.h"
#include "server/model/Periods.h"
#include "server/model/model.pb.h"
#include "server/world/account/Residents.h"
#include "server/world/social/Social.h"
#include "server/world/social/acquaintances.pb.h"

using network::SendItem;

namespace {

// The row that says how many friends may get this item in a day; null when it is no such gift.
const ResourceItem* DailyGiftOf(int dataID) {
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByTag(Tag::GIFT_HISTORY)) {
    if (row->giftItemID == dataID && IsRunning(row->startAt, row->untilAt)) return row;
  }
  return nullptr;
}

int ReceivedToday(Account& account) {
  const auto& kept = account.Kept<network::TAcquaintances>();
  return kept.gifts_date() == NumberOf(Period::DAY) ? kept.gifts_received() : 0;
}

int StatusOfDailyGift(Account& me, const ResourceItem& rule, int64_t targetID) {
  Account* target = me.accounts.Find(targetID);
  if (!target || !AreFriends(me, *target)) return StatusCode::NOT_FRIEND;
  if (const Verdict may = MayGift(me, rule, targetID, ServerDate()); !may) return may.status;
  return ReceivedToday(*target) >= GiftsReceivedADay(rule) ? StatusCode::TARGET_RECEIVED_TOO_MANY_ITEMS
                                                           : StatusCode::SUCCESS;
}

// The steps of one gift come as one mail, which keeps its id: the other may be looking at it.
void Deliver(Account& sender, Account& target, int dataID, int count) {
  if (IsResident(target)) return;  // who never looks
  auto& mails = *target.Kept<network::TMailbox>().mutable_mails();
  int64_t id = 0;
  if (!mails.empty() && mails.rbegin()->sender_id() == sender.Player().id() &&
      mails.rbegin()->item().data_id() == dataID && GetItemCount(mails.rbegin()->item()) < INT_MAX - count) {
    count += int(GetItemCount(mails.rbegin()->item()));
    id = mails.rbegin()->id();
    mails.RemoveLast();
  }
  SendMail(
      target,
      {.text = "Mail_Gift\t" + sender.Player().public_().name(), .gifts = {GiftOf(dataID, count)}, .sender = &sender});
  if (id != 0) mails.rbegin()->set_id(id);
}

void SendDailyGift(Account& me, const ResourceItem& rule, Account& target) {
  network::TItem& record = RecordOf(me, rule.id);
  if (CounterPeriod(record) != NumberOf(Period::DAY)) record.clear_option();
  CounterPeriod.Set(record, NumberOf(Period::DAY));
  record.mutable_option()->add_player_ids(target.Player().id());
  auto& kept = target.Kept<network::TAcquaintances>();
  kept.set_gifts_received(ReceivedToday(target) + 1);
  kept.set_gifts_date(NumberOf(Period::DAY));
  Deliver(me, target, rule.giftItemID, 1);
}

void SendToClanMate(Account& me, const ResourceItem& row, Account& target) {
  if (!AreClanMates(me, target)) throw Refusal{StatusCode::NOT_JOINED_CLAN, "Refusal_NoClanMate"};
  Demand(MaySend(me, row, ServerDate()));
  Pay(me, row.id, row.sendUnitCount);
  CountIn(Period::DAY, me, CounterOf(ItemIDs::DAILY_SEND_LIMIT_0, row.id), row.sendUnitCount);
  Deliver(me, target, row.id, row.sendUnitCount);
}

SendItem::Result Send(WorldPlayer& player, const SendItem& request) {
  Account& me = player.Me();
  SendItem::Result result;
  const ResourceItem* rule = DailyGiftOf(request.item_data_id());
  if (!rule) {
    const ResourceItem& row = RowOf(request.item_data_id());
    if (request.dry_run()) throw Refusal{StatusCode::BAD_REQUEST};
    SendToClanMate(me, row, OtherPlayer(me, request.target_player_id()));
  } else if (request.target_player_ids().empty()) {
    if (int status = StatusOfDailyGift(me, *rule, request.target_player_id()); status < 0) throw Refusal{status};
    if (!request.dry_run()) SendDailyGift(me, *rule, OtherPlayer(me, request.target_player_id()));
  } else {
    if (!request.dry_run()) throw Refusal{StatusCode::BAD_REQUEST};
    for (int64_t id : request.target_player_ids()) result.add_status_codes(StatusOfDailyGift(me, *rule, id));
  }
  if (!request.dry_run()) AnswerSoon(player.servers, OtherPlayer(me, request.target_player_id()), me, "Thanks");
  return result;
}

const Handlers handlers{Send};

}  // namespace
