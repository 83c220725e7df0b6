#include "features/social/friends/FriendRules.h"

#include "core/NameOrder.h"
#include "net/messages/players.pb.h"
#include "shell/player/MyPlayer.h"

void SortPlayers(PlayerList& players, PlayerOrder order, bool isReversed) {
  auto sortBy = [&](auto key) {
    std::ranges::stable_sort(players, {}, [&](const PlayerPtr& player) { return key(player->public_()); });
  };
  switch (order) {
    case PlayerOrder::Online:
      sortBy([](auto& one) { return one.online() ? INT64_MIN : -int64_t(one.last_connected_at()); });
      break;
    case PlayerOrder::Name:
      sortBy([](auto& one) { return Utility::NameOrder(one.name()); });
      break;
    case PlayerOrder::AnyLevel:
      sortBy([](auto& one) { return int64_t(one.level()) + one.world_level() + one.realm_level(); });
      break;
    case PlayerOrder::Level:
      sortBy([](auto& one) { return one.level(); });
  }
  if (isReversed) std::ranges::reverse(players);
}

Relation Relation::With(int64_t id) {
  const FriendManager& known = FriendManager::Get();
  return {MyPlayer::Get() && MyPlayer::Get()->ID() == id, known.IsFriend(id), known.IsFollowing(id),
          known.IsBanned(id)};
}

FriendRowButtons FriendRowButtons::Of(FriendsTab tab, Relation relation) {
  using enum FriendsTab;
  bool isStranger = !relation.isBanned && !relation.isFollowing && !relation.isFriend;
  return {.add = (tab == FIND || tab == REQUESTED) && isStranger,
          .chat = tab == FIND && relation.isFriend,
          .more = tab != REQUESTED,
          .remove = tab == REQUESTED && isStranger};
}
