#pragma once
// What opens when a player is tapped, for every list and screen that shows one. As links:
//
//   Popup_PlayerInfo:ID     Popup_PlayerMenu:ID:TYPE (somebody in the room)     Popup_FriendChat:ID (a friend)
#include "engine/base/Enum.h"
#include "features/social/friends/FriendManager.h"

class UIPopup;

void ShowPlayerInfo(int64_t playerID);  // the profile, also the own one
void ShowReport(int64_t playerID);

// Where the player was tapped. CLAN is for members of the own clan, with their `clan` part.
ENUM(PlayerMenuType, INFO, FIELD, CLAN, FRIENDS, PARTY)

// Beside the pointer, in the place of one that is open. `changed` hears of a friendship that it made or ended; what it
// does to the clan is told by UPDATE_MY_CLAN.
Ref<UIPopup> ShowPlayerMenu(PlayerMenuType type, const network::TPlayer& target, FriendManager::Done changed = {});
void HidePlayerMenu();

void ShowFriendChat(const network::TPlayer& player);
void ShowGiftList(const network::TPlayer& clanMate);

// The player chooses one of the friends: to chat with, or from the server's own list.
void SelectFriendToChat(OwnedCall<int64_t> chosen);
void SelectPlayer(OwnedCall<int64_t> chosen);

// Into that player's room, on whichever edge server that is; 0 for this one.
void FollowPlayer(int64_t playerID, int edgeServerID);
