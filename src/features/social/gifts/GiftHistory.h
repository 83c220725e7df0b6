#pragma once
// The small gift that a few friends a day can be sent, and how much of other items may go to clan mates.
#include <map>

#include "features/social/friends/FriendManager.h"
#include "rules/Periods.h"

struct ResourceItem;

class GiftHistory {
 public:
  // Null while no row with the tag GIFT_HISTORY has been running. It stays when that one is over.
  static GiftHistory* ActiveHistory();

  bool IsValid() const;      // its row runs
  int MaxSendCount() const;  // a day
  int RemainSendPossibleCount() const;

  bool CanSend(const network::TPlayer& player) const {
    int status;
    return HandleGiftStatus(player, status, false);
  }
  bool HandleGiftStatus(const network::TPlayer& player, int& status, bool showReason) const;  // see StatusCode
  bool IsReceivable(int64_t playerID) const;  // as far as the server has said

  void Send(const network::TPlayer& player, OwnedCall<> sent = {});  // raises FRIEND_SENT_GIFT

  // Asks the server who could be sent one. The same question is not asked twice within a moment.
  void UpdatePlayerReceivableStatuses(int64_t playerID, OwnedCall<bool> answered);
  void UpdatePlayerReceivableStatuses(const PlayerList& players = FriendManager::Get().friends.Values());

 private:
  const ResourceItem* Row() const;
  int StatusOf(int64_t playerID) const;

  int historyItemDataID = 0, giftItemID = 0;
  std::map<int64_t, int> playerReceivableStatuses;
  bool isSending = false;
  int64_t lastAskedID = 0;
  double lastAskedAt = 0, lastBulkAskedAt = 0;
};

// How much of an item may be chosen for a gift: whole steps, of what is owned and within the day's limit.
struct GiftAmounts {
  int unit;
  int owned;         // in whole steps
  int sendMaxCount;  // what the day leaves, and can be sent at once

  static GiftAmounts Of(const ResourceItem& row, int64_t owned, int sentToday);
  static GiftAmounts OfMine(const ResourceItem& row);

  int Top() const;                   // 0 when not even one step is possible
  int Fitted(int64_t wanted) const;  // from one step to Top
};
