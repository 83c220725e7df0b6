#pragma once
// The orders in which lists show players, and what a row of the friends screen offers.
#include "features/social/friends/FriendManager.h"

enum class PlayerOrder {
  Online,    // then those who were here last
  Name,      //
  AnyLevel,  // the sum of all three
  Level
};
// Equals stay as they are, and so does all for an unknown order.
void SortPlayers(PlayerList& players, PlayerOrder order, bool isReversed);

ENUM(FriendsTab, LIST, FIND, REQUESTED, BLOCK)

// What one player is to the one who plays.
struct Relation {
  bool isMe = false, isFriend = false, isFollowing = false, isBanned = false;

  static Relation With(int64_t playerID);
};

struct FriendRowButtons {
  bool add, chat, more, remove;

  static FriendRowButtons Of(FriendsTab tab, Relation relation);
};
