/*
 * Checks the settings screen, the linking of accounts, wallet links, power saving and the
 * developer commands by using them as a player would and then looking at what is left: stored
 * settings, preferences, the servers' account records and the messages sent. The linking tests
 * lean on one another's wording: signing in as Wick yields the login GOOGLE_Wick, which they look
 * up or create on the servers beforehand. Tests of commands depend on the role given to the
 * Session, since a plain player and a master get different results from the same line.
 */
#include <SDL.h>
#include <SDL_mixer.h>

#include "core/Config.h"
#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "engine/input/PushInput.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/text/Markup.h"
#include "features/settings/Addresses.h"
#include "features/settings/PowerSavingManager.h"
#include "features/settings/developer/Commands.h"
#include "features/settings/developer/DamageRecorder.h"
#include "game/autoplay/Company.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/tour/Maps.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/messages/field.pb.h"
#include "platform/PlatformManager.h"
#include "platform/SignIn.h"
#include "prefs/GameSettings.h"
#include "server/LocalServers.h"
#include "server/accounts.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/Connections.h"
#include "tests/Playing.h"
#include "tests/engine/TestTools.h"
#include "units/MyPlayerUnit.h"

namespace {

// Leaves the menu open on the account tab, which SignInWithGoogle needs.
void OpenAccount() {
  OpenLink("Popup_Menu");
  TapOn("Popup_Menu/AccountTab");
}

// Signing out first makes the provider ask for a name. Without it a sign-in from before would be
// used again and the dialog would not appear, which is what later taps on Google in the same test
// rely on.
void SignInWithGoogle() {
  SignOut(LoginType::GOOGLE_PLAY);
  TapOn("Popup_Menu/Google");
  TypeInto("Desktop_SignIn/Name", "Wick");
  TapOn("Desktop_SignIn/Yes");
}

}  // namespace

// A volume of 0.3 is valid and stays, while a transparency of 0 is lifted to the lower limit of
// 0.2. Neither may send anything to the server.
TEST(Settings, OpeningChangesOnlyWhatIsOutOfRange) {
  Session session;
  gameSettings.bgmVolume.Set(0.3f);
  gameSettings.skillTransparency.Set(0);
  OpenLink("Popup_Menu");
  EXPECT_FLOAT_EQ(gameSettings.bgmVolume.Get(), 0.3f);
  EXPECT_FLOAT_EQ(gameSettings.skillTransparency.Get(), 0.2f);
  EXPECT_EQ(CountSent(network::UpdatePlayerSettings()), 0);
}

TEST(Settings, LandscapeEndsUnlessItIsConfirmed) {
  for (const bool leaves : {false, true}) {  // the question goes with its scene
    Session game;
    OpenLink("Popup_Menu");
    TapOn("Popup_Menu/LandscapeOrientation");
    EXPECT_TRUE(gameSettings.landscapeOrientation.Get());
    if (leaves) GoTo(reedBank);
    // Long enough for the unanswered question to run out. The setting must fall back both with the
    // menu open and after the scene has changed.
    Pass(13);
    EXPECT_FALSE(gameSettings.landscapeOrientation.Get()) << leaves;
  }
}

// The three flags are compared together, so a switch that also changes one of its neighbours is
// noticed. The names in the loop must stand in the same order as the flags in kept.
TEST(Settings, WhatOthersMayDoIsKeptAsItWasSwitched) {
  Session game;
  OpenLink("Popup_Menu");
  TapOn("Popup_Menu/SocialTab");
  auto kept = [] {
    const network::TPlayerPublic& known = MyAccount().Player().public_();
    return std::array{known.push_enabled(), known.allow_invite(), known.allow_follow()};
  };
  for (size_t i = 0; const char* toggle : {"Push", "Invitation", "Follow"}) {
    auto wanted = kept();
    wanted[i] = !wanted[i];
    TapOn("Popup_Menu/" + std::string(toggle));
    Pass(0.3);
    EXPECT_EQ(kept(), wanted) << toggle;
    i++;
  }
}

TEST(Settings, AVisitIsRewardedOnce) {
  Session game;
  OpenLink("Popup_Menu");
  TapOn("Popup_Menu/SocialTab");
  const int64_t before = Owned(ItemIDs::RUBY);
  TapOn("Popup_Menu/FacebookLike");
  WaitFor("the reward", [=] { return Owned(ItemIDs::RUBY) > before; });
  SeesNoMore("Popup_Menu/FacebookLike/~50");
}

// The server makes the link but its reply is lost, so the game still knows only the guest login.
// Until the new login has been used, both must lead to the same character, or the player would be
// locked out.
TEST(Linking, ALostReplyCostsNoCharacter) {
  Session game;
  const int64_t player = MyPlayer::Get()->ID();
  // Copied now, because the stored login changes once the link succeeds and the old one is looked
  // up at the end.
  const std::string guest = Connections::Get().accountID;
  auto isStillThere = [=](const char* after) {
    ArrivesIn(MapIDs::LOBBY);
    EXPECT_EQ(MyPlayer::Get()->ID(), player) << after;
    CloseScreens();
  };
  OpenAccount();
  LoseNextReply(network::ConnectSocial());
  SignInWithGoogle();
  Pass(replyTimeOut);
  // Cutting the line forces a new login, which still goes through the guest account.
  WorldClient::Get().Close();
  WaitFor("the connection", [] { return EdgeClient::Get().logined; });
  isStillThere("a lost line");
  // A second device signs in with the Google login directly, without the game's screens. That it
  // finds the same player shows the link exists on the server in spite of the lost reply.
  network::Login onTablet;
  onTablet.set_sns_id("GOOGLE_Wick");
  onTablet.set_device_id("tablet");
  onTablet.set_client_version(Utility::GetVersionInt(CurrentBundleVersion::version));
  network::LoginResult found;
  {
    Company::Connection tablet(TheServers().options.worldPort);
    tablet.Ask(network::Hello());
    tablet.Ask(onTablet, found);
  }
  EXPECT_EQ(found.player().id(), player);
  StartAgain();
  isStillThere("a new start after a second device");

  OpenAccount();
  // Wick is still signed in with the provider, so no name is asked for this time. Linking again
  // what is already linked must end in the normal message.
  TapOn("Popup_Menu/Google");
  TapOn("Popup_Alert/OK");
  EXPECT_EQ(StoredLoginType(), LoginType::GOOGLE_PLAY);
  EXPECT_TRUE(TheServers().accounts.Find(guest, 1));
  StartAgain();
  isStillThere("a new start with the new sign-in");
  EXPECT_FALSE(TheServers().accounts.Find(guest, 1));  // now that the new one has been used
}

// Runs once with a free Google login, which is linked without a question, and once with a login
// that has its own character, where two questions must be confirmed.
TEST(Linking, WorksAtTheFirstTryAfterALongVisitToTheProvidersPage) {
  for (const bool hasAnother : {false, true}) {
    Session game;
    SignOut(LoginType::GOOGLE_PLAY);
    if (hasAnother) TheServers().accounts.Create("GOOGLE_Wick", 1).Player().mutable_public_()->set_name("Wick");
    OpenAccount();
    TapOn("Popup_Menu/Google");
    TypeInto("Desktop_SignIn/Name", "Wick");
    // Fetched before the pause and pressed directly after it, so that the press comes before the
    // client has had a turn to notice its closed lines.
    Button& yes = *Sees("Desktop_SignIn/Yes").Get<Button>();
    Client::SetPaused(true);
    // 200 steps of half a second make 100 seconds in which only the servers run, as when the game
    // sleeps behind a browser.
    for (int i = 0; i < 200; i++) AdvanceClock(0.5), TheServers().Turn();  // they end the lines
    Client::SetPaused(false);
    yes.onClick();
    Pass(0.1);
    if (!hasAnother) Sees("Popup_Alert/~Your character is linked to this account now.");
    for (int questions = hasAnother ? 2 : 0; questions > 0; questions--) TapOn("Popup_Alert/Yes");
    WaitFor("the account", [] { return StoredAccount(LoginType::GOOGLE_PLAY) == "GOOGLE_Wick"; });
  }
}

// The Google login has a character only on chain 2 while the player is on chain 1. The question
// must appear all the same, and until it is answered the account on chain 1 stays the one in use.
TEST(Linking, LooksForCharactersOnAllChains) {
  Session game;
  for (const std::string& login : {Connections::Get().accountID, std::string("GOOGLE_Wick")}) {
    TheServers().accounts.Create(login, 2);
  }
  OpenAccount();
  SignInWithGoogle();
  Sees("Popup_Alert/No");
  EXPECT_EQ(TheServers().accounts.Find(Connections::Get().accountID, 1), &MyAccount());
}

TEST(Linking, SwitchesToTheOtherCharacterOnlyAfterTwoQuestions) {
  Session game;
  TheServers().accounts.Create("GOOGLE_Wick", 2).Player().mutable_public_()->set_name("Wick");
  OpenAccount();
  // Stands for data that belongs to the present character. It must survive a No to the second
  // question and be gone after two times Yes.
  Preferences().SetInt("OfThisCharacter", 1);
  RefuseNext(network::ConnectSocial(), StatusCode::ALREADY_CONNECTED_SNS_ID_F);
  SignInWithGoogle();
  TapOn("Popup_Alert/Yes");
  TapOn("Popup_Alert/No");
  EXPECT_TRUE(Preferences().Has("OfThisCharacter"));

  RefuseNext(network::ConnectSocial(), StatusCode::ALREADY_CONNECTED_SNS_ID_F);
  TapOn("Popup_Menu/Google");
  TapOn("Popup_Alert/Yes");
  TapOn("Popup_Alert/Yes");
  EXPECT_FALSE(Preferences().Has("OfThisCharacter"));
  EXPECT_EQ(StoredAccount(LoginType::GOOGLE_PLAY), "GOOGLE_Wick");
  EXPECT_EQ(selectedChainID.Get(), 2);
}

// The pasted text holds tags, which must be shown as they are and not take effect as markup.
// Confirming it must still leave the stored address empty.
TEST(Wallet, PastedWordsAreLiteralAndOnlyAnAddressCounts) {
  Session game;
  OpenAccount();
  EXPECT_EQ(CountShown("Popup_Menu/WalletRegister"), 0);  // for a guest
  SignInWithGoogle();
  TapOn("Popup_Alert/OK");
  // The clipboard works only while SDL's video part is running, so it is started just for the
  // paste and ended afterwards.
  SDL_InitSubSystem(SDL_INIT_VIDEO);  // has the clipboard
  PlatformManager::SetClipboard("<b>mine</b>");
  TapOn("Popup_Menu/WalletRegister");
  TapOn("Popup_Alert/Yes");
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  Pass(0.5);
  EXPECT_NE(TextOf("Popup_Alert").find(EscapeTags("<b>mine</b>")), std::string::npos) << TextOf("Popup_Alert");
  TapOn("Popup_Alert/Yes");
  EXPECT_EQ(MyAccount().Player().private_().eth_address(), "");
  EXPECT_LT(Ask(network::WithdrawRozur()).status(), 0);
  // Shows that the withdrawal was not refused for want of funds.
  EXPECT_GT(Owned(ItemIDs::ROZUR), 0);
}

TEST(Addresses, AreWhatOtherProgramsExpect) {
  Session game;
  // A space becomes %20 and not a plus sign, and the Korean letter becomes its three UTF-8 bytes.
  EXPECT_EQ(EscapeURL("a b+&\n달"), "a%20b%2B%26%0A%EB%8B%AC");
  EXPECT_NE(SupportMailLink(5).find(EscapeURL("id = -6 / ")), std::string::npos);
  // The amount is passed on as text with its leading zeros, followed by e18. Since it goes into
  // the link unchanged, anything but digits gives an empty link; "1&value=9" would otherwise add a
  // parameter of its own.
  EXPECT_TRUE(DepositDeeplink("0012", 1).ends_with("&uint256=0012e18"));
  EXPECT_NE(DepositDeeplink("1", 1).find("@56/transfer?address=0x"), std::string::npos);
  EXPECT_NE(DepositDeeplink("1", 2).find("@37/"), std::string::npos);
  for (const char* amount : {"", "12.5", "12a", "1&value=9"}) EXPECT_EQ(DepositDeeplink(amount, 1), "");
  EXPECT_EQ(ShortAddress("0x123"), "0x123");
}

// From 7 a tap leads to mode 0 and not to 8. After that, power saving is ended once by a change of
// scene and once by the loss of the servers.
TEST(PowerSaving, EndsWithTheSceneAndWithTheConnection) {
  Session game;
  gameSettings.powerSavingMode.Set(7);
  PowerSavingManager::Enable();
  TapOn("PowerSavingManager/Mode");
  EXPECT_EQ(gameSettings.powerSavingMode.Get(), 0);
  GoTo(reedBank);
  EXPECT_FALSE(playState.powerSaving);

  PowerSavingManager::Enable();
  Sees("PowerSavingManager");
  game.StopServers();
  WaitFor("its end", [] { return !playState.powerSaving; }, 3);
}

// A suite of its own: what is heard takes a program, of which a process has one.
TEST(PowerSavingMusic, IsSilentAndComesBack) {
  TempFolder pictures;
  Session game({.pictures = pictures.path});
  // The comma lets a tenth of a second pass before each look at channel 0, so the music has time
  // to start.
  EXPECT_TRUE(Eventually([] { return Pass(0.1), Mix_Playing(0); }));
  Pass(2);  // it fades in
  // A volume of -1 only asks for the current value and changes nothing.
  const int before = Mix_Volume(0, -1);
  EXPECT_GT(before, 0);
  PowerSavingManager::Enable();
  Pass(1);
  EXPECT_EQ(Mix_Volume(0, -1), 0);
  // A short touch is not enough to leave; the screen has to be held for about three seconds.
  HoldOn("PowerSavingManager", 3.2);
  EXPECT_FALSE(playState.powerSaving);
  Pass(1);
  EXPECT_EQ(Mix_Volume(0, -1), before);
}

// The session's clock is in UTC and the zone is nine hours ahead, so 14:58 is 23:58 on the wall.
// One minute later it shows 23:59, and the next one must turn to 00:00, not 24:00.
TEST(PowerSaving, ShowsTheTimeOnThePlayersWall) {
  Session game({.at = "2026-06-17 14:58"});
  setenv("TZ", "KST-9", 1);
  // Makes the C library take up the changed TZ; until then local times may follow the old zone.
  tzset();
  PowerSavingManager::Enable();
  Pass(60);
  EXPECT_EQ(TextOf("PowerSavingManager/Time"), "23:59");
  Pass(60);
  EXPECT_EQ(TextOf("PowerSavingManager/Time"), "00:00");
}

TEST(PowerSaving, ShowsThatThePlayerHasFallen) {
  Session game({.as = "master", .map = reedBank});
  PowerSavingManager::Enable();
  Sees("PowerSavingManager/imgCharacter");
  RunCheat("/setdead");
  Sees("PowerSavingManager/Dead");
  EXPECT_EQ(CountShown("PowerSavingManager/imgCharacter"), 0);
}

// For a player the commands are still recognised, so RunCheat returns true and nothing goes out as
// chat, but they have no effect. An ordinary word returns false.
TEST(Commands, DoNothingForPlayers) {
  Session game;
  for (const char* line : {"/HelloDevWorld", "/popup Popup_Menu", "/noattack", "/boost"}) EXPECT_TRUE(RunCheat(line));
  EXPECT_FALSE(RunCheat("hello"));
  Pass(0.5);
  EXPECT_EQ(CountSent(network::Say()), 0);
  EXPECT_FALSE(Utility::IsDebugMode() || MyPlayerUnit::Get()->equipSkillDisabled || CountShown("Popup_Menu"));
  // Goes past the client's own check, so here it is the server that has to ignore the command.
  SayToEdge("/setdead");
  Pass(1);
  EXPECT_FALSE(MyPlayerUnit::Get()->IsDead());
}

TEST(Commands, ObeyAGameMaster) {
  Session game({.as = "master", .map = reedBank});
  // These two errors are expected from the malformed lines below and have to be allowed before
  // they occur.
  AllowError("/popup: there is no such screen");
  AllowError("/skill: a word is missing");
  for (const char* line :
       {"/popup ../kit/Window", "/skill", "/nolimit", "/skilltrigger", "/blacksheepwall", "/POPUP Popup_Menu"})
    EXPECT_TRUE(RunCheat(line));
  EXPECT_FALSE(GameManager::debugModeNoLimit);
  EXPECT_TRUE(MyPlayerUnit::Get()->node->IsActive()) << "only what floats above it is hidden";
  Sees("Popup_Menu");
  // False means that the client does not handle this line itself. The server does, which takes a
  // moment, so the fall is waited for.
  EXPECT_FALSE(RunCheat("/setdead"));
  WaitFor("the fall", [] { return MyPlayerUnit::Get()->IsDead(); }, 2);
}

// The command is typed into the chat, and the change to the login scene removes that chat while
// its input is still being handled.
TEST(Commands, ComeFromTheChatAndMayEndItsScene) {
  Session game({.as = "master"});
  TapOn("Chat/Closed");
  TapOn("Chat/Input");
  PushWords("/HelloDevWorld");
  PushKeyStroke(Key::Enter);
  Sees("Scene_Login");
  EXPECT_TRUE(Utility::IsDebugMode());
  Preferences().SetInt("Anything", 1);
  RunCheat("/clearprefs");
  EXPECT_FALSE(Preferences().Has("Anything"));
  // Clearing the preferences must not end debug mode; only /helloworld does.
  EXPECT_TRUE(Utility::IsDebugMode());
  RunCheat("/helloworld");
  EXPECT_FALSE(Utility::IsDebugMode());
}

// Hits before Start and during a pause are left out. Of the five, 100 and 50 add up to one row of
// 150 because they share a skill, and the 7 counts as taken. The rows stay readable after Stop
// until Reset empties them.
TEST(DamageRecorder, SumsBySkillWhileItRuns) {
  Session game;
  DamageRecorder& recorder = DamageRecorder::Get();
  const int64_t me = MyPlayerUnit::id, other = me + 1000;
  auto hit = [&](int64_t attacker, int64_t target, int damage) {
    network::UnitAttacked attack;
    attack.set_attacker_id(attacker);
    attack.set_target_id(target);
    attack.set_data_skill_id(1001);
    attack.set_damage(damage);
    recorder.RecordAttacked(attack);
  };
  hit(me, other, 1);
  recorder.Start();
  hit(me, other, 100);
  hit(me, other, 50);
  hit(other, me, 7);
  recorder.TogglePause();
  hit(me, other, 1);
  recorder.Stop();
  ASSERT_EQ(recorder.Rows(DamageRecorder::Dealt, me).size(), 1u);
  EXPECT_EQ(recorder.Rows(DamageRecorder::Dealt, me)[0].value, 150);
  EXPECT_EQ(recorder.Rows(DamageRecorder::Taken, me).at(0).value, 7);
  recorder.Reset();
  EXPECT_TRUE(recorder.Rows(DamageRecorder::Dealt, me).empty());
}
