#include "features/social/friends/FriendManager.h"

#include "engine/text/Markup.h"
#include "features/social/chat/ChatManager.h"
#include "net/StatusCode.h"
#include "net/messages/packet.pb.h"
#include "net/messages/social.pb.h"
#include "shell/AfterLogin.h"
#include "shell/Ask.h"
#include "shell/BadgeSource.h"
#include "shell/scenes/AccountWatch.h"

using network::TPlayer;

PlayerPtr PlayerMap::Find(int64_t id) const {
  auto found = std::ranges::find(players, id, &TPlayer::id);
  return found == players.end() ? nullptr : *found;
}

void PlayerMap::Put(PlayerPtr player) { ::Put(players, player, Find(player->id())); }

void PlayerMap::Remove(int64_t id) { std::erase(players, Find(id)); }

FriendManager& FriendManager::Get() {
  static FriendManager one;
  static AccountWatch account;
  if (account.HasChanged()) {
    one.Clear();
    one.initialized = one.badgeNewFriends = false;
    one.checkedLastFollow = 0;
  }
  return one;
}

// --- The lists

const AfterLogin listen([] { FriendManager::Get(); });  // the server tells them by itself

void FriendManager::GetFriends(Done done, bool withLoading) {
  auto reply = [done](const network::GetFriends::Result& result) {
    if (!GameManager::Get().HandleCommonStatus(result)) return;
    Get().HandleGetFriendsResult(result);
    done();
  };
  auto failed = [withLoading](int status) {
    if (withLoading) clientHooks.showFailure(status);
  };
  WorldClient::Get().SendPacket(nullptr, network::GetFriends(), reply, {.failed = failed, .withLoading = withLoading});
}

void FriendManager::WhenLoaded(Done loaded, bool withLoading) {
  initialized ? loaded() : GetFriends(std::move(loaded), withLoading);
}

void FriendManager::HandleEvent(const GameEvent& event) {
  auto* packet = event.args[0].As<network::Packet>();
  if (!packet || packet->id() != 0 || packet->type() != network::Packet::GetFriendsResult) return;
  auto pushed = Utility::Get<network::GetFriends::Result>(*packet);
  if (StatusCode::IsSuccess(pushed.status())) Get().HandleGetFriendsResult(pushed);
}

void FriendManager::HandleGetFriendsResult(const network::GetFriends::Result& result) {
  auto fill = [](PlayerMap& map, const PlayerList& players) {
    for (const PlayerPtr& player : players) map.Put(player);
  };
  if (std::exchange(initialized, true)) Clear();
  PlayerList sorted = ToPointers(result.friends());
  SortFriends(sorted);
  fill(friends, sorted);
  fill(followers, ToPointers(result.followers()));
  fill(followings, ToPointers(result.followings()));
  fill(recommends, ToPointers(result.recommends()));
  for (const PlayerPtr& player : ToPointers(result.banned_players())) AddBannedPlayer(player);
  const PlayerList& asking = followers.Values();
  UpdateBadgeNewFriends(!asking.empty() && asking.back()->id() != checkedLastFollow);
  gameEvents.DispatchEvent(GameEventType::FRIEND_LIST_CHANGED);
}

void FriendManager::SortFriends(PlayerList& players) {
  std::ranges::stable_sort(players, std::greater(), [](const PlayerPtr& player) {
    ChatPtr chat = ChatManager::Get().GetChatByTargetID(player->id());
    bool hasNews = chat && chat->IsNew();
    return std::tuple(hasNews, !hasNews && player->public_().online(), chat ? chat->updatedAt : 0);
  });
}

void FriendManager::Clear() { friends = followers = followings = recommends = bannedPlayers = {}; }

void FriendManager::AddBannedPlayer(PlayerPtr player) {
  bannedPlayers.Put(std::move(player));
  gameEvents.DispatchEvent(GameEventType::FRIEND_LIST_CHANGED);
}

void FriendManager::RemoveBannedPlayer(int64_t id) {
  bannedPlayers.Remove(id);
  gameEvents.DispatchEvent(GameEventType::FRIEND_LIST_CHANGED);
}

void FriendManager::UpdateBadgeNewFriends(bool value) {
  if (std::exchange(badgeNewFriends, value) != value) gameEvents.DispatchEvent(GameEventType::MY_BADGES_UPDATED);
}

// --- Making and ending friendships

template <class Request>
static void ChangeFriends(int64_t playerID, FriendManager::Done done, bool withLoading) {
  Load(nullptr, About<Request>(playerID), [done](auto&) { FriendManager::Get().GetFriends(done); },
       {.failed = [] { gameEvents.DispatchEvent(GameEventType::FRIEND_LIST_CHANGED); },  // its row waits for an answer
        .withLoading = withLoading});
}

void FriendManager::AddFriend(int64_t playerID, Done done, bool withLoading) {
  ChangeFriends<network::AddFriend>(playerID, std::move(done), withLoading);
}

void FriendManager::AddFriend(const TPlayer& player, Done done, bool withLoading) {
  Confirm(nullptr, L("AlertAddFriend", EscapeTags(player.public_().name())),
          [=, id = player.id()] { Get().AddFriend(id, done, withLoading); });
}

void FriendManager::RemoveFriend(const TPlayer& player, Done done, bool withLoading) {
  auto remove = [=, id = player.id()] { ChangeFriends<network::RemoveFriend>(id, done, withLoading); };
  if (!IsFriend(player.id())) return remove();
  Confirm(nullptr, L("AlertRemoveFriend", EscapeTags(player.public_().name())), remove);
}

void FriendManager::SearchPlayers(const std::string& keyword, OwnedCall<const PlayerList&> found) {
  network::SearchPlayer request;
  request.set_keyword(keyword);
  auto worked = [found](const network::SearchPlayer::Result& result) {
    PlayerList players = ToPointers(result.players());
    std::erase_if(players, [&known = Get()](const PlayerPtr& one) {
      return known.IsFriend(one->id()) || known.IsFollower(one->id()) || known.IsFollowing(one->id());
    });
    found(players);
  };
  Load(nullptr, request, worked, {.withLoading = false});
}

// --- The badge

bool Friends::HasNew() {
  return ChatManager::Get().BadgeNewDirectMessagesFromFriend() || FriendManager::Get().badgeNewFriends;
}

using enum GameEventType;
const BadgeSource news("Friends",
                       {CHAT_LIST_UPDATED, CHAT_UPDATED, CHAT_MESSAGES_UPDATED, CHAT_MESSAGES_READ, MY_BADGES_UPDATED,
                        FRIEND_LIST_CHANGED},
                       Friends::HasNew);
