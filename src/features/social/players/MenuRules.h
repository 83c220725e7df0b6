#pragma once
// Which buttons the menu of a player has, and how a profile names the player.
#include <optional>
#include <string>

#include "features/social/friends/FriendRules.h"
#include "features/social/players/Players.h"
#include "net/messages/Names.h"

struct Picture;

struct MenuFacts {
  PlayerMenuType type;
  Relation relation;

  bool hasRoom = false, isRoomIdle = true, isRoomStarted = false, isRoomMaster = false, isDuelMap = false;

  bool isClanMate = false, isClanMaster = false;
  bool maySubMasterKick = false;
  int myRole = 0;
  std::optional<int> targetRole;  // see ClanRole

  static MenuFacts Of(PlayerMenuType type, const network::TPlayer& target);
};

struct MenuButtons {
  bool block, unblock, inviteMakgora, kickRoomPlayer;
  bool addFriend, message, playWith, removeFriend, invite;
  bool leaveClan, kickClan, setClanRole, giveClan, sendGift;

  static MenuButtons Of(const MenuFacts& facts);
};

std::string GetGradedName(const network::TPlayerPublic& player);  // a text with tags; the name is literal in it
const Picture* GetFlag(std::string_view country);                 // null for anything but a known one
