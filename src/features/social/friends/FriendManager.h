#pragma once
// Whom the player knows, as the world server told it last. Screens read the lists and redraw on FRIEND_LIST_CHANGED.
#include <cstdint>
#include <string>
#include <vector>

#include "core/EventBus.h"
#include "engine/object/OwnedCall.h"
#include "net/messages/Names.h"
#include "net/records/Records.h"
#include "prefs/GamePrefs.h"

using PlayerPtr = RecordPtr<network::TPlayer>;
using PlayerList = std::vector<PlayerPtr>;

// Players by their ids, in the order in which they first came.
class PlayerMap {
 public:
  const PlayerList& Values() const { return players; }
  PlayerPtr Find(int64_t id) const;  // null when there is none

  void Put(PlayerPtr player);
  void Remove(int64_t id);

 private:
  PlayerList players;
};

class FriendManager final : EventListener {
 public:
  static FriendManager& Get();

  bool initialized = false;  // the lists have come
  PlayerMap friends;
  PlayerMap followers, followings;  // who has asked the player to be friends, and whom the player has asked
  PlayerMap recommends, bannedPlayers;

  bool IsFriend(int64_t id) const { return bool(friends.Find(id)); }
  bool IsFollower(int64_t id) const { return bool(followers.Find(id)); }
  bool IsFollowing(int64_t id) const { return bool(followings.Find(id)); }
  bool IsBanned(int64_t id) const { return bool(bannedPlayers.Find(id)); }

  // --- Requests that the player has not seen
  bool badgeNewFriends = false;
  int64_t checkedLastFollow = 0;  // the newest that was seen
  void UpdateBadgeNewFriends(bool value);

  // --- `done` is called once it has worked and the lists are new. After a refusal, or a No, nothing more happens.
  using Done = OwnedCall<>;
  void GetFriends(Done done = {}, bool withLoading = false);
  void WhenLoaded(Done loaded, bool withLoading = false);  // at once when the lists are there
  void AddFriend(int64_t playerID, Done done = {}, bool withLoading = false);
  void AddFriend(const network::TPlayer& player, Done done = {}, bool withLoading = false);  // asks first
  void AllowFriend(const network::TPlayer& player, Done done = {}) { AddFriend(player, std::move(done)); }
  // Asks first about a friend. A request is declined at once.
  void RemoveFriend(const network::TPlayer& player, Done done = {}, bool withLoading = false);
  // Strangers only
  void SearchPlayers(const std::string& keyword, OwnedCall<const PlayerList&> found);

  void HandleGetFriendsResult(const network::GetFriends_Result& result);
  void AddBannedPlayer(PlayerPtr player);
  void RemoveBannedPlayer(int64_t id);
  void Clear();

  // Those with unread lines, then those who are online; among equals whoever chatted last.
  static void SortFriends(PlayerList& players);

 private:
  FriendManager() { worldEvents.AddListener(this); }
  void HandleEvent(const GameEvent& event) override;
};

namespace Friends {
bool HasNew();  // a friend's unread line, or a request that the player has not seen
}
