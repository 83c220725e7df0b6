/*
 * Plays a player's first way through download, sign-in and choice of character to the lobby, then
 * stops the servers and starts them again. The steps share no data but lean on the screen that the
 * one before has left, so their order is fixed. A second road checks that a client below the
 * required version is told to update.
 */
#include "game/tour/Tour.h"
#include "game/tour/TutorialSteps.h"
#include "server/LocalServers.h"

// From the first start on a new device to the lobby, and back there after the servers were gone.

static void Download() {
  Sees("Popup_Alert");
  TakePicture("download");
  TapOn("Popup_Alert/Yes");
  Sees("Scene_Login/Guest");
}

static void SignIn() {
  TakePicture("sign-in");
  TapOn("Scene_Login/btServer");
  Sees("Popup_SelectChain");
  TakePicture("chain");
  TapOn("Popup_SelectChain/Words");
  SeesNoMore("Popup_SelectChain");
  TapOn("Scene_Login/Guest");
  TapOn("Popup_Alert/Yes");
  TapOn("Popup_Policy/Terms");
  TapOn("Popup_Policy/Privacy");
  TakePicture("terms");
  TapOn("Popup_Policy/Confirm");
  Sees("Popup_SelectEdgeServer");
  TakePicture("server");
  TapOn("Popup_SelectEdgeServer/Words");
}

static void ChooseCharacter() {
  Sees("Popup_SelectCharacter");
  TapOn("Popup_SelectCharacter/Cinder");
  TakePicture("character");
  TapOn("Popup_SelectCharacter/OK");
  TypeInto("Popup_Input/Input", "Cinder");
  TakePicture("name");
  TapOn("Popup_Input/OK");
  SeesNoMore("Popup_SelectCharacter");
  ArrivesIn(5001);
  SkipTutorial();
  CloseScreens();
  TakePicture("lobby");
}

static void Reconnect() {
  Session::Get().StopServers();
  // The loss has to be seen before the servers start again; otherwise the check that the popup is
  // gone could pass without any break in the connection.
  Sees("Popup_Loading");
  TakePicture("disconnected");
  Session::Get().StartServers();
  SeesNoMore("Popup_Loading");
  Sees("Scene_Lobby");
  TakePicture("reconnected");
}

ROAD(OldClient, .begin = Begin::AtLogin) {
  // Set so high that the client counts as too old.
  TheServers().options.minClientVersion = 999'000'000;
  Sees("Popup_UpdateRequired");
  TakePicture("update");
}

ROAD(Arrive, .begin = Begin::AtLogin) {
  // Either screen may come first: the download question on a new device, or the button for a known
  // player.
  WaitFor("the login", [] { return CountShown("Popup_Alert") + CountShown("Scene_Login/Connect") > 0; });
  if (CountShown("Scene_Login/Connect") > 0) {  // who has been here before (--keep); the benchmarks measure it
    TapOn("Scene_Login/Connect");
    ArrivesIn(MapIDs::LOBBY);
    return TakePicture("return", 0);
  }
  Download();
  SignIn();
  ChooseCharacter();
  Reconnect();
}
