/*
 * Checks when records, badges and lobby buttons show that something waits for the player. One set
 * of tables serves the suite, and the tests sign in a player whose items, level, money or
 * achievement states decide the outcome. Signing in again replaces the state of the case before,
 * so a loop can walk through many players. Times are set relative to the server's clock and dates
 * relative to today.
 */
#include "ShellTest.h"
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceBase.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "net/messages/players.pb.h"
#include "shell/BadgeSource.h"
#include "shell/player/Conditions.h"
#include "shell/player/Notices.h"

namespace {

struct NoticeTest : ShellTest {
  static void SetUpTestSuite() {
    // The links between records matter as much as the records. Item 7, item 10 and achievement 1
    // share the popup Popup_Event:2 and event 9, item 8 leads to item 7 as its child, and map 1
    // names achievement 1. Item 9 is its own child, which would loop for ever if nothing stopped
    // it.
    LoadTables({{"Items", R"(
        <Item ID="1"><Type>SPAWN</Type><CashPrice>10</CashPrice></Item>
        <Item ID="2"><Type>FARM</Type></Item>
        <Item ID="3"><Type>RECIPE</Type><MaterialItem ID="30" Count="2"/><MaterialItem ID="31"/></Item>
        <Item ID="4"><Type>RECIPE</Type><Tag>INHERIT_OPTION</Tag><MaterialItem ID="40"/></Item>
        <Item ID="5"><Type>ATTENDANCE</Type><AutoReward>false</AutoReward><AddItemGroup ID="1"/><AddItemGroup ID="2"/></Item>
        <Item ID="10"><Type>ATTENDANCE</Type><AutoReward>false</AutoReward><AddItemGroup ID="1"/>
          <PopupName>Popup_Event:2</PopupName><EventID>9</EventID></Item>
        <Item ID="6"><Type>SEASON_PASS</Type><Tag>GAME_PASS</Tag><AddItemGroup><AddItem ID="30"/></AddItemGroup></Item>
        <Item ID="7"><PopupName>Popup_Event:2</PopupName><EventID>9</EventID></Item>
        <Item ID="8"><EventChildItemID>7</EventChildItemID></Item>
        <Item ID="9"><EventChildItemID>9</EventChildItemID></Item>
        <Item ID="-47"/><Item ID="30"/><Item ID="31"/><Item ID="40"/><Item ID="41"><ParentID>40</ParentID></Item>
        <Item ID="97"><HUDContentsButtonGroup Key="Contents2">
          <Param ID="always"><NoticeTargetIDList Type="ITEM" Level="3">30,31</NoticeTargetIDList></Param>
          <Param ID="level"><AppearValidator><MinLevel>5</MinLevel></AppearValidator></Param>
          <Param ID="until"><DisappearValidator><AchievementID State="100">1</AchievementID></DisappearValidator></Param>
          <Param ID="any"><AppearValidator><AchievementOperator>OR</AchievementOperator>
            <AchievementID State="100">1</AchievementID><AchievementID State="0">1</AchievementID></AppearValidator></Param>
          <Param ID="june"><AppearValidator><StartAt>2025-06-01</StartAt></AppearValidator></Param>
        </HUDContentsButtonGroup></Item>)"},
                {"Achievements", R"(
        <Achievement ID="1"><Type>NORMAL</Type><EventPopup>Popup_Event:2</EventPopup><EventID>9</EventID></Achievement>)"},
                {"GameData", R"(<IntArray Key="ConquerMinutes">10,60</IntArray>)"},
                {"Maps", R"(<Map ID="1"><ConquerAchievementID>1</ConquerAchievementID></Map>)"}});
  }
};

// What the two parameters mean depends on the item's type: for attendance they are the days taken
// and the date of the last one, for a pass the second is the level up to which rewards were taken.
network::TItem With(network::TItem item, int param1, int param2 = 0, int level = 0) {
  item.set_param1(param1);
  item.set_param2(param2);
  item.set_level(level);
  return item;
}

// A negative number puts the end into the past, as for a crop that is ripe.
network::TItem Timed(network::TItem item, int secondsFromNow) {
  item.set_until_at(uint32_t(worldClock.ServerTime() + secondsFromNow));
  return item;
}

}  // namespace

TEST_F(NoticeTest, ShowsWhatThePlayerCanDo) {
  EXPECT_FALSE(HasRelevanceNotice(*ResourceItem::Get(1)));  // nobody is signed in
  // Read once, so that the cases agree on the date when they are built.
  int today = DateManager::GetTodayDate();
  struct Case {
    const char* what;
    int itemID;
    std::vector<network::TItem> owned;
    bool notice;
  };
  // The locker is full after 60 minutes, the larger number in ConquerMinutes, so 59 give no notice
  // and 61 do. Recipe 3 needs two of item 30 and one of 31. Recipe 4 names item 40 but also
  // accepts 41, whose parent is 40. Attendance item 5 has two groups, so two days taken leave
  // nothing. The pass at level 3 has a reward left after 2 but none after 3.
  Case cases[] = {
      {"a farm without seeds", 2, {Item(1, 2)}, false},
      {"a farm that grows", 2, {Timed(With(Item(1, 2), 5), 10)}, false},
      {"a farm with a harvest", 2, {Timed(With(Item(1, 2), 5), -10)}, true},
      {"a locker that fills", -47, {Timed(Item(1, -47), -59 * 60)}, false},
      {"a full one", -47, {Timed(Item(1, -47), -61 * 60)}, true},
      {"a recipe", 3, {Item(1, 30, 2), Item(2, 31)}, true},
      {"a recipe with too little", 3, {Item(1, 30, 1), Item(2, 31)}, false},
      {"a recipe for one of a family", 4, {Item(1, 41)}, true},
      {"and none of that family", 4, {}, false},
      {"today's attendance", 5, {With(Item(1, 5), 1, today - 1)}, true},
      {"after it", 5, {With(Item(1, 5), 1, today)}, false},
      {"after all days", 5, {With(Item(1, 5), 2, today - 1)}, false},
      {"a pass with a reward", 6, {With(Item(1, 6), 0, 2, 3)}, true},
      {"a pass without one", 6, {With(Item(1, 6), 0, 3, 3)}, false},
      {"children that lead in a circle", 9, {}, false},
  };
  for (auto& [what, itemID, owned, notice] : cases) {
    network::LoginResult login;
    for (auto& item : owned) *login.mutable_player()->mutable_private_bag()->add_items() = item;
    Login(login);
    EXPECT_EQ(HasRelevanceNotice(*ResourceItem::Get(itemID)), notice) << what;
  }
}

TEST_F(NoticeTest, ShowsCompletedAchievementsOnAllThatBelongsToThem) {
  for (int state : {ResourceAchievement::State::DOING, ResourceAchievement::State::COMPLETED}) {
    network::LoginResult login;
    login.add_achievements()->set_id(1);
    login.mutable_achievements(0)->set_state(state);
    // The state's number doubles as the amount of money, so that item 1, which costs 10, changes
    // along with the achievement. This needs DOING to be below 10 and COMPLETED to be at least 10.
    login.mutable_player()->mutable_private_()->set_cash_money(state);
    *login.mutable_player()->mutable_private_bag()->add_items() = With(Item(1, 10), 1, DateManager::GetTodayDate());
    Login(login);
    // Each record reaches the achievement by another way: itself, the map's ConquerAchievementID,
    // the shared popup and event, or a child item. Item 1 depends on the money instead. Item 10
    // was already taken today, so its own attendance adds no notice.
    const ResourceBase* records[] = {ResourceAchievement::Get(1), ResourceMap::Get(1),  ResourceItem::Get(7),
                                     ResourceItem::Get(8),        ResourceItem::Get(1), ResourceItem::Get(10)};
    for (auto* record : records) {
      EXPECT_EQ(HasRelevanceNotice(*record), state == ResourceAchievement::State::COMPLETED) << record->id;
    }
  }
}

TEST_F(NoticeTest, ShowsABadgeWhileOneOfItsSourcesHasNews) {
  static bool hasGift;
  // Two sources share one badge, and the second never has news, so it must not clear what the
  // first reports. They are static, so they outlive the test and remain valid in the list that All
  // returns.
  static const BadgeSource gifts("Pet", {}, [] { return hasGift; });
  static const BadgeSource none("Pet", {}, [] { return false; });
  // True comes first, so the second round proves that the badge goes out again.
  for (bool has : {true, false}) {
    hasGift = has;
    // The sources are asked again only here; without it the badge would not follow the change of
    // hasGift.
    for (auto* source : BadgeSource::All()) source->Refresh();
    EXPECT_EQ(BadgeSource::HasNews("Pet"), has);
  }
}

TEST_F(NoticeTest, ChoosesTheButtonsOfTheLobby) {
  // Signs in a player with this level and state of achievement 1 and returns the IDs of the
  // visible buttons in table order, each followed by a space.
  auto visible = [&](int level, int state) {
    network::LoginResult login;
    login.mutable_player()->mutable_public_()->set_level(level);
    login.add_achievements()->set_id(1);
    login.mutable_achievements(0)->set_state(state);
    Login(login);
    std::string ids;
    auto* group = ResourceItem::Get(ItemIDs::HUD_CONTENTS_BUTTON_GROUP)->HUDContentsButtonGroups.Find("Contents2");
    for (auto* button : group->GetButtonParams()) {
      if (IsVisible(*button)) ids += button->id + " ";
    }
    return ids;
  };
  // Level 4 is below the minimum of 5, which hides "level". State 100 removes "until". "any"
  // accepts state 100 or 0, so only -1 hides it.
  EXPECT_EQ(visible(4, 0), "always until any june ");
  EXPECT_EQ(visible(5, 100), "always level any june ");
  EXPECT_EQ(visible(5, -1), "always level until june ");
  // Thirty days back puts the server before the start on the first of June, while the phone's
  // clock stays where it is.
  worldClock.ahead = -30 * 86400;
  EXPECT_EQ(visible(4, 0), "always until any ") << "it is June only by the phone's own clock, which is wrong";
  // The clock is global, so the shift would reach later tests if it stayed.
  worldClock = {};
}

TEST_F(NoticeTest, AButtonHearsOfAllThatItsTableNames) {
  auto* group = ResourceItem::Get(ItemIDs::HUD_CONTENTS_BUTTON_GROUP)->HUDContentsButtonGroups.Find("Contents2");
  std::vector<int> ids;
  // The first button of the group is "always", whose list names items 30 and 31; the result has to
  // keep that order.
  for (const ResourceBase* record : GetNoticeTargetResources(*group->GetButtonParams()[0])) ids.push_back(record->id);
  EXPECT_EQ(ids, (std::vector{30, 31}));
}
