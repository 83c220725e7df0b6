#include "game/tour/Tour.h"

// The display, for a player who was made up: the town, a fight, the menu.
STATION(16, LobbyDisplay) {
  co_await TapOn("Gallery/Lobby");
  co_await Sees("Gallery_Lobby/Quest");
  co_await TakePicture("lobby");
  co_await TapOn("Gallery_Lobby/Fight");
  co_await TapOn("Gallery_Lobby/Hit");
  co_await TapOn("Gallery_Lobby/Earn");
  co_await TakePicture("lobby-fight");
  co_await TapOn("Gallery_Lobby/Menu");
  co_await Sees("Popup_LobbyMenu");
  co_await TakePicture("lobby-menu");
  co_await TapOn("Popup_LobbyMenu/Languages");
  co_await Sees("Popup_Language");
  co_await TapOn("Popup_Language/Close");
  co_await TapOn("Gallery_Lobby/Close");
  co_await SeesNoMore("Gallery_Lobby");
}

STATION(39, LobbyMenu) {
  co_await TapOn("LobbyHud/Menu");
  co_await Sees("Popup_LobbyMenu");
  co_await TakePicture("menu");
  co_await TapOn("Popup_LobbyMenu/Server");
  co_await Sees("Popup_SelectEdgeServer");
  co_await TapOn("Popup_SelectEdgeServer/Close");
  co_await SeesNoMore("Popup_SelectEdgeServer");
}
