#pragma once
// The orders in which lists show players, and what a row of the friends screen offers.
#include "features/social/friends/FriendManager.h"

// Online: then those who were here last. AnyLevel: the sum of all three.
ENUM(PlayerOrder, Online, Name, AnyLevel, Level)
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
