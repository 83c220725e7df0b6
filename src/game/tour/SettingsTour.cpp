// Settings, the account, power saving, and the developers' tools.
#include "core/Config.h"
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/ResourceMap.h"
#include "features/settings/developer/Commands.h"
#include "features/settings/developer/DamageRecorder.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "game/tour/Tour.h"
#include "net/messages/players.pb.h"
#include "platform/PlatformManager.h"
#include "platform/SignIn.h"
#include "prefs/GameSettings.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

static void OpenMainMenu() {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/MainMenu");
}

// Needs the account tab of Popup_Menu open and a guest signed in. It leaves that tab in front,
// where UseWallet goes on.
static void LinkAccount() {
  TakePicture("account-guest");
  TapOn("Popup_Menu/Google");
  TypeInto("Desktop_SignIn/Name", "Wick");
  TapOn("Desktop_SignIn/Yes");
  TakePicture("linked");
  TapOn("Popup_Alert/OK");
  // Looks at the stored login type, since the alert alone would not show that the link was kept.
  Expect(StoredLoginType() == LoginType::GOOGLE_PLAY);
}

static void UseWallet() {
  // Set before the tap because nothing is typed afterwards: the registration takes the address
  // from the clipboard.
  PlatformManager::SetClipboard("0x52908400098527886E0F7030069857D2E4169EE7");
  TapOn("Popup_Menu/WalletRegister");
  TapOn("Popup_Alert/Yes");
  TakePicture("wallet-address");
  TapOn("Popup_Alert/Yes");
  // The menu shortens the address to its first seven and last five characters, with dots between.
  Sees("Popup_Menu/~0x52908...69EE7");
  TakePicture("wallet", 2);
  TapOn("Popup_Menu/WalletDeposit");
  TapOn("Popup_Alert/Yes");
  // A fraction on purpose: the deposit must be refused with a message about whole numbers, and
  // nothing is deposited here.
  TypeInto("Popup_Input/Input", "12.5");
  TapOn("Popup_Input/OK");
  Sees("Popup_Alert/~whole number");
  TapOn("Popup_Alert/OK");
  TapOn("Popup_Menu/WalletWithdraw");
  TapOn("Popup_Alert/Yes");
  // No amount is asked for on the way, so the withdrawal has to take the whole balance down to
  // zero.
  Expect(Owned(ItemIDs::ROZUR) == 0, "the pearls have left");
  TapOn("Popup_Menu/WalletRanking");
  TakePicture("wallet-ranking");
  // Closes the ranking, because the Settings road taps Popup_Menu again next.
  PressBack();
}

ROAD(Settings) {
  OpenMainMenu();
  TakePicture("main-menu");
  TapOn("Popup_MainMenu/Settings");
  TapOn("Popup_Menu/BGM");
  Expect(gameSettings.bgmVolume.Get() < 1, "the music is softer");
  TakePicture("settings");
  TapOn("Popup_Menu/SocialTab");
  TapOn("Popup_Menu/Follow");
  // The setting is read from the player's public record, which may change some time after the tap,
  // so this waits instead of checking once.
  WaitFor("nobody may follow", [] { return !MyPlayer::Get()->Public().allow_follow(); });
  TakePicture("settings-social");
  TapOn("Popup_Menu/AccountTab");
  LinkAccount();
  UseWallet();
  TapOn("Popup_Menu/Coupon");
  TypeInto("Popup_Input/Input", "LANTERN");
  TakePicture("coupon");
  TapOn("Popup_Input/OK");
  TakePicture("coupon-used", 1.5);
}

ROAD(PowerSaving, .map = reedBank) {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/PowerSaving");
  // Gold comes from the fighting that goes on meanwhile, so the first gain is given up to 90
  // seconds.
  WaitFor("a gain", [] { return CountShown("PowerSavingManager/AcquiredGold") > 0; }, 90);
  TakePicture("power-saving", 4);
  // Two holds of 2.8 seconds make 5.6 together, more than the single 3.2 that ends the mode below.
  // That the mode is still on after them proves that the time held is not added up. The limit must
  // lie between 2.8 and 3.2 for this road to pass.
  HoldOn("PowerSavingManager", 2.8);
  HoldOn("PowerSavingManager", 2.8);
  Expect(playState.powerSaving, "each touch counts anew");
  HoldOn("PowerSavingManager", 3.2);
  Expect(!playState.powerSaving, "the field is back");
  Sees("Hud/Menu");
}

ROAD(LeaveBySettings, .as = "master") {
  QuickMove::CreateRoom(*ResourceMap::Get(kilnLord), {.name = "SINGLE"});
  ArrivesIn(kilnLord);
  RunCheat("/noattack");
  WaitForState(RoomState::PLAYING);
  OpenLink("Popup_Menu");
  TapOn("Popup_Menu/LeaveRoom");
  TakePicture("leave-room");
  TapOn("Popup_Alert/Yes");
  ArrivesIn(MapIDs::LOBBY);
}

ROAD(Recorder, .as = "master", .map = reedBank) {
  RunCheat("/debug");
  TapOn("Panel_Debug/Start");
  auto& recorder = DamageRecorder::Get();
  // More than two means at least three rows of damage dealt by the player's own unit. The hits
  // come from play, hence the long limit.
  WaitFor("hits", [&] { return recorder.Rows(DamageRecorder::Dealt, MyPlayerUnit::id).size() > 2; }, 90);
  TakePicture("recorder", 3);
  TapOn("Panel_Debug/Reset");
  Sees("Panel_Debug/~VALUE 0");
}

ROAD(DebugPanel, .as = "master") {
  constexpr int blot = 2001;
  // Switched on before the room is made, and directly, where the Recorder road uses a command.
  Utility::SetDebugMode(true);
  QuickMove::CreateRoom(*ResourceMap::Get(kilnLord), {.name = "SINGLE"});
  ArrivesIn(kilnLord);
  RunCheat("/noattack");
  WaitForState(RoomState::PLAYING);
  TapOn("DebugMode/Fold");
  TypeInto("DebugMode/InputField", std::to_string(blot));
  TapOn("DebugMode/Spawn");
  // The lambda can name blot without capturing it because blot is constexpr and only its value is
  // used.
  WaitFor("a blot", [] { return GameContainer::Get()->GetUnitByDataID(blot); });
  TakePicture("debug-panel");
  TapOn("DebugMode/Screens");
  TakePicture("debug-screens");
  // Puts the list of screens away, so that Win can be tapped on the panel.
  PressBack();
  TapOn("DebugMode/Win");
  Sees("Popup_GameResult_Coop");
}

ROAD(GallerySamples, .begin = Begin::InGallery) {
  TapOn("Gallery/Samples");
  TapOn("Gallery_Samples/Write");
  TapOn("Gallery_Samples/Again");
  // Waits for the line before the picture, so that the picture shows what the taps brought about.
  Sees("Gallery_Samples/~A line");
  TakePicture("gallery-samples", 1.4);
}
