/*
 * Sends achievement states to a signed-in player and checks what the shell makes of them: dialogs,
 * popups, toasts, notices, the tracked board and the order of lists. The rows are loaded once for
 * the suite. States reach the player in two ways, with the login or as a push, and the difference
 * matters: a push that changes a state can bring up screens, while a login by itself raises no
 * toast.
 */
#include "ShellTest.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "net/messages/players.pb.h"
#include "net/messages/progress.pb.h"
#include "rules/Maps.h"
#include "shell/player/Notices.h"

using State = ResourceAchievement::State;

namespace {

struct AchievementTest : ShellTest {
  static void SetUpTestSuite() {
    // Achievement 2 comes after 1 by its ClientParentID, and the time of 5 ran out in 2020. State
    // 0 in these rows is DOING and 100 is COMPLETED.
    LoadTables({{"Achievements", R"(
        <Achievement ID="1"><Type>NORMAL</Type><Name>First steps</Name><EventPopup>Popup_Event:1</EventPopup>
          <ShowDialog State="0" ID="51"/><ShowDialog State="100" ID="52" Lazy="true"/>
          <ShowPopup State="100" ID="Popup_Box:3"/></Achievement>
        <Achievement ID="2"><Type>NORMAL</Type><ClientParentID>1</ClientParentID><ShowDialog State="100" ID="53"/></Achievement>
        <Achievement ID="3"><Type>DAILY</Type></Achievement>
        <Achievement ID="4"><Type>MISSION_DAILY</Type><TimeLimitSeconds>60</TimeLimitSeconds></Achievement>
        <Achievement ID="5"><Type>NORMAL</Type><UntilAt>2020-01-01</UntilAt></Achievement>
        <Achievement ID="700003"/>)"},
                {"Maps", R"(
        <Map ID="1"><ConquerOrder>1</ConquerOrder><ConquerAchievementID>1</ConquerAchievementID></Map>
        <Map ID="2"><ConquerOrder>2</ConquerOrder><ConquerAchievementID>2</ConquerAchievementID></Map>)"},
                {"Strings", R"(<String Key="Popup_Achievement_Completed">{0} is done</String>)"}});
  }
};

network::TAchievement Achievement(int id, int state) {
  network::TAchievement achievement;
  achievement.set_id(id);
  achievement.set_state(state);
  return achievement;
}
void PushAchievement(int id, int state) {
  network::AchievementUpdated push;
  *push.mutable_achievement() = Achievement(id, state);
  ShellTest::Push(push);
}
network::LoginResult LoginWith(int id, int state) {
  network::LoginResult login;
  *login.add_achievements() = Achievement(id, state);
  return login;
}

}  // namespace

TEST_F(AchievementTest, AreOpenFromTheStartOrNot) {
  MyPlayer& player = Login(LoginWith(5, State::COMPLETED));
  EXPECT_TRUE(player.IsAchievementDoing(1));
  EXPECT_TRUE(player.IsAchievementDisabled(3));
  EXPECT_EQ(player.GetAchievementByDataID(3), nullptr);
  // Asking in this way makes an entry for an achievement that the server hasn't mentioned, as long
  // as the tables have a row for it; 99 has none and gives null.
  EXPECT_EQ(player.GetOrCreateAchievementByDataID(3)->state(), State::DISABLED);
  EXPECT_FALSE(player.IsAchievementCompleted(5));  // its time is over, whatever the server says
  EXPECT_EQ(player.GetOrCreateAchievementByDataID(99), nullptr);
}

TEST_F(AchievementTest, BringUpScreensWhenTheirStateChanges) {
  MyPlayer& player = Login();
  PushAchievement(1, State::DOING);  // as it was
  EXPECT_TRUE(player.recordedShowDialogs.Get().empty());
  // Going to READY and back makes DOING a change, and so dialog 51 comes up.
  PushAchievement(1, State::READY);
  PushAchievement(1, State::DOING);
  EXPECT_EQ(player.recordedShowDialogs.Get(), std::vector{51});
  // Dialog 53 is held back because achievement 1 isn't completed, but the toast still comes; its
  // name is empty as the row has none.
  PushAchievement(2, State::COMPLETED);  // its parent is not
  // The second push changes nothing, so it must not bring the dialog, the popup or the toast
  // again.
  for (int i = 0; i < 2; i++) PushAchievement(1, State::COMPLETED);

  EXPECT_TRUE(player.recordedShowDialogs.Get().empty());  // the first dialog is out of date
  EXPECT_EQ(player.recordedLazyShowDialogs.Get(), std::vector{52});
  EXPECT_EQ(player.recordedShowPopups.Get(), std::vector<std::string>{"1|100|Popup_Box:3"});
  EXPECT_EQ(host.toasts, (std::vector<std::string>{" is done", "First steps is done"}));
  // Each of the six pushes is announced, also the two that repeat a state.
  EXPECT_EQ(Count(GameEventType::MY_ACHIEVEMENT_UPDATED), 6u);

  // They wait for the next start of the game, which brings nothing up by itself.
  MyPlayer& again = Login(LoginWith(1, State::COMPLETED));
  EXPECT_EQ(again.recordedLazyShowDialogs.Get(), std::vector{52});
  EXPECT_EQ(host.toasts.size(), 2u);
}

TEST_F(AchievementTest, CountForEventScreensUntilTheirRewardIsTaken) {
  MyPlayer& player = Login(LoginWith(1, State::COMPLETED));
  PushAchievement(1, State::COMPLETED);
  EXPECT_TRUE(player.GetCompletedEventPopupAchievementsExist());
  // With a name it asks for the achievements of that screen, without one for those of any.
  EXPECT_TRUE(player.GetCompletedEventPopupAchievementsExist("Popup_Event:1"));
  EXPECT_FALSE(player.GetCompletedEventPopupAchievementsExist("Popup_Event:2"));
  PushAchievement(1, State::GOT_REWARD);
  EXPECT_FALSE(player.GetCompletedEventPopupAchievementsExist());
}

// Completing 1 leaves it on the board, since its reward is still to be taken. Then 2 takes its
// place, the one that has 1 as its parent.
TEST_F(AchievementTest, GiveWayToTheNextOnTheBoard) {
  trackedAchIDs.Add(1);
  Login();
  PushAchievement(1, State::COMPLETED);
  EXPECT_EQ(trackedAchIDs.Get(), std::vector{1});
  PushAchievement(1, State::GOT_REWARD);
  EXPECT_EQ(trackedAchIDs.Get(), std::vector{2});
}

TEST_F(AchievementTest, LockThoseThatComeAfterThem) {
  MyPlayer& player = Login(LoginWith(2, State::COMPLETED));
  EXPECT_TRUE(player.IsAchievementCompleted(2));
  // Achievement 2 is completed, but its notice waits until 1, its parent, is done with.
  EXPECT_FALSE(HasRelevanceNotice(*ResourceAchievement::Get(2)));
  PushAchievement(1, State::GOT_REWARD);
  EXPECT_TRUE(HasRelevanceNotice(*ResourceAchievement::Get(2)));
  // By now the achievements of both maps are done, and the one with the higher ConquerOrder
  // counts.
  EXPECT_EQ(GetCompletedTopConquer(player)->id, 2);

  auto achievements = ResourceManager::Get().Achievements();
  std::ranges::sort(achievements, Comparer::Compare);
  // A reward that waits to be taken comes first, and one that has been taken goes last.
  EXPECT_EQ(achievements.front()->id, 2);
  EXPECT_EQ(achievements.back()->id, 1);
}

TEST_F(AchievementTest, AreReportedUntilTheServerAgrees) {
  auto isReported = [] {
    // Opened anew at each call, to read what is stored and not what the player holds in memory.
    GameHashSetPrefs<int> requested("RequestedClearAchievementIDs", {.eachChain = true});
    return requested.Contains(700003);
  };
  Login().ClearAchievement(700003);
  EXPECT_TRUE(isReported());
  // A new login without the achievement is no answer from the server, so the report has to outlast
  // it.
  Login();
  EXPECT_TRUE(isReported());
  EXPECT_FALSE(IsTutorialEnded());
  PushAchievement(700003, State::COMPLETED);
  EXPECT_FALSE(isReported());
  EXPECT_TRUE(IsTutorialEnded());
}
