#include "features/social/gifts/GiftHistory.h"

#include "core/DateManager.h"
#include "data/ResourceManager.h"
#include "engine/text/Markup.h"
#include "net/StatusCode.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/players.pb.h"
#include "rules/Gifts.h"
#include "rules/ItemParams.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/AccountWatch.h"

constexpr double moment = 0.2;  // seconds

// Sends nothing, but says who could receive it.
static network::SendItem TrialOf(int giftItemID) {
  network::SendItem request;
  request.set_item_data_id(giftItemID);
  request.set_dry_run(true);
  return request;
}

GiftHistory* GiftHistory::ActiveHistory() {
  static GiftHistory one;
  static AccountWatch account;
  if (account.HasChanged()) one = {};
  if (!MyPlayer::Get()) return nullptr;
  if (one.Row()) return &one;
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByTag(Tag::GIFT_HISTORY)) {
    if (!Utility::CheckStartUntilAt(*row)) continue;
    one.historyItemDataID = row->id;
    one.giftItemID = row->giftItemID;
    return &one;
  }
  return nullptr;
}

const ResourceItem* GiftHistory::Row() const {
  return historyItemDataID ? ResourceItem::Get(historyItemDataID) : nullptr;
}

bool GiftHistory::IsValid() const { return !Row() || Utility::CheckStartUntilAt(*Row()); }

int GiftHistory::MaxSendCount() const { return Row() ? GiftsADay(*Row()) : 0; }

int GiftHistory::RemainSendPossibleCount() const {
  return Row() ? int(GiftsOfToday(*MyPlayer::Get(), *Row(), worldClock.ServerDateTime()).left) : 0;
}

int GiftHistory::StatusOf(int64_t playerID) const {
  if (!Row()) return StatusCode::SEND_TOO_MANY_ITEMS;
  const Verdict may = MayGift(*MyPlayer::Get(), *Row(), playerID, worldClock.ServerDateTime());
  if (!may) return may.status;
  return Utility::GetValueOrDefault(playerReceivableStatuses, playerID);
}

bool GiftHistory::IsReceivable(int64_t playerID) const {
  return Utility::GetValueOrDefault(playerReceivableStatuses, playerID) == StatusCode::SUCCESS;
}

bool GiftHistory::HandleGiftStatus(const network::TPlayer& player, int& status, bool showReason) const {
  status = StatusOf(player.id());
  if (StatusCode::IsSuccess(status)) return true;
  if (showReason) Utility::ToToast(std::to_string(status), EscapeTags(player.public_().name()));
  return false;
}

void GiftHistory::Send(const network::TPlayer& player, OwnedCall<> sent) {
  if (std::exchange(isSending, true)) return;
  network::SendItem request;
  request.set_item_data_id(giftItemID);
  request.set_target_player_id(player.id());
  auto worked = [this, sent, id = player.id(), name = EscapeTags(player.public_().name())](auto&) {
    isSending = false;
    const ResourceItem* gift = ResourceItem::Get(giftItemID);
    Utility::ToToast("Toast_Gift_Sent", name, gift ? gift->name : "");
    sent();
    gameEvents.DispatchEvent(GameEventType::FRIEND_SENT_GIFT, id);
  };
  Load(nullptr, request, worked, {.failed = [this] { isSending = false; }});
}

void GiftHistory::UpdatePlayerReceivableStatuses(int64_t playerID, OwnedCall<bool> answered) {
  if (playerID == lastAskedID && lastAskedAt >= Time().utc - moment) return;
  lastAskedID = playerID;
  lastAskedAt = Time().utc;
  network::SendItem request = TrialOf(giftItemID);
  request.set_target_player_id(playerID);
  auto reply = [this, playerID, answered](const network::SendItem::Result& result) {
    playerReceivableStatuses[playerID] = result.status();
    answered(StatusCode::IsSuccess(result.status()));
  };
  WorldClient::Get().SendPacket(nullptr, request, reply, {.failed = [](int) {}});
}

void GiftHistory::UpdatePlayerReceivableStatuses(const PlayerList& players) {
  if (players.empty() || lastBulkAskedAt >= Time().utc - moment) return;
  lastBulkAskedAt = Time().utc;
  network::SendItem request = TrialOf(giftItemID);
  for (const PlayerPtr& player : players) request.add_target_player_ids(player->id());
  auto reply = [this, ids = request.target_player_ids()](const network::SendItem::Result& result) {
    for (int i = 0; i < std::min(ids.size(), result.status_codes_size()); i++) {
      playerReceivableStatuses[ids[i]] = result.status_codes(i);
    }
  };
  WorldClient::Get().SendPacket(nullptr, request, reply, {.failed = [](int) {}, .withLoading = true});
}

// --- Amounts

GiftAmounts GiftAmounts::Of(const ResourceItem& row, int64_t owned, int sentToday) {
  constexpr int mostAtOnce = 100;  // steps: each is a request of its own, for which the player waits
  const int unit = std::max(row.sendUnitCount, 0);
  const int inSteps = unit == 0 ? 0 : int(std::clamp<int64_t>(owned, 0, INT_MAX)) / unit * unit;
  int left = row.sendDailyLimit - std::clamp(sentToday, 0, std::max(row.sendDailyLimit, 0));
  return {unit, inSteps, std::min(row.sendDailyLimit < 1 ? inSteps : left, unit * mostAtOnce)};
}

GiftAmounts GiftAmounts::OfMine(const ResourceItem& row) {
  const MyPlayer& me = *MyPlayer::Get();
  return Of(row, me.GetItemCount(row.id), SentToday(me, row, worldClock.ServerDateTime()));
}

int GiftAmounts::Top() const { return unit == 0 ? 0 : std::min(owned, sendMaxCount) / unit * unit; }

int GiftAmounts::Fitted(int64_t wanted) const {
  return Top() == 0 ? 0 : int(std::clamp<int64_t>(wanted, unit, Top())) / unit * unit;
}
