#include "engine/input/PushInput.h"
#include "engine/program/Program.h"
#include "game/Servers.h"
#include "game/tour/Tour.h"
#include "shell/scenes/SceneLoader.h"

// From the first start on a new device to the lobby, and back there after the servers were gone.

STATION(30, Download) {
  SceneLoader::Get().GoScene(SceneLoader::login);
  co_await Sees("Popup_Alert");
  co_await TakePicture("download");
  co_await TapOn("Popup_Alert/Yes");
  co_await Sees("Scene_Login/Guest");
}

STATION(31, SignIn) {
  co_await TakePicture("sign-in");
  co_await TapOn("Scene_Login/btServer");
  co_await Sees("Popup_SelectChain");
  co_await TakePicture("chain");
  co_await TapOn("Popup_SelectChain/Words");
  co_await SeesNoMore("Popup_SelectChain");
  co_await TapOn("Scene_Login/Guest");
  co_await TapOn("Popup_Alert/Yes");
  co_await TapOn("Popup_Policy/Terms");
  co_await TapOn("Popup_Policy/Privacy");
  co_await TakePicture("terms");
  co_await TapOn("Popup_Policy/Confirm");
  co_await Sees("Popup_SelectEdgeServer");
  co_await TakePicture("server");
  co_await TapOn("Popup_SelectEdgeServer/Words");
}

STATION(32, Character) {
  co_await Sees("Popup_SelectCharacter");
  co_await TapOn("Popup_SelectCharacter/Cinder");
  co_await TakePicture("character");
  co_await TapOn("Popup_SelectCharacter/OK");
  co_await TapOn("Popup_Input/Input");
  PushWords("Cinder");
  co_await TakePicture("name");
  co_await TapOn("Popup_Input/OK");
  co_await SeesNoMore("Popup_SelectCharacter");
}

STATION(33, Lobby) {
  co_await Sees("Scene_Lobby");
  co_await TakePicture("lobby");
}

STATION(34, Reconnected) {
  StopServers();
  co_await Sees("Popup_Loading");
  co_await TakePicture("disconnected");
  RestartServers();
  co_await SeesNoMore("Popup_Loading");
  co_await Sees("Scene_Lobby");
  co_await TakePicture("reconnected");
}

// Who has played here before only touches the screen. The benchmarks measure it.
STATION(-1, Return) {
  TheProgram().isDrawn = true;
  co_await TapOn("Scene_Login/Connect");
  co_await Sees("Scene_Lobby");
  co_await EndOfFrame();
}
