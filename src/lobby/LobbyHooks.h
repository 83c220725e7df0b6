#pragma once
// What the lobby asks of features that have more than a screen to open. Each fills in its own, once, in a .cpp file.
#include "engine/base/Upcall.h"
#include "net/messages/Names.h"

struct LobbyHooks {
  // --- The event board
  Upcall<void(const network::GetNotices_Result& notices)> handleGetNotices;
  // Opens the attendance sheet that is due, if one is; with `isNotice` the board in its place.
  Upcall<void(bool isNotice)> checkAttendance;
  // A reward that came by itself: its sheet shows it when it opens next.
  Upcall<void(const network::ShowEventAttendance& reward)> keepAttendance;

  // --- Others
  Upcall<bool()> closeChatInput;  // the back key; false when it was not open
};
inline LobbyHooks lobbyHooks;
