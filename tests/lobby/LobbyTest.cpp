#include "../shell/ShellTest.h"

#include <gmock/gmock.h>

#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/base/Log.h"
#include "engine/controls/TextInput.h"
#include "engine/input/KeyboardHandler.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "lobby/DuelLadder.h"
#include "lobby/LobbyHooks.h"
#include "lobby/Scene_Lobby.h"
#include "lobby/board/Panel_BulletinBoard.h"
#include "lobby/chores/AutoCare.h"
#include "lobby/chores/LobbyActions.h"
#include "lobby/chores/RecordedScreens.h"
#include "lobby/chores/Reviews.h"
#include "lobby/display/ContentsButtons.h"
#include "lobby/display/ScreenButton.h"
#include "lobby/popups/Popup_PowerUp.h"
#include "net/AchIDs.h"
#include "net/messages/notices.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "prefs/GameSettings.h"
#include "shell/BadgeSource.h"
#include "shell/items/ItemScreens.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/RoomScenes.h"
#include "ui/OpenScreen.h"
#include "world/Room.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// What is registered here is there for all tests of the program, and fails only for these.
bool isFailing = false;
bool FailWith(const char* what) { return isFailing ? throw std::runtime_error(what) : false; }

bool hasMail = false, hasMission = false;
const BadgeSource mail("Mailbox", {}, [] { return hasMail; });
const BadgeSource failing("Clan", {}, [] { return FailWith("no clan"); });
const BadgeSource mission("Mission", {GameEventType::MY_PLAYER_UPDATED}, [] { return hasMission; });

int actionsRun = 0;
const LobbyAction failingAction(1, [] { FailWith("no"); });
const LobbyAction countedAction(2, [] { actionsRun++; });

std::vector<std::string> errors;  // of the log

struct TestMode final : ModePanel {
  bool SetActiveByResMap(const ResourceMap& map) override { return map.group == 1; }
  void SetWave(int wave) override { waves.push_back(wave); }
  std::vector<int> waves;
};

struct LobbyTest : ShellTest {
  LogListener listenerBefore = SetLogListener([](LogLevel level, const std::string& line) {
    if (level == LogLevel::Error) errors.push_back(line);
  });

  // Features fill these in once, when the program starts.
  const decltype(lobbyHooks) hooksBefore = lobbyHooks;
  const decltype(showGotItems) showBefore = showGotItems;
  const decltype(QuickMove::tellGuides) tellBefore = QuickMove::tellGuides;

  LobbyTest() {
    isFailing = true;
    errors.clear();
    Connections::Get().loginResult = nullptr;    // of other tests; with one the scene wants a connection
    EdgeClient::Get().ProcessGatheredPackets();  // theirs too: the scene would go to the map that they tell of
    Panel_BulletinBoard::type.Set(0);
    Panel_BulletinBoard::folded.Set(true);
    hasMail = hasMission = false;
    SetScreen({1080, 1920});
    SetContentPacks({});  // those that other tests have downloaded
    SetContentFolder("build/content");
    ForgetTemplates();
  }
  ~LobbyTest() override {
    isFailing = false;
    SetLogListener(listenerBefore);
    lobbyHooks = hooksBefore;
    showGotItems = showBefore;
    QuickMove::tellGuides = tellBefore;
    Room::Destroy();
    ResetScene();
    ForgetTemplates();
    RunFrame();
  }

  static Scene_Lobby& OpenLobby(int map = 0) {
    auto* lobby = Instantiate<Scene_Lobby>("Scene_Lobby", SceneCanvas());
    RunFrames(1);
    FieldHud::Get().ShowField(true);
    Arrive(map);
    return *lobby;
  }
  static void Arrive(int map) {
    playState.map = ResourceMap::Get(map);
    Tell(GameEventType::MAP_LOADED);
    RunFrames(2);
  }
  // The player leads it, and has done 300 of 400 damage.
  static void EnterRoom(int state, int wave = 0, double timerUntilAt = 0, int bystanders = 0) {
    network::JoinRoom::Result joined;
    network::TRoom& room = *joined.mutable_room();
    room.set_state(state);
    room.set_wave(wave);
    room.set_timer_until_at(timerUntilAt);
    room.set_max_players(3);
    for (auto [id, damage] : {std::pair(0, 300), {2, 100}}) {
      network::TPlayer& player = *room.add_players();
      player.set_id(id);
      player.mutable_public_()->set_name("Player" + std::to_string(id));
      player.mutable_game()->set_damage(damage);
    }
    for (int i = 0; i < bystanders; i++) room.add_players()->set_id(10 + i);
    *joined.mutable_me() = room.players(0);
    roomHooks.begin(joined);
    Tell(GameEventType::MY_ROOM_UPDATED);
  }
  static Node& Part(const char* name) { return *LobbyHud::Get()->node->Find(name); }
  static void RunFrames(int count) {
    for (int i = 0; i < count; i++) RunFrame();
  }
  static void Tell(GameEventType type) { gameEvents.DispatchEvent(type); }
};

TEST_F(LobbyTest, BadgesFollowTheirSources) {
  const int longEnough = int(BadgeSource::All().size()) + 2;  // one is asked in each frame
  LoadTables({{"Maps", R"(<Map ID="1"/>)"}});
  Login();
  OpenLobby(1);
  hasMail = true;
  mail.Refresh();
  RunFrames(longEnough);
  EXPECT_TRUE(BadgeSource::HasNews("Mailbox"));
  EXPECT_TRUE(ScreenButton::IsDotOnMenu());
  gameSettings.topBadge.Set(false);
  EXPECT_FALSE(ScreenButton::IsDotOnMenu());
  gameSettings.topBadge.Set(true);
  hasMail = false;
  for (const BadgeSource* source : BadgeSource::All()) source->Clear();  // others may have news from other tests

  for (bool isNews : {true, false}) {
    hasMission = isNews;
    Tell(GameEventType::MY_PLAYER_UPDATED);
    RunFrames(longEnough);
    EXPECT_EQ(BadgeSource::HasNews("Mission"), isNews);
    EXPECT_FALSE(ScreenButton::IsDotOnMenu());
  }
}

TEST_F(LobbyTest, OneActionThatFailsDoesNotHoldUpTheNext) {
  actionsRun = 0;
  LoadTables({{"Maps", R"(<Map ID="1"/>)"}});
  Login();
  OpenLobby();
  RunFrames(100);
  EXPECT_EQ(actionsRun, 0);  // there is no map yet
  Arrive(1);
  RunFrames(5 * int(BadgeSource::All().size() + LobbyAction::All().size() + 1));
  EXPECT_EQ(actionsRun, 1);
}

TEST_F(LobbyTest, EachButtonOfTheMenuHasItsScreen) {
  Login();
  Node* menu = Instantiate("Popup_LobbyMenu", SceneCanvas());
  EXPECT_FALSE(menu->AllInChildren<ScreenButton>().empty());
  for (auto* button : menu->AllInChildren<ScreenButton>()) EXPECT_TRUE(HasScreen(button->opens)) << button->opens;
}

TEST_F(LobbyTest, TablesAddButtons) {
  LoadTables({{"Items", R"(<Item ID="97"><HUDContentsButtonGroup Key="Contents2">
      <Param ID="Always" Args="Popup_Language"/>
      <Param ID="Later" Args="Popup_Language"><AppearValidator MinLevel="2"/></Param>
      <Param ID="Gone" Args="Popup_Language"><DisappearValidator MinLevel="2"/></Param>
    </HUDContentsButtonGroup></Item>)"}});
  Login();
  OpenLobby();
  auto shown = [] {
    std::string all;
    for (auto* button : LobbyHud::Get()->node->AllInChildren<HUDContentsButton>())
      all += button->node->IsActiveSelf() ? '1' : '0';
    return all;
  };
  EXPECT_EQ(shown(), "101");
  network::LoginResult login;
  login.mutable_player()->mutable_public_()->set_level(2);
  Login(login);
  Tell(GameEventType::MY_PLAYER_UPDATED);
  RunFrame();
  EXPECT_EQ(shown(), "110");
}

// Every room begins the scene anew.
TEST_F(LobbyTest, LeavesNothingBehind) {
  Login();
  for (int i = 0; i < 3; i++) {
    OpenLobby();
    RunFrames(10);
    ResetScene();
    RunFrame();
    EXPECT_EQ(Scene_Lobby::Get(), nullptr);
    EXPECT_EQ(LobbyHud::Get(), nullptr);
    FieldHud::Get().RefreshMyPlayerUnitStatus();
    Tell(GameEventType::MY_PLAYER_UPDATED);
  }
  EXPECT_THAT(errors, IsEmpty());
}

// The program may be newer than the screens that it has downloaded.
TEST_F(LobbyTest, DoesWithoutWhatOnlyAdornsIt) {
  LoadTables({});
  Login();
  playState.power = 100;
  OpenLobby();
  for (const char* name : {"Exp", "Cover", "Particle"}) Part(name).Destroy();
  RunFrame();
  playState.power = 200;
  Tell(GameEventType::MY_PLAYER_UPDATED);
  RunFrame();
  EXPECT_THAT(errors, IsEmpty());
  EXPECT_EQ(Part("Power").Find<Label>("Label")->Text(), "200");
}

TEST_F(LobbyTest, OneNoticeTellsOfGrowingPower) {
  LoadTables({});
  Login();
  OpenLobby();
  auto notices = [](float power) {
    playState.power = power;
    Tell(GameEventType::MY_STATS_UPDATED);
    return GameManager::Get().GetPopups<Popup_PowerUp>();
  };
  EXPECT_THAT(notices(1000), IsEmpty());
  EXPECT_THAT(notices(900), IsEmpty());
  EXPECT_EQ(notices(1200).size(), 1u);
  auto open = notices(1250);
  ASSERT_EQ(open.size(), 1u);
  EXPECT_EQ(open[0]->node->Find<Label>("UpgradedPower")->Text(), "+50") << "since the last update";
  notices(1100);
  notices(1120);
  EXPECT_EQ(open[0]->node->Find<Label>("UpgradedPower")->Text(), "+20") << "though it was more before";
}

TEST_F(LobbyTest, ShowsWhomThePlayerFights) {
  LoadTables({});
  OpenLobby();
  UnitInspector& shown = *LobbyHud::Get()->unitInspector;
  auto show = [&](int id, int hp, bool isAlly) {
    network::TUnit unit;
    unit.set_id(id);
    unit.set_name(std::to_string(id));
    unit.set_hp(hp);
    unit.set_max_hp(100);
    shown.UpdateHP(unit, isAlly);
    return shown.node->Find<Label>("Target")->Text();
  };
  EXPECT_EQ(show(1, 80, false), "1");
  EXPECT_EQ(show(2, 50, false), "1");  // it is weaker
  EXPECT_EQ(show(3, 90, true), "3");
  EXPECT_EQ(show(4, 100, false), "3");  // allies stay
}

TEST_F(LobbyTest, HitsShowAtOnceAndShieldsStandBehindTheHealth) {
  LoadTables({});
  OpenLobby();
  network::TUnit unit;
  unit.set_id(1);
  unit.set_max_hp(100);
  unit.set_shield(25);
  struct Case {
    int hp;
    float from, to;
  };
  for (auto [hp, from, to] : {Case{100, 0.75f, 1}, {50, 0.5f, 0.75f}}) {
    unit.set_hp(hp);
    LobbyHud::Get()->unitInspector->UpdateHP(unit, false);
    LobbyHud::Get()->unitInspector->UpdateShield(unit);
    RunFrames(2);
    EXPECT_FLOAT_EQ(Part("Shield").AnchorMin().x, from);
    EXPECT_FLOAT_EQ(Part("Shield").AnchorMax().x, to);
  }
  EXPECT_EQ(Part("sliderTargetHp").Get<Bar>()->pale->share, 1);  // it has yet to follow
}

TEST_F(LobbyTest, TheBoardLeavesOutWhatMakesNoSenseHere) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="LOBBY"/>)"}});
  Login();
  OpenLobby();
  playState.map = ResourceMap::Get(1);
  Panel_BulletinBoard& board = *Panel_BulletinBoard::Get();
  board.NextType(1);
  EXPECT_FALSE(board.folded.Get());  // and no more
  board.NextType(1);
  EXPECT_EQ(board.type.Get(), Panel_BulletinBoard::TYPE_REWARDS);
  board.NextType(1);
  EXPECT_EQ(board.type.Get(), Panel_BulletinBoard::TYPE_TRACKED_ACHS);
  board.NextType(-1);
  EXPECT_EQ(board.type.Get(), Panel_BulletinBoard::TYPE_REWARDS);
}

TEST_F(LobbyTest, TheBoardTellsOfPinnedGoalsAndOfAPackageUntilItsLastLevel) {
  LoadTables(
      {{"Items", R"(<Item ID="1" Tags="LEVEL_PACKAGE"><AddItemGroup Level="5"/><AddItemGroup Level="10"/></Item>)"},
       {"Achievements", R"(<Achievement ID="2" CompleteParam1="4"/> <Achievement ID="3" Visible="false"/>)"},
       {"Strings", R"(<String Key="Complete">done</String>)"}});
  for (auto [level, progress, isShown] : {std::tuple(9, 3, true), {10, 4, false}}) {
    network::LoginResult login;
    login.mutable_player()->mutable_public_()->set_level(level);
    *login.mutable_player()->mutable_private_bag()->add_items() = Item(1, 1);
    network::TAchievement& goal = *login.add_achievements();
    goal.set_id(2);
    goal.set_param1(progress);
    Login(login);
    EXPECT_EQ(BoardPages::IsAvailable(Panel_BulletinBoard::TYPE_LEVEL_PACKAGE), isShown) << level;
    for (int pinned : {2, 3}) trackedAchIDs.Add(pinned);
    BoardPages::UntrackHidden();
    const auto lines = BoardPages::Read(Panel_BulletinBoard::TYPE_TRACKED_ACHS).lines;
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_THAT(lines[0].state, testing::HasSubstr(progress < 4 ? "3</color>/4" : "done"));
  }
}

TEST_F(LobbyTest, TheBoardTellsOfThoseInTheRoom) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="FALLEN" DamageDivider="1"/> <Map ID="2" Type="RAID_GOD"/>
                          <Map ID="3" Type="TIME_LIMITED" PartyRewardMainPercent="70"/>)"},
              {"Strings", R"(<String Key="Panel_BulletinBoard_PartyMembers_Tooltip2">{0}% for each</String>
                             <String Key="Panel_BulletinBoard_Damages_State_RoomMaster">leads</String>
                             <String Key="Panel_BulletinBoard_Damages_State_Idle">waits</String>
                             <String Key="Panel_BulletinBoard_Damages_State_Loading">comes</String>
                             <String Key="Panel_BulletinBoard_Damages_State_Playing">fights</String>)"}});
  Login();
  auto read = [](int page, int map, int state, std::string Panel_BulletinBoard::Line::* part) {
    playState.map = ResourceMap::Get(map);
    EnterRoom(state);
    std::vector<std::string> all;
    for (auto& line : BoardPages::Read(page).lines) all.push_back(line.*part);
    return all;
  };
  constexpr auto state = &Panel_BulletinBoard::Line::state, opens = &Panel_BulletinBoard::Line::opens;
  EXPECT_THAT(read(Panel_BulletinBoard::TYPE_DAMAGES, 1, RoomState::PLAYING, state),
              ElementsAre("300 (75%)", "100 (25%)"));
  EXPECT_THAT(read(Panel_BulletinBoard::TYPE_DAMAGES, 1, RoomState::IDLE, state), ElementsAre("leads", "waits"));
  EXPECT_THAT(read(Panel_BulletinBoard::TYPE_DAMAGES, 2, RoomState::PLAYING, state), ElementsAre("leads", "fights"));
  Room::Get()->loadingPlayers = {2};
  EXPECT_EQ(BoardPages::Read(Panel_BulletinBoard::TYPE_DAMAGES).lines.back().state, "comes");
  EXPECT_THAT(read(Panel_BulletinBoard::TYPE_TIME_LIMITED_PARTY, 3, RoomState::IDLE, opens),
              ElementsAre("", "", "Popup_PlayerMenu:2:PARTY", "Popup_PartyInvite"));
  EXPECT_EQ(BoardPages::Read(Panel_BulletinBoard::TYPE_TIME_LIMITED_PARTY).lines[0].tip->text, "30% for each");
}

TEST_F(LobbyTest, TheDisplayFollowsAPhoneThatIsTurned) {
  LoadTables({});
  OpenLobby();
  Part("DpadController").SetPosition({300, 500});  // where the finger came down
  SetScreen({1920, 1080});
  RunFrames(2);
  EXPECT_NEAR(Part("TopCanvas").GlobalRect().width, TheScreen().size.x, 1);
  EXPECT_EQ(Part("DpadController").Position(), Vec2());
}

TEST_F(LobbyTest, TheBoardOfAFullRoomScrolls) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="PLAZA"/>)"}});
  Login();
  OpenLobby(1);
  EnterRoom(RoomState::IDLE, 0, 0, 48);
  Panel_BulletinBoard::Get()->Fold();
  Panel_BulletinBoard::Get()->Show(Panel_BulletinBoard::TYPE_DAMAGES);
  RunFrames(2);
  EXPECT_LT(Part("Board").Size().y, 520);
  auto& table = *Part("Lines").Get<UITableView>();
  table.ScrollsToBottom();
  EXPECT_TRUE(std::ranges::any_of(table.content->Children(), [](Node* cell) {
    return cell->IsActive() && cell->Find<Label>("Rank")->Text() == "50";
  }));
}

TEST_F(LobbyTest, ABossWhoFallsBehindAScreenLeavesNoBar) {
  LoadTables({{"Units", R"(<Unit ID="1" Tags="BOSS"/>)"}});
  OpenLobby();
  FieldHud::Get().ShowField(false);
  RunFrames(1);
  network::TUnit boss;
  boss.set_id(7);
  boss.set_hp(100);
  LobbyHud::Get()->unitInspector->UpdateHP(boss, false);
  RunFrames(1);
  const std::shared_ptr<const ResourceUnit> kind(std::shared_ptr<void>(), ResourceUnit::Get(1));
  gameEvents.DispatchEvent(GameEventType::UNIT_LEFT, 7, kind);
  EXPECT_FALSE(LobbyHud::Get()->unitInspector->IsShown());

  boss.set_id(8);
  boss.set_hp(12);
  LobbyHud::Get()->unitInspector->UpdateHP(boss, false);
  EXPECT_TRUE(LobbyHud::Get()->unitInspector->IsShown()) << "the next one, though it is weaker";
}

TEST_F(LobbyTest, AReviewIsAskedForAfterAWeekAndAfterAMonth) {
  LoadTables({});
  for (auto [days, dialogs] : {std::pair<int, std::vector<int>>{6, {}}, {8, {12610}}, {20, {}}, {31, {12620}}}) {
    network::LoginResult login;
    login.mutable_player()->mutable_public_()->set_created_at(uint32_t(worldClock.ServerTime()) - days * 24 * 60 * 60);
    MyPlayer& me = Login(login);
    RecordReviewDialog();
    EXPECT_EQ(me.recordedLazyShowDialogs.Get(), dialogs) << days;
    me.recordedLazyShowDialogs.Get().clear();
    me.recordedLazyShowDialogs.Save();
  }
}

TEST_F(LobbyTest, TheBoardRemembersTheLastHuntInTown) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="LOBBY"/>)"},
              {"Strings", R"(<String Key="Panel_BulletinBoard_Rewards_AcquiredGold">Coins&#9;{0}</String>)"}});
  MyPlayer& me = Login();
  OpenLobby();
  me.temporaryGotItems.gold = 1200;
  ResetScene();
  RunFrame();
  OpenLobby(1);
  me.temporaryGotItems.gold += 50;
  auto coins = BoardPages::Read(Panel_BulletinBoard::TYPE_REWARDS).lines.at(1);
  EXPECT_EQ(coins.name, "Coins");
  EXPECT_EQ(coins.state, "1K 200");
}

TEST_F(LobbyTest, RecordedScreensOpenInTownAndOnFields) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="LOBBY"/> <Map ID="2" Type="MISSION"/>)"}});
  MyPlayer& me = Login();
  for (const char* record : {"nonsense", "0|0|Popup_Language", "0|0|Popup_Nothing:3"})
    me.recordedShowPopups.Add(record);
  RecordedScreens recorded;
  playState.map = ResourceMap::Get(2);
  recorded.Open();
  EXPECT_EQ(me.recordedShowPopups.Get().size(), 3u);
  playState.map = ResourceMap::Get(1);
  recorded.Open();
  EXPECT_TRUE(me.recordedShowPopups.Get().empty());
}

TEST_F(LobbyTest, MissionsAreGivenUpWhenTheirTimeIsOver) {
  LoadTables({{"Achievements", R"(<Achievement ID="1" Type="MISSION_DAILY" TimeLimitSeconds="60">
      <ShowDialog State="99" ID="51" Lazy="true"/></Achievement>)"}});
  struct Case {
    int state;
    double until;  // from now on
    bool waits, isTold;
  };
  for (auto [state, until, waits, isTold] :
       {Case{0, 10, true, false}, {0, -10, false, true}, {100, -10, false, false}}) {
    network::LoginResult login;
    network::TAchievement& mission = *login.add_achievements();
    mission.set_id(1);
    mission.set_state(state);
    mission.set_until_at(uint32_t(worldClock.ServerTime() + until));
    MyPlayer& me = Login(login);
    me.recordedLazyShowDialogs.Get().clear();
    me.recordedLazyShowDialogs.Save();
    me.recordedExpiringMissions = {1};
    RecordedScreens().Open();
    EXPECT_EQ(me.recordedExpiringMissions.contains(1), waits) << state << " " << until;
    EXPECT_EQ(me.recordedLazyShowDialogs.Contains(51), isTold) << state << " " << until;
  }
}

TEST_F(LobbyTest, MapsAllowDifferentButtons) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="LOBBY" Tags="HIDE_COMBAT_HUD"/> <Map ID="2" Type="ONI_ROOM"/>
      <Map ID="3" Type="CHAOS" Group="1"/> <Map ID="4" Type="TIME_LIMITED" Group="1"/>
      <Map ID="5" Type="REALM" Mode="9" Group="1"/> <Map ID="6" Mode="1004"/>)"}});
  Login();
  OpenLobby();
  Part("Modes").Add("Test")->Add<TestMode>();
  const std::pair<int, const char*> cases[] = {{1, "Menu SideButtons GuideGroup "},
                                               {2, "Exit Combat GuideGroup "},
                                               {3, "Combat GuideGroup "},
                                               {4, "Menu Combat GuideGroup "},
                                               {5, "Menu SideButtons Combat GuideGroup "},
                                               {6, "Menu SideButtons Combat EventFishing "}};
  auto shown = [] {
    std::string all;
    for (std::string name : {"Menu", "Exit", "SideButtons", "Combat", "GuideGroup", "EventFishing"}) {
      if (Part(name.c_str()).IsActive()) all += name + " ";
    }
    return all;
  };
  for (auto [map, expected] : cases) {
    Arrive(map);
    EXPECT_EQ(shown(), expected) << map;
  }
}

TEST_F(LobbyTest, EachWaveIsCalledOnce) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="EVENT_WAVE" MaxWave="5"/>)"}});
  Login();
  OpenLobby(1);
  auto& mode = *Part("Modes").Add("Test")->Add<TestMode>();
  EnterRoom(RoomState::IDLE, 1);
  EXPECT_FALSE(Part("WaveBanner").IsActive());
  for (int wave : {3, 3, 6, 4}) EnterRoom(RoomState::PLAYING, wave);
  EXPECT_THAT(mode.waves, ElementsAre(3, 4));
  EXPECT_TRUE(Part("WaveBanner").IsActive());
}

TEST_F(LobbyTest, OnlySomeRoomsShowTheirTimer) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="DUNGEON"/> <Map ID="2" Type="ONI_ROOM"/> <Map ID="3" Type="CHAOS"/>)"}});
  Login();
  OpenLobby();
  struct Case {
    int map;
    bool whileItRuns, afterwards;
  };
  for (auto [map, whileItRuns, afterwards] : {Case{1, true, false}, {2, true, true}, {3, false, false}}) {
    Arrive(map);
    EnterRoom(RoomState::PLAYING, 0, edgeClock.ServerTime() + 5);
    RunFrames(2);
    EXPECT_EQ(Part("TimeLeft").IsActive(), whileItRuns) << map;
    AdvanceClock(7);
    RunFrames(2);
    EXPECT_EQ(Part("TimeLeft").IsActive(), afterwards) << map;
  }
}

TEST_F(LobbyTest, TheEventBoardHearsOfAttendance) {
  LoadTables({{"Items", R"(<Item ID="1" Type="ATTENDANCE" AutoReward="false"/>
                           <Item ID="2" Type="ATTENDANCE" AutoReward="true"/> <Item ID="3"/>)"}});
  Login();
  std::string heard;
  lobbyHooks.checkAttendance = [&](bool isNotice) { heard += isNotice ? "notice " : "sheet "; };
  lobbyHooks.keepAttendance = [&](auto&) { heard += "kept "; };
  showGotItems = [&](const GotItems& got) { heard += "shown ", got.closed(); };
  OpenLobby();
  EXPECT_EQ(std::exchange(heard, ""), "notice ");
  for (int item : {1, 3}) gameEvents.DispatchEvent(GameEventType::MY_PLAYER_ITEM_UPDATED, item);
  EXPECT_EQ(std::exchange(heard, ""), "sheet notice ");
  for (int item : {1, 2}) {
    network::ShowEventAttendance reward;
    reward.set_event_item_id(item);
    Push(reward);
  }
  EXPECT_EQ(std::exchange(heard, ""), "shown kept ");
  RunFrames(2);
  EXPECT_EQ(heard, "sheet ");
}

TEST_F(LobbyTest, WhoHasNoFocusLeftGoesToRest) {
  LoadTables({{"Items", R"(<Item ID="-35"/>)"},
              {"Maps", R"(<Map ID="1" Tags="AFK_REWARD" Visible="false"/> <Map ID="2" Tags="AFK_REWARD"/>)"}});
  static int asked;
  QuickMove::tellGuides = [](int map) { asked = map; };
  OpenLobby();
  const auto halfAnHourAgo = uint32_t(edgeClock.ServerTime()) - 1800;
  for (auto [budget, startedAt, goesTo] : {std::tuple(60, 0u, 0), {0, 0u, 2}, {1200, halfAnHourAgo, 0}}) {
    network::LoginResult login;
    network::TItem& time = *login.mutable_player()->mutable_private_bag()->add_items();
    time = Item(1, -35);
    time.set_param2(budget);
    Login(login);
    network::JoinRoom::Result field;  // which may tell later than the bag that the hunt has ended
    field.mutable_me()->mutable_game()->set_focus_hunt_timer_started_at(startedAt);
    roomHooks.begin(field);
    asked = 0;
    gameEvents.DispatchEvent(GameEventType::MY_PLAYER_ITEM_UPDATED, -35);
    EXPECT_EQ(asked, goesTo) << budget;
  }
}

// It is the 15th of June 2025.
TEST_F(LobbyTest, TheDuelLadderFollowsItsSeason) {
  struct Case {
    int chain;
    const char* startAt;
    int minLevel;
    bool isAvailable, isPlayable, isHighlighted;
  };
  for (Case c : {Case{2, "2025-06-15", 0, false, false, false},
                 {1, "2025-07-15", 0, true, false, false},
                 {1, "2025-06-14", 0, true, true, false},
                 {1, "2025-05-15", 0, true, true, true},
                 {1, "2025-06-15", 1, true, true, false}}) {
    LoadTables({{"Items", fmt::format(R"(<Item ID="-26" StartAt="{}"/>)", c.startAt)},
                {"GameData", fmt::format(R"(<BoolArray Key="RankHonorAvailable">true</BoolArray>
                    <Int Key="Popup_RankHonor_Requirement_MinLevel">{}</Int>)",
                                         c.minLevel)}});
    Login();
    selectedChainID.Set(c.chain);
    DuelLadder ladder = DuelLadder::Read();
    EXPECT_EQ(std::tie(ladder.isAvailable, ladder.isPlayable, ladder.isHighlighted),
              std::tie(c.isAvailable, c.isPlayable, c.isHighlighted))
        << c.startAt;
  }
}

TEST_F(LobbyTest, ExperienceOfTheHighestKindOfLevel) {
  struct Case {
    int worldLevel, realmLevel;
    int64_t maxExp;
    float share;
  };
  for (auto [worldLevel, realmLevel, maxExp, share] :
       {Case{0, 0, 10'000, 0.1234f}, {0, 0, 0, 1}, {1, 0, 10'000, 0.5f}, {3, 1, 10'000, 0.75f}}) {
    network::LoginResult login;
    login.mutable_player()->mutable_public_()->set_world_level(worldLevel);
    login.mutable_player()->mutable_public_()->set_realm_level(realmLevel);
    network::TPlayerPrivate& own = *login.mutable_player()->mutable_private_();
    own.set_exp(1'234);
    own.set_max_exp(maxExp);
    own.set_world_exp(1);
    own.set_max_world_exp(2);
    own.set_realm_exp(3);
    own.set_max_realm_exp(4);
    Login(login);
    EXPECT_FLOAT_EQ(ExperienceBar::Share(), share);
  }
}

TEST_F(LobbyTest, ChoosesPotions) {
  LoadTables({{"Items", R"(<Item ID="1" Type="POTION" AddHP="10"/> <Item ID="2" Type="POTION" AddMP="10"/>)"}});
  const ResourceItem *health = ResourceItem::Get(1), *mana = ResourceItem::Get(2);
  using Slots = std::vector<AutoCare::Slot>;
  struct Case {
    const char* what;
    Slots slots;
    float hp, mp;
    const ResourceItem* chosen;
  };
  const Case cases[] = {
      {"at exactly its share", {{health, 0.5f, true, true}}, 0.5f, 1, health},
      {"above it", {{health, 0.5f, true, true}}, 0.51f, 1, nullptr},
      {"not wanted for that", {{health, 0.5f, false, true}}, 0.1f, 0.1f, nullptr},
      {"the first cannot help", {{mana, 0.5f, true, true}, {health, 0.5f, true, false}}, 0.2f, 1, health},
      {"the first has nothing to do", {{health, 1, true, false}, {mana, 0.5f, false, true}}, 1, 0.2f, mana},
      {"the first is used up", {{nullptr, 0.5f, true, true}, {health, 0.5f, true, false}}, 0.2f, 1, health},
  };
  for (const Case& one : cases) EXPECT_EQ(AutoCare::ChoosePotion(one.slots, one.hp, one.mp), one.chosen) << one.what;

  EXPECT_TRUE(AutoCare::IsHungry(39, 100, 1));
  EXPECT_FALSE(AutoCare::IsHungry(40, 100, 1));
  EXPECT_FALSE(AutoCare::IsHungry(0, 100, -1));
  EXPECT_FALSE(AutoCare::IsHungry(0, 0, 3));
}

}  // namespace
