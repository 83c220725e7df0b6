#include <gmock/gmock.h>

#include "ShellTest.h"
#include "data/ResourceMap.h"
#include "shell/MapLocks.h"
#include "shell/QuickMove.h"

namespace {

// Level 5, combat power 100, and achievement 1 is done.
struct LockCase {
  const char* what;
  const char* map;  // attributes of map 2, whose main map is 1
  const char* mainMap;
  bool navigatorDesc, includeMainDesc;
  bool isLocked;
  const char* reasons;
};

class MapLockTest : public ShellTest, public testing::WithParamInterface<LockCase> {};

}  // namespace

TEST_P(MapLockTest, SaysWhatIsMissing) {
  const LockCase& c = GetParam();
  LoadTables({{"Maps", std::string(R"(<Map ID="1" Group="1" Name="Main" Type="PLAZA" Tags="MAIN)") + c.mainMap +
                           R"(/><Map ID="2" Group="1" Name="Sub" )" + c.map + "/>"},
              {"Achievements",
               R"(<Achievement ID="1"/><Achievement ID="2" Name="Fish"/><Achievement ID="3" Desc="Catch a fish"/>)"},
              {"Strings", R"(<String Key="Popup_QuickMove_PlayerLevel_Lock">level {0} {1}</String>
                             <String Key="Popup_QuickMove_BattlePower_Lock">power {0} {1}</String>
                             <String Key="Popup_QuickMove_Achievement_Lock">ach {0} {1}</String>
                             <String Key="MapNavigator_Achievement_Lock">sign {0} {1}</String>)"}});
  network::LoginResult login;
  login.mutable_player()->mutable_public_()->set_level(5);
  network::TAchievement& done = *login.add_achievements();
  done.set_id(1);
  done.set_state(100);
  Login(login);
  playState.power = 100;
  std::string reasons;
  EXPECT_EQ(Utility::CheckLock(*ResourceMap::Get(2), reasons, c.navigatorDesc, c.includeMainDesc), c.isLocked);
  EXPECT_EQ(reasons, c.reasons);
}

INSTANTIATE_TEST_SUITE_P(
    , MapLockTest,
    testing::Values(LockCase{"nothing", R"(Type="PLAZA" Level="5" AchievementIDs="1")", "\"", false, false, false, ""},
                    LockCase{"the level", R"(Type="PLAZA" Level="6")", "\"", false, false, true, "level 6 Sub"},
                    LockCase{"hunting fields have no level", R"(Type="DUNGEON" Level="6")", "\"", false, false, false,
                             ""},
                    LockCase{"enough power", R"(Tags="LOCK_POWER" BattlePower="100")", "\"", false, false, false, ""},
                    LockCase{"power that nobody checks", R"(BattlePower="101")", "\"", false, false, false, ""},
                    LockCase{"power, deeds, level",
                             R"(Type="PLAZA" Tags="LOCK_POWER" BattlePower="101" AchievementIDs="2,3" Level="9")", "\"",
                             false, false, true, "power Sub 101\nach Sub Fish\nCatch a fish\nlevel 9 Sub"},
                    LockCase{"its main map", "", R"(" Level="7")", false, false, true, ""},
                    LockCase{"its main map, told", R"(AchievementIDs="2")", R"(" AchievementIDs="2")", false, true,
                             true, "ach Main Fish\nach Sub Fish"},
                    LockCase{"a sign has room for the main map", R"(AchievementIDs="2")", R"(" AchievementIDs="2")",
                             true, false, true, "sign Main Fish"}),
    [](auto& info) {
      std::string name = info.param.what;
      std::erase_if(name, [](char c) { return !std::isalnum(c); });
      return name;
    });

// Every join ends in one answer, whatever becomes of it.
TEST_F(ShellTest, JoinsThatCannotBeSent) {
  LoadTables({{"Maps", R"(<Map ID="1" PrimeMapID="2"/><Map ID="2" Type="PLAZA" Level="9"/>)"}});
  Login();
  std::vector<bool> answers;
  auto done = [&](bool entered) { answers.push_back(entered); };
  for (int i = 0; i < 2; i++) {  // there is no connection; the second try is not held up by the first
    QuickMove::JoinRoom(*ResourceMap::Get(1), {.done = done});
    EXPECT_FALSE(QuickMove::IsLoading());
  }
  QuickMove::JoinRoom(*ResourceMap::Get(2), {.done = done});  // locked
  EXPECT_EQ(answers, std::vector<bool>(3, false));
  ResetScene();  // with what the player was told
}
