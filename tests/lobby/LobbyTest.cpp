#include "../shell/ShellTest.h"

#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "lobby/AutoCare.h"
#include "lobby/ContentsButtons.h"
#include "lobby/LobbyActions.h"
#include "lobby/Panel_BulletinBoard.h"
#include "lobby/RecordedScreens.h"
#include "lobby/Scene_Lobby.h"
#include "lobby/ScreenButton.h"
#include "lobby/ShortAmount.h"
#include "net/messages/units.pb.h"
#include "shell/BadgeSource.h"

namespace {

bool hasMail = false, hasMission = false;
const BadgeSource mail(&GameSettings::mailboxBadgeFlag, "Test", [] { return hasMail; });
const BadgeSource failing(&GameSettings::clanBadgeFlag, "Test", []() -> bool { throw std::runtime_error("no clan"); });
const BadgeSource mission(&GameSettings::missionBadgeFlag, "Test", [] { return hasMission; });

int actionsRun = 0;
const LobbyAction failingAction(1, [] { throw std::runtime_error("no"); });
const LobbyAction countedAction(2, [] { actionsRun++; });

struct LobbyTest : ShellTest {
  LobbyTest() {
    hasMail = hasMission = false;
    SetScreen({1080, 1920});
    SetContentPacks({});  // those that other tests have downloaded
    SetContentFolder("content");
    ForgetTemplates();
  }
  ~LobbyTest() override {
    ResetScene();
    ForgetTemplates();
    RunFrame();
  }

  static Scene_Lobby& OpenLobby() {
    auto* lobby = Instantiate<Scene_Lobby>("Scene_Lobby", SceneCanvas());
    RunFrames(1);
    FieldHud::Get().ShowField(true);
    Tell(GameEventType::MAP_LOADED);
    RunFrames(2);
    return *lobby;
  }
  static void RunFrames(int count) {
    for (int i = 0; i < count; i++) RunFrame();
  }
  static void Tell(GameEventType type) { gameEvents.DispatchEvent(type); }
};

TEST_F(LobbyTest, BadgesFollowTheirSources) {
  constexpr int longEnough = 60;
  Login();
  OpenLobby();
  hasMission = true;
  Tell(GameEventType::MY_PLAYER_UPDATED);
  RunFrames(longEnough);
  EXPECT_TRUE(MainBadges::IsShown(MainBadge::Mission));
  EXPECT_FALSE(MainBadges::IsMenuShown());  // missions do not count for it

  hasMail = true;
  mail.Refresh();
  RunFrames(1);
  EXPECT_TRUE(MainBadges::IsShown(MainBadge::Mailbox));
  EXPECT_TRUE(MainBadges::IsMenuShown());
  GameManager::Get().topBadge.Set(false);
  EXPECT_FALSE(MainBadges::IsShown(MainBadge::Mailbox));
  EXPECT_FALSE(MainBadges::IsMenuShown());
  GameManager::Get().topBadge.Set(true);
}

TEST_F(LobbyTest, OneActionThatFailsDoesNotHoldUpTheNext) {
  actionsRun = 0;
  Login();
  OpenLobby();
  RunFrames(100);
  EXPECT_EQ(actionsRun, 1);
}

TEST_F(LobbyTest, ButtonsWithoutAScreenAreNotThere) {
  Login();
  Node* menu = Instantiate("Popup_LobbyMenu", SceneCanvas());
  for (auto* button : menu->AllInChildren<ScreenButton>()) {
    EXPECT_EQ(button->node->IsActiveSelf(), HasTemplate(button->opens.substr(0, button->opens.find(':'))))
        << button->opens;
  }
}

TEST_F(LobbyTest, TablesAddButtons) {
  LoadTables({{"Items", R"(<Item ID="97"><HUDContentsButtonGroup Key="Contents2">
      <Param ID="Always" Args="Popup_Language"/>
      <Param ID="Later" Args="Popup_Language"><AppearValidator MinLevel="2"/></Param>
      <Param ID="Missing" Args="Popup_Nothing"/>
    </HUDContentsButtonGroup></Item>)"}});
  Login();
  OpenLobby();
  auto shown = [] {
    std::string all;
    for (auto* button : LobbyHud::Get()->node->AllInChildren<HUDContentsButton>())
      all += button->node->IsActiveSelf() ? '1' : '0';
    return all;
  };
  EXPECT_EQ(shown(), "100");
  network::LoginResult login;
  login.mutable_player()->mutable_public_()->set_level(2);
  Login(login);
  Tell(GameEventType::MY_PLAYER_UPDATED);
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
    shown.Show(unit, isAlly);
    return shown.node->Find<Label>("Target")->Text();
  };
  EXPECT_EQ(show(1, 80, false), "1");
  EXPECT_EQ(show(2, 50, false), "1");  // it is weaker
  EXPECT_EQ(show(3, 90, true), "3");
  EXPECT_EQ(show(4, 100, false), "3");  // allies stay
}

TEST_F(LobbyTest, TheBoardLeavesOutWhatMakesNoSenseHere) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="LOBBY"/>)"}});
  Login();
  OpenLobby();
  playState.map = ResourceMap::Get(1);
  Panel_BulletinBoard& board = *Panel_BulletinBoard::Get();
  board.NextType(1);
  EXPECT_EQ(BoardPage(board.type.Get()), BoardPage::REWARDS);
  board.NextType(1);
  EXPECT_EQ(BoardPage(board.type.Get()), BoardPage::TRACKED_ACHS);
  board.NextType(-1);
  EXPECT_EQ(BoardPage(board.type.Get()), BoardPage::REWARDS);
}

TEST_F(LobbyTest, RecordedScreensOpenWhenThereIsRoom) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="LOBBY"/> <Map ID="2" Type="MISSION"/>)"}});
  MyPlayer& me = Login();
  for (const char* record : {"0|0|Popup_Language", "nonsense", "0|0|Popup_Nothing:3"})
    me.recordedShowPopups.Add(record);
  RecordedScreens recorded;
  playState.map = ResourceMap::Get(2);
  recorded.Open();
  EXPECT_EQ(me.recordedShowPopups.Get().size(), 3u);
  playState.map = ResourceMap::Get(1);
  recorded.Open();
  EXPECT_EQ(me.recordedShowPopups.Get(), std::vector<std::string>{"0|0|Popup_Nothing:3"});  // not in this version yet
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
    mission.set_until_at(uint32_t(worldClock.Time() + until));
    MyPlayer& me = Login(login);
    me.recordedLazyShowDialogs.Clear();
    me.recordedExpiringMissions = {1};
    RecordedScreens().Open();
    EXPECT_EQ(me.recordedExpiringMissions.contains(1), waits) << state << " " << until;
    EXPECT_EQ(me.recordedLazyShowDialogs.Contains(51), isTold) << state << " " << until;
  }
}

TEST_F(LobbyTest, MapsAllowDifferentButtons) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="LOBBY" Tags="HIDE_COMBAT_HUD"/> <Map ID="2" Type="ONI_ROOM"/>)"}});
  Login();
  OpenLobby();
  auto isShown = [](const char* name) { return LobbyHud::Get()->node->Find(name)->IsActive(); };
  struct Case {
    int map;
    bool menu, exit, combat;
  };
  for (auto [map, menu, exit, combat] : {Case{1, true, false, false}, {2, false, true, true}}) {
    playState.map = ResourceMap::Get(map);
    Tell(GameEventType::MAP_LOADED);
    EXPECT_EQ(isShown("Menu"), menu) << map;
    EXPECT_EQ(isShown("SideButtons"), menu) << map;
    EXPECT_EQ(isShown("Exit"), exit) << map;
    EXPECT_EQ(isShown("Combat"), combat) << map;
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
      {"the first is used up", {{nullptr, 0.5f, true, true}, {health, 0.5f, true, false}}, 0.2f, 1, health},
  };
  for (const Case& one : cases) EXPECT_EQ(AutoCare::ChoosePotion(one.slots, one.hp, one.mp), one.chosen) << one.what;

  EXPECT_TRUE(AutoCare::IsHungry(39, 100, 1));
  EXPECT_FALSE(AutoCare::IsHungry(40, 100, 1));
  EXPECT_FALSE(AutoCare::IsHungry(0, 100, -1));
  EXPECT_FALSE(AutoCare::IsHungry(0, 0, 3));
}

TEST(ShortAmount, HasSoManyDigits) {
  EXPECT_EQ(ShortAmount(0), "0");
  EXPECT_EQ(ShortAmount(99'999), "99,999");
  EXPECT_EQ(ShortAmount(128'400), "128.4K");
  EXPECT_EQ(ShortAmount(9'999, 3), "9,999");
  EXPECT_EQ(ShortAmount(12'408'350, 3), "12.4M");
  EXPECT_EQ(ShortAmount(128'408'350, 3), "128M");
  EXPECT_EQ(ShortAmount(3'000'000'000), "3G");
}

}  // namespace
