#include "data/ResourceMap.h"
#include "game/tour/Maps.h"
#include "game/tour/Tour.h"
#include "net/messages/players.pb.h"
#include "server/model/Goals.h"
#include "shell/rooms/QuickMove.h"

// The display, for a player who was made up: the town, a fight, the menu.
ROAD(GalleryLobby, .begin = Begin::InGallery) {
  TapOn("Gallery/Lobby");
  Sees("Gallery_Lobby/Quest");
  TakePicture("lobby");
  TapOn("Gallery_Lobby/Fight");
  TapOn("Gallery_Lobby/Hit");
  TapOn("Gallery_Lobby/Earn");
  Sees("Popup_PowerUp");
  TakePicture("lobby-fight");
  TapOn("Gallery_Lobby/Menu");
  Sees("Popup_LobbyMenu");
  TakePicture("lobby-menu");
  TapOn("Popup_LobbyMenu/MainMenu");
  TapOn("Popup_MainMenu/Discord");
  TapOn("Gallery_Lobby/Close");
  SeesNoMore("Gallery_Lobby");
}

static void LookAround() {
  TapOn("Hud/Infos");
  TakePicture("board");
  TapOn("Hud/Prev");
  TakePicture("board-gains");
  TapOn("Hud/Infos");
  TapOn("Hud/Gold");
  Sees("Popup_SceneLobby_GoodsSelector");
  TakePicture("goods");
  TapOn("Popup_SceneLobby_GoodsSelector/Cell");
  PressBack();
  SeesNoMore("Popup_SceneLobby_GoodsSelector");
  TapOn("Hud/Menu");
  Sees("Popup_LobbyMenu");
  TakePicture("menu");
  TapOn("Popup_LobbyMenu/MainMenu");
  TapOn("Popup_MainMenu/SelectServer");
  Sees("Popup_SelectEdgeServer");
  TakePicture("server");
  TapOn("Popup_SelectEdgeServer/Close");
  SeesNoMore("Popup_SelectEdgeServer");
}

// What the board has counted on the hunt. It is still turned to that page.
static void CountGains() {
  constexpr int bringOil = 1001;  // with some luck it would end meanwhile, in a conversation
  AchievementOf(MyAccount(), bringOil).set_state(GoalState::DISABLED);
  GoTo(reedBank);
  Pass(20);
  TapOn("Hud/Infos");
  TakePicture("gains");
  TapOn("Hud/Infos");
}

ROAD(Lobby, .as = "beginner") {
  LookAround();
  CountGains();
}
