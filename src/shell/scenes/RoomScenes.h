#pragma once
// The scene follows the room in which the edge server has put the player.
#include "engine/base/Upcall.h"
#include "net/messages/Names.h"

void HandleJoinedRoom(const network::JoinRoom_Result& joined);
void DestroyRoom();
void DestroyMyPlayer();  // and the room
void LeaveRoom();        // the loading indicator shows until the server has answered

// The rooms lie above this folder, so they fill this in.
struct RoomHooks {
  // The player has entered one; the scene for it begins soon.
  Upcall<void(const network::JoinRoom_Result& joined)> begin;
  Upcall<void()> end;
  Upcall<int()> mapID;  // 0 outside of rooms
  // Whatever leads out of a game that is played, but for its own exit, goes on after the question of that one.
  Upcall<void(std::function<void()> goOn)> leaveGame{[](const std::function<void()>& goOn) { goOn(); }};
};
inline RoomHooks roomHooks;
