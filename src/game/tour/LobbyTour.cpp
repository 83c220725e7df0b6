#include "data/ResourceMap.h"
#include "game/tour/Tour.h"
#include "shell/rooms/QuickMove.h"

// The display, for a player who was made up: the town, a fight, the menu.
STATION(16, LobbyDisplay) {
  co_await TapOn("Gallery/Lobby");
  co_await Sees("Gallery_Lobby/Quest");
  co_await TakePicture("lobby");
  co_await TapOn("Gallery_Lobby/Fight");
  co_await TapOn("Gallery_Lobby/Hit");
  co_await TapOn("Gallery_Lobby/Earn");
  co_await Sees("Popup_PowerUp");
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
  co_await TapOn("Hud/Infos");
  co_await TakePicture("board");
  co_await TapOn("Hud/Prev");
  co_await TakePicture("board-gains");
  co_await TapOn("Hud/Infos");
  co_await TapOn("Hud/Gold");
  co_await Sees("Popup_SceneLobby_GoodsSelector");
  co_await TakePicture("goods");
  co_await TapOn("Popup_SceneLobby_GoodsSelector/Cell");
  co_await SeesNoMore("Popup_SceneLobby_GoodsSelector");
  co_await TapOn("Hud/Menu");
  co_await Sees("Popup_LobbyMenu");
  co_await TakePicture("menu");
  co_await TapOn("Popup_LobbyMenu/Server");
  co_await Sees("Popup_SelectEdgeServer");
  co_await TapOn("Popup_SelectEdgeServer/Close");
  co_await SeesNoMore("Popup_SelectEdgeServer");
}

// A room that calls out its waves, and in which there is only the way out.
STATION(48, Wave) {
  constexpr int roomOfMasks = 30001;
  QuickMove::CreateRoom(*ResourceMap::Get(roomOfMasks), {.name = "SINGLE", .wave = 2});
  co_await Sees("WaveBanner/Stroke");
  co_await TakePicture("wave", 1);
  co_await TapOn("Hud/Exit");
  co_await TapOn("Popup_Alert/Yes");
  co_await Sees("Hud/Menu");
}

// What the board has counted on the hunt. LobbyMenu has turned it to that page.
STATION(51, Gains) {
  co_await TapOn("Hud/Infos");
  co_await TakePicture("gains");
  co_await TapOn("Hud/Infos");
}
