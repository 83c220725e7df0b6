#pragma once
// What the lobby asks of features that have more than a screen to open. Each fills in its own, once, in a .cpp file.
#include <functional>

namespace network {
class GetNotices_Result;
class ShowEventAttendance;
}  // namespace network

struct LobbyHooks {
  // --- The event board
  std::function<void(const network::GetNotices_Result& notices)> handleGetNotices = [](auto&) {};
  // Opens the attendance sheet that is due, if one is; with `isNotice` the board in its place.
  std::function<void(bool isNotice)> checkAttendance = [](bool) {};
  // A reward that came by itself: its sheet shows it when it opens next.
  std::function<void(const network::ShowEventAttendance& reward)> keepAttendance = [](auto&) {};

  // --- Others
  std::function<bool()> closeChatInput = [] { return false; };  // the back key; false when it was not open
};
inline LobbyHooks lobbyHooks;
