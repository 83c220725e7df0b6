#include "features/progression/missions/MissionRules.h"

#include "../../shell/ShellTest.h"

namespace {

using State = ResourceAchievement::State;

struct MissionRules : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Achievements", R"(
        <Achievement ID="1" Type="MISSION_DAILY" Grade="1"><AddItem ID="31"/><AddItem ID="32" ChainID="9"/></Achievement>
        <Achievement ID="2" Type="MISSION_DAILY" Grade="1" ParentID="1"/>
        <Achievement ID="3" Type="MISSION_DAILY" Grade="9"/>
        <Achievement ID="4" Type="MISSION_EVENT" MapID="11"/> <Achievement ID="5" Type="MISSION_EVENT" MapID="11"/>
        <Achievement ID="6" Tags="ACH_PLAYER_MISSION_LEVEL" Param1="5"/>)"},
                {"Maps", R"(<Map ID="11" MissionAchievementID="4" Ticket="33"/>)"},
                {"Items", R"(<Item ID="31"/> <Item ID="32"/> <Item ID="33" Type="TICKET"/>)"},
                {"GameData", R"(<IntArray Key="MissionDailyMinGrade">1</IntArray>
                                <IntArray Key="MissionDailyMaxGrade">2</IntArray>)"}});
  }

  void Begin(int goalID, int state, int tickets = 1, int missionLevel = 1, double left = 60) {
    network::LoginResult login;
    login.mutable_player()->mutable_public_()->set_mission_grade(1);
    login.mutable_player()->mutable_public_()->set_mission_level(missionLevel);
    if (tickets > 0) *login.mutable_player()->mutable_private_bag()->add_items() = Item(1, 33, tickets);
    for (int id : {1, 2, 3, goalID}) {
      network::TAchievement& goal = *login.add_achievements();
      goal.set_id(id);
      goal.set_state(id == goalID ? state : State::READY);
      if (id == goalID) goal.set_until_at(uint32_t(worldClock.ServerTime() + left));
    }
    Login(login);
  }
};

TEST_F(MissionRules, OffersWhatIsOpenToThisGradeAndPaysWhatThisChainHas) {
  Begin(6, State::DOING);
  EXPECT_EQ(IDsOf(GetMissions(false)), std::vector{1});
  const std::vector<AddItem> rewards = GetMissionRewards(*ResourceAchievement::Get(1));
  ASSERT_EQ(rewards.size(), 1u);
  EXPECT_EQ(rewards[0].id, 31);
}

TEST_F(MissionRules, AMapIsOpenToItsOwnMissionInTimeAndWithATicket) {
  const struct {
    int mission, tickets;
    double left;
    bool isOpen;
  } cases[] = {{4, 1, 60, true}, {5, 1, 60, false}, {4, 0, 60, false}, {4, 1, -60, false}};
  for (auto& one : cases) {
    Begin(one.mission, State::DOING, one.tickets, 1, one.left);
    EXPECT_EQ(JoinMapAvailable(one.mission), one.isOpen) << &one - cases;
  }
}

TEST_F(MissionRules, ALevelsRewardWaitsForItsLevel) {
  for (int level : {4, 5}) {
    Begin(6, State::COMPLETED, 1, level);
    EXPECT_EQ(GetClaimableLevelReward() != nullptr, level == 5);
  }
}

}  // namespace
