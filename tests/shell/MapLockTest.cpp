/*
 * Checks when a map is locked, which reasons the player is told, and where a join ends up. The
 * lock cases are table rows: each one builds two maps from attribute text, signs in a fixed player
 * and compares the verdict and the reasons. The join tests go through QuickMove without a
 * connection, so they look at the done callback, the alerts and the map that the guides are told
 * of.
 */
#include <gmock/gmock.h>

#include "ShellTest.h"
#include "data/ResourceMap.h"
#include "shell/rooms/MapLocks.h"
#include "shell/rooms/QuickMove.h"

namespace {

// Level 5, combat power 100, and achievement 1 is done.
struct LockCase {
  const char* what;
  // Pasted as it stands into the XML element, so it must be valid attribute text; empty means that
  // the map itself has no conditions.
  const char* map;  // attributes of map 2, whose main map is 1
  // Continues the Tags value that the test leaves open, so it must begin with the closing quote. A
  // lone quote adds nothing, and more attributes may follow it.
  const char* mainMap;
  // The first picks the shorter texts of a navigator sign, which tell of the main map alone when
  // both maps are locked. The second puts the main map's reasons before the map's own.
  bool navigatorDesc, includeMainDesc;
  bool isLocked;
  // One reason per line; it can be empty even though the map is locked.
  const char* reasons;
};

class MapLockTest : public ShellTest, public testing::WithParamInterface<LockCase> {};

}  // namespace

TEST_P(MapLockTest, SaysWhatIsMissing) {
  const LockCase& c = GetParam();
  // The tables are loaded again for each case, because the map attributes are part of the case.
  LoadTables({{"Maps", std::string(R"(<Map ID="1" Group="1" Name="Main" Type="PLAZA" Tags="MAIN)") + c.mainMap +
                           R"(/><Map ID="2" Group="1" Name="Sub" )" + c.map + "/>"},
              {"Achievements",
               R"(<Achievement ID="1"/><Achievement ID="2" Name="Fish"/><Achievement ID="3" Desc="Catch a fish"/>
                  <Achievement ID="4" Tags="ACH_DEFEAT_MONSTER" Param1="9" CompleteParam1="1"/>
                  <Achievement ID="5" Tags="ACH_DEFEAT_MONSTER,FIELD_BOSS_POINT" Name="Blots" CompleteParam1="40"/>)"},
              {"Units", R"(<Unit ID="9" Name="Kiln Lord"/>)"},
              {"Strings", R"(<String Key="Popup_QuickMove_PlayerLevel_Lock">level {0} {1}</String>
                             <String Key="Popup_QuickMove_BattlePower_Lock">power {0} {1}</String>
                             <String Key="Popup_QuickMove_KillMonster_Lock">beat {0} {1}</String>
                             <String Key="Popup_QuickMove_Achievement_KillMonsters_Lock">{0} {1} {2}/{3}</String>
                             <String Key="MapNavigator_Blocked">{1} first</String>
                             <String Key="Popup_QuickMove_Achievement_Lock">ach {0} {1}</String>
                             <String Key="MapNavigator_Achievement_Lock">sign {0} {1}</String>)"}});
  // The login holds only achievement 1, so the others in the table count as not done, and a kill
  // count starts at 0.
  network::LoginResult login;
  login.mutable_player()->mutable_public_()->set_level(5);
  network::TAchievement& done = *login.add_achievements();
  done.set_id(1);
  done.set_state(100);
  Login(login);
  playState.power = 100;
  std::string reasons;
  EXPECT_EQ(Utility::CheckLock(*ResourceMap::Get(2), reasons, {c.navigatorDesc, c.includeMainDesc}), c.isLocked);
  EXPECT_EQ(reasons, c.reasons);
}

// Limits are inclusive: level 5 and power 100 are enough, 6 and 101 are not. Level holds back a
// PLAZA but not a DUNGEON, and power counts only with the LOCK_POWER tag. Reasons come in the
// order power, achievements, level. An achievement with a Desc shows that text unchanged. A single
// kill names the monster from the Units table through Param1, while 40 kills show the
// achievement's name and the progress.
INSTANTIATE_TEST_SUITE_P(
    , MapLockTest,
    testing::Values(
        LockCase{"nothing", R"(Type="PLAZA" Level="5" AchievementIDs="1")", "\"", false, false, false, ""},
        LockCase{"the level", R"(Type="PLAZA" Level="6")", "\"", false, false, true, "level 6 Sub"},
        LockCase{"hunting fields have no level", R"(Type="DUNGEON" Level="6")", "\"", false, false, false, ""},
        LockCase{"enough power", R"(Tags="LOCK_POWER" BattlePower="100")", "\"", false, false, false, ""},
        LockCase{"power that nobody checks", R"(BattlePower="101")", "\"", false, false, false, ""},
        LockCase{"power, deeds, level",
                 R"(Type="PLAZA" Tags="LOCK_POWER" BattlePower="101" AchievementIDs="2,3" Level="9")", "\"", false,
                 false, true, "power Sub 101\nach Sub Fish\nCatch a fish\nlevel 9 Sub"},
        LockCase{"one monster, and many", R"(AchievementIDs="4,5")", "\"", false, false, true,
                 "beat Sub Kiln Lord\nSub Blots 0/40"},
        LockCase{"the main map's monster", "", R"(" AchievementIDs="4")", true, false, true, "Kiln Lord first"},
        LockCase{"its main map", "", R"(" Level="7")", false, false, true, ""},
        LockCase{"its main map, told", R"(AchievementIDs="2")", R"(" AchievementIDs="2")", false, true, true,
                 "ach Main Fish\nach Sub Fish"},
        LockCase{"a sign has room for the main map", R"(AchievementIDs="2")", R"(" AchievementIDs="2")", true, false,
                 true, "sign Main Fish"}),
    [](auto& info) {
      std::string name = info.param.what;
      // Test names may hold only letters, digits and underscores and must be unique, so two
      // descriptions must not differ by spaces or punctuation alone.
      std::erase_if(name, [](char c) { return !std::isalnum(c); });
      return name;
    });

// A lost join is answered; of a locked map only the player hears.
TEST_F(ShellTest, JoinsThatCannotBeSent) {
  LoadTables({{"Maps", R"(<Map ID="1" PrimeMapID="2"/><Map ID="2" Type="PLAZA" Level="9"/>)"}});
  Login();
  std::vector<bool> answers;
  auto done = [&](bool entered) { answers.push_back(entered); };
  for (int i = 0; i < 2; i++) {  // there is no connection; the second try is not held up by the first
    QuickMove::JoinRoom(*ResourceMap::Get(1), {.done = {nullptr, done}});
    EXPECT_FALSE(QuickMove::IsLoading());
  }
  QuickMove::JoinRoom(*ResourceMap::Get(2), {.done = {nullptr, done}});  // locked
  // The length matters as much as the values: a third entry would mean that the locked map had
  // answered too.
  EXPECT_EQ(answers, std::vector<bool>(2, false));
}

// Both maps need the same kill, and only the string for that reason is in the table, so the alert
// must be built from it with the monster's name.
TEST_F(ShellTest, AMapThatIsClosedByItsMainMapSaysWhy) {
  LoadTables({{"Maps", R"(<Map ID="1" Group="1" Tags="MAIN" AchievementIDs="4"/>
                          <Map ID="2" Group="1" AchievementIDs="4"/>)"},
              {"Achievements", R"(<Achievement ID="4" Tags="ACH_DEFEAT_MONSTER" Param1="9" CompleteParam1="1"/>)"},
              {"Units", R"(<Unit ID="9" Name="Kiln Lord"/>)"},
              {"Strings", R"(<String Key="Popup_QuickMove_KillMonster_Lock">{1} first</String>)"}});
  Login();
  QuickMove::JoinRoom(*ResourceMap::Get(2));
  const Ref<UIPopup> alert = GameManager::Get().GetPopup("Popup_Alert");
  ASSERT_TRUE(alert);
  EXPECT_TRUE(std::ranges::any_of(alert->node->AllInChildren<Label>(),
                                  [](const Label* label) { return label->Text() == "Kiln Lord first"; }));
}

TEST_F(ShellTest, AJoinKeepsTheScreenThatWaitsForIt) {
  LoadTables({{"Maps", R"(<Map ID="1" BattlePower="5"/>)"}});
  Login();
  struct Screen : Component {
    std::shared_ptr<int> memory = std::make_shared<int>();
  };
  auto* screen = Scene()->Add("screen")->Add<Screen>();
  // A weak pointer watches the component without keeping it alive, so it expires as soon as the
  // last owner lets go.
  std::weak_ptr memory = screen->memory;
  std::string heard;
  auto done = [&](bool) { heard = memory.expired() ? "freed" : "kept"; };
  QuickMove::JoinRoom(*ResourceMap::Get(1), {.isCheckPower = true, .done = {screen, done}});
  // The screen is destroyed while the alert about too little power is still open. The join must
  // hold on to it until the player answers, because done is called on its behalf.
  screen->node->Destroy();
  RunFrame();
  GameManager::Get().GetPopup<Popup_Alert>()->OnOK();
  EXPECT_EQ(heard, "kept");
  ResetScene();
  RunFrame();
  // Once the join is over nothing may hold the screen any longer, or it would leak.
  EXPECT_TRUE(memory.expired());
}

// There is no connection, but the guides hear which map was asked for. The player has level 0 and no power.
TEST_F(ShellTest, JoinsLeadWhereTheTablesSay) {
  LoadTables({{"Maps", R"(<Map ID="1" PrimeMapID="2"/> <Map ID="2" PrimeMapID="3"/> <Map ID="3"/>
      <Map ID="4" Level="9" SecondaryMapID="1"/> <Map ID="5" Level="9" SecondaryMapID="4"/>
      <Map ID="6" PrimeMapID="7"/> <Map ID="7" PrimeMapID="3" Tags="CREATE_ROOM"/>
      <Map ID="8" PrimeMapID="9"/> <Map ID="9" PrimeMapID="8"/>
      <Map ID="10" PrimeMapID="3" BattlePower="5"/> <Map ID="11" PrimeMapID="12"/> <Map ID="12" BattlePower="5"/>)"}});
  Login();
  // Static, so that the lambda below can write to it without a capture.
  static int asked;
  auto tellBefore = std::exchange(QuickMove::tellGuides, [](int map) { asked = map; });
  struct Case {
    const char* what;
    int map, entered;  // 0: none, or not before the player has answered
  };
  // Prime maps are followed to the end, 1 to 2 to 3. Map 4 is locked by its level, so its
  // secondary map 1 is taken, which again leads to 3. Map 7 opens a room, so its own prime is
  // ignored. The circle of 8 and 9 must stop, at 8. Maps 10 and 11 wait for an answer about power,
  // whether the map itself or its prime asks for it.
  for (auto [what, map, entered] : {Case{"from prime to prime", 1, 3},
                                    {"the secondary one's prime", 4, 3},
                                    {"both are locked", 5, 0},
                                    {"a room that is opened is the end", 6, 7},
                                    {"a circle", 8, 8},
                                    {"too weak for the map itself", 10, 0},
                                    {"too weak for its prime", 11, 0}}) {
    // Cleared before each join, so that a map left from the case before cannot pass for an answer.
    asked = 0;
    QuickMove::JoinRoom(*ResourceMap::Get(map), {.isCheckPower = true});
    EXPECT_EQ(asked, entered) << what;
  }
  // The hook is shared by the whole program, so the earlier one has to come back for later tests.
  QuickMove::tellGuides = tellBefore;
}
