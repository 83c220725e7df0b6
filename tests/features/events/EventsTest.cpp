#include <SDL.h>

#include <thread>

#include "../../shell/ShellTest.h"
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"
#include "engine/input/PushInput.h"
#include "features/events/EventRules.h"
#include "features/events/attendance/AttendanceRules.h"
#include "features/events/board/EventNotices.h"
#include "features/events/maps/EntryTime.h"
#include "features/ranking/RankingRules.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/tour/EventSteps.h"
#include "game/tour/Maps.h"
#include "game/tour/TutorialSteps.h"
#include "net/Envelope.h"
#include "net/messages/field.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/social.pb.h"
#include "platform/PlatformManager.h"
#include "rules/FishingDraws.h"
#include "server/Http.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Periods.h"
#include "server/model/model.pb.h"
#include "shell/BadgeSource.h"
#include "shell/GameManager.h"
#include "shell/Sounds.h"
#include "shell/rooms/QuickMove.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "world/GameContainer.h"

using namespace SampleWorld;
using namespace EventIDs;

TEST(EventRules, SizesStopsAndSacks) {
  EXPECT_EQ(GetSizeText(999), "99.9cm");
  EXPECT_EQ(GetSizeText(1000), "1m");
  EXPECT_EQ(GetWheelStop(4, 5), 5 * 360 + 112.5f);
  EXPECT_EQ(GetMostFertilizers(90, 1, 9), 2);
  EXPECT_EQ(GetMostFertilizers(90, 1, 1), 1);
  EXPECT_EQ(GetMostFertilizers(90, 0, 9), 0);
}

TEST(EventRules, ACarrotOfAverageSizeStandsInTheMiddleOfItsBar) {
  Session game;
  const AddItems& sizes = RowOf(seed).AddItemGroupsByID(1)->addItems;
  constexpr int carrot = 2800321;
  for (auto [size, share] : {std::pair(100, 0.0f), {170, 0.5f}, {239, 1.0f}, {240, 0.0f}, {999, 0.5f}})
    EXPECT_NEAR(GetShareOfBand(sizes, carrot, size), share, 0.01) << size;
}

// The player owns item 40, has finished goal 11 and has the reward of 12.
struct EventLists : ShellTest {
  static void SetUpTestSuite() {
    const std::string day = "<AddItemGroup/>", week = day + day + day + day + day + day + day;
    auto sheet = [](const std::string& attributes, const std::string& days) {
      return "<Item Type='ATTENDANCE' PopupName='Popup_Attendance_7Days' " + attributes + ">" + days + "</Item>";
    };
    const std::string sheets = sheet("ID='60' InitialOpen='false'", week) + sheet("ID='61' ChainID='9'", week) +
                               sheet("ID='62'", day) + sheet("ID='63'", week);
    LoadTables({{"Items", R"(
        <Item ID="1" Type="BOARD" UntilAt="2025-07-01" Order="2"/> <Item ID="2" Type="BOARD" UntilAt="2025-07-01" Order="1"/>
        <Item ID="3" Type="BOARD"/> <Item ID="4" Type="BOARD" UntilAt="2025-08-01"/>
        <Item ID="5" Type="BOARD" UntilAt="2025-06-01"/>
        <Item ID="20"><AddItemGroup>
          <AddItem ID="21"/><AddItem ID="22"/><AddItem ID="23"/><AddItem ID="24"/><AddItem ID="25"/></AddItemGroup></Item>
        <Item ID="21" Order="1" DependentItemIDs="40"><MaterialItem ID="30"/></Item>
        <Item ID="22" Order="3"><MaterialItem ID="30"/></Item> <Item ID="23" Order="2"><MaterialItem ID="30"/></Item>
        <Item ID="24"><MaterialItem ID="31"/></Item> <Item ID="25" Order="4"/>
        <Item ID="30"/> <Item ID="31"/> <Item ID="40"/>
        <Item ID="50"><AddItem ID="30"/><AddItem ID="31"/><AddItem ID="51"/></Item>
        <Item ID="51"><AddItem ID="30"/></Item> <Item ID="52" InitialOpen="false"/> <Item ID="53" InitialOpen="true"/>)" +
                              sheets},
                {"Achievements", R"(
        <Achievement ID="10" EventID="3" Order="3"/> <Achievement ID="11" EventID="3" Order="2"/>
        <Achievement ID="12" EventID="3" Order="1"/> <Achievement ID="13" EventID="3" ParentID="10"/>
        <Achievement ID="14" TargetPopup="Popup_Event_LunarNewYear"/>
        <Achievement ID="15" TargetPopup="Popup_Event_LunarNewYear" UntilAt="2020-01-01"/>)"}});
  }
  EventLists() {
    network::LoginResult login;
    *login.mutable_player()->mutable_private_bag()->add_items() = Item(1, 40);
    for (auto [id, state] : {std::pair(11, GoalState::COMPLETED), {12, GoalState::GOT_REWARD}}) {
      network::TAchievement& goal = *login.add_achievements();
      goal.set_id(id);
      goal.set_state(state);
    }
    Login(login);
  }
};

TEST_F(EventLists, BoardsStandByTheirEndAndThenInTheirOrder) {
  EXPECT_EQ(IDsOf(GetOpenBoards()), (std::vector{4, 2, 1, 3}));
}

TEST_F(EventLists, RewardsThatWaitStandFirstAndTakenOnesLast) {
  EXPECT_EQ(IDsOf(GetBoardGoals(RowOf(3)).listed), (std::vector{11, 10, 12})) << "without one whose parent is open";
  GoalRows goals;
  for (int id : {12, 10, 11}) goals.push_back(ResourceAchievement::Get(id));
  SortClaimableFirst(goals);
  EXPECT_EQ(IDsOf(goals), (std::vector{11, 10, 12}));
}

TEST_F(EventLists, OffersStandUnderTheirTokenAndWhatThePlayerHasSinks) {
  EXPECT_EQ(IDsOf(GetShopOffers(RowOf(20), 30)), (std::vector{23, 22, 25, 21}));
}

TEST_F(EventLists, TheWheelStopsAtAPrizeOrAtTheBoxThatHeldIt) {
  const std::vector<AddItem>& slots = RowOf(50).addItems.Values();
  for (auto [won, slot] : {std::pair(31, 1), {30, 2}, {40, 0}}) EXPECT_EQ(FindWheelSlot(slots, won), slot) << won;
}

TEST_F(EventLists, AFieldIsShutEmptySownOrRipe) {
  using enum FieldState;
  const uint32_t now = uint32_t(edgeClock.ServerTime());
  const struct {
    int field, seed;
    uint32_t ripeAt;
    FieldState state;
  } cases[] = {{52, 0, 0, LOCKED}, {53, 0, 0, NONE}, {53, 1, now + 60, PLANTED}, {53, 1, now - 60, CAN_HARVEST}};
  for (auto& one : cases) {
    network::TItem record = Item(1, one.field, 0);
    record.set_param1(one.seed);
    record.set_until_at(one.ripeAt);
    EXPECT_EQ(GetFieldState(RowOf(one.field), record), one.state) << &one - cases;
  }
}

TEST_F(EventLists, TheSheetOfTheFirstWeekIsThePlayersOwnAndHasSevenDays) {
  EXPECT_EQ(GetResAttendance(Sheet::SevenDays), &RowOf(63));
}

TEST_F(EventLists, MissionsOfTheNewYearEndWithIt) {
  EXPECT_EQ(IDsOf(LunarNewYear::GetEventAchievements()), std::vector{14});
  EXPECT_EQ(IDsOf(LunarNewYear::GetEventAchievements(false)), (std::vector{14, 15}));
}

TEST(EventRules, OnlyWebPagesAreOpened) {
  EXPECT_TRUE(IsWebAddress("https://example.org/a"));
  for (const char* url : {"", "file:///etc/passwd", "market://x", "-http://a"}) EXPECT_FALSE(IsWebAddress(url)) << url;
  EXPECT_EQ(SplitTokens("SHOW_POPUP;;7"), (std::vector<std::string>{"SHOW_POPUP", "", "7"}));
}

TEST(Events, NoticesAreNewUntilTheyWereSeen) {
  Session game;
  OpenLink("Popup_Event");
  Sees("Banner");
  EXPECT_TRUE(EventNotices::Get().HasNewNotices());
  TapOn("NoticesTab");
  EXPECT_FALSE(EventNotices::Get().HasNewNotices());
}

TEST(Events, ANoticeThatIsOpenShowsItsWholeTextAlsoOnceThePhoneIsTurned) {
  Session game;
  for (auto [width, height] : {std::pair{1560, 720}, {720, 1280}}) {
    Resize(width, height);
    OpenLink("Popup_Event");
    TapOn("NoticesTab");
    Resize(height, width);
    Pass(0.5);
    EXPECT_EQ(Sees("Cell_Notice/Fold").Height(), Sees("Cell_Notice/Desc").Height() + 16) << "at first " << width;
    CloseScreens();
  }
}

TEST(Events, ARewardMarksTheWayToItUntilItIsTaken) {
  Session game;
  OpenLink("Popup_Event");
  Sees("Banner");
  EventNotices::Get().MarkRead();
  auto marked = [] {
    std::string screens;
    for (auto& banner : EventNotices::Get().events) {
      if (IsNewBadge(*banner)) screens += SplitTokens(banner->name())[1];
    }
    return screens;
  };
  for (auto [goal, screen] : {std::pair(2800714, "Popup_Board"), {2800229, "Popup_Event_Fishing_Wiki"}}) {
    SCOPED_TRACE(screen);
    AchievementOf(MyAccount(), goal).set_state(GoalState::COMPLETED);
    Pass(1);
    EXPECT_EQ(marked(), screen);
    EXPECT_TRUE(BadgeSource::HasNews("Event"));
    network::GetAchievementReward claim;
    claim.set_id(goal);
    Ask(claim);
    Pass(1);
    EXPECT_EQ(marked(), "");
    EXPECT_FALSE(BadgeSource::HasNews("Event"));
  }
}

TEST(Events, TheWheelStopsUprightOnWhatWasWonAndLuckAddsCoins) {
  Session game;
  AchievementOf(MyAccount(), 2800101).set_state(GoalState::COMPLETED);
  Give(wheelToken, 30);
  OpenLink("Popup_EventRoulette:2800100");
  const std::vector<AddItem>& prizes = RowOf(2800121).addItems.Values();
  std::set<int> seen;
  for (int spin = 0; spin < 30 && (seen.size() < 3 || !seen.contains(1)); spin++) {
    std::vector<int64_t> before;
    for (const AddItem& prize : prizes) before.push_back(Owned(prize.id));
    TapOn("Popup_EventRoulette/Spin");
    Sees("Popup_GotItems_Simple");
    const Picture* below = Sees("Popup_EventRoulette/Prize#1").Get<Image>()->picture;  // the pin
    for (size_t i = 0; i < prizes.size(); i++) {
      if (RowOf(prizes[i].id).sprite.Get() != below) continue;
      const int won = prizes[i].id == ItemIDs::COIN ? prizes[i].count * 110 / 100 : prizes[i].count;
      EXPECT_EQ(Owned(prizes[i].id) - before[i], won) << prizes[i].id;
      seen.insert(int(i));
    }
    PressBack();
    SeesNoMore("Popup_GotItems_Simple");
  }
  EXPECT_TRUE(seen.size() > 2 && seen.contains(1)) << "not even coins";
}

TEST(Events, ALapOfTheDiceBoardPays) {
  Session game;
  RecordOf(MyAccount(), diceBoard).set_count(RowOf(diceBoard).addItemGroups.size() - 1);
  const int64_t before = Owned(festivalTag);
  network::UseCashItem roll;
  roll.set_item_data_id(diceBoard);
  roll.set_param1(plainDie);
  Ask(roll);
  EXPECT_GE(Owned(festivalTag), before + 30);
}

TEST(Events, ADieRollsOnceItRests) {
  Session game;
  OpenLink("Popup_Event_3rdAnniversary");
  const network::UseCashItem roll;
  const int before = CountSent(roll);
  TapOn("TicketChange");
  TapOn("Rolling");
  EXPECT_EQ(CountSent(roll), before);
  Pass(0.5);
  TapOn("Rolling");
  EXPECT_EQ(CountSent(roll), before + 1);
}

TEST(Events, AnyCardMayWin) {
  Session game({.at = "2026-06-24 12:00"});
  Give(cardCandle, 100);
  network::CreateItem pick;
  pick.set_item_data_id(smallDeck);
  pick.set_cnt(1);
  std::set<int> winners;
  for (int deal = 0; deal < 12; deal++) {
    int turned = 0;
    do {
      pick.set_param1(++turned);
      ASSERT_TRUE(StatusCode::IsSuccess(Ask(pick).status()));
    } while (RecordOf(MyAccount(), smallDeck).param2() != 0);
    winners.insert(turned);
  }
  EXPECT_GT(winners.size(), 2u);
}

TEST(Events, GamesTakeTapsAgainAfterARefusalOrALostReply) {
  Session game;
  const network::CreateItem create;
  const network::UseCashItem use;
  struct Game {
    std::string link;
    const google::protobuf::Message& request;
    std::function<void(int)> play;
  };
  auto sow = [](int turn) {
    TapOn("Fields/Field#" + std::to_string(turn < 3 ? 1 : 2));
    TapOn("Popup_PlantSeed/Select");
  };
  for (const Game& one :
       {Game{"Popup_EventRoulette:2800100", create, [](int) { TapOn("Spin"); }},
        {"Popup_Event_3rdAnniversary", use, [](int) { TapOn("Rolling"); }},
        {"Popup_Halloween_Card:2800500", create, [](int turn) { TapOn("Cards/Card#" + std::to_string(turn)); }},
        {"Popup_Event_SummerFarm:2800300", use, sow}}) {
    SCOPED_TRACE(one.link);
    auto play = [&one](int turn) {
      if (CountShown(one.link.substr(0, one.link.find(':'))) == 0) OpenLink(one.link);  // the wheel leaves
      one.play(turn);
    };
    const int before = CountSent(one.request);
    RefuseNext(one.request);
    play(1);
    TapOn("Popup_Alert/OK");
    LoseNextReply(one.request);
    play(2);
    Pass(replyTimeOut);
    play(3);
    EXPECT_EQ(CountSent(one.request), before + 3);
    Pass(12);
    GameManager::Get().HideAllPopups();
  }
}

TEST(Events, TheFirstSheetWaitsForTheNextArrivalNotForTheMiddleOfAHunt) {
  Session game({.as = "new"});
  NameCharacter();
  SkipTutorial();
  GoTo(reedBank);
  Pass(5);  // until all has been asked that is asked on arrival
  Give(ItemIDs::EXP, 5000);
  Pass(3);
  EXPECT_EQ(CountShown("Popup_Attendance_7Days"), 0);
  GoTo(MapIDs::LOBBY);
  Sees("Popup_Attendance_7Days");
}

TEST(Events, ADayIsTakenOnceAndTheNextOneTomorrow) {
  Session game({.as = "veteran+regular"});
  EXPECT_TRUE(IsShowAttendance(Sheet::SevenDays));
  network::UseCashItem claim;
  claim.set_item_data_id(sevenDays);
  const int64_t before = Owned(spareWick);
  EXPECT_TRUE(StatusCode::IsSuccess(Ask(claim).status()));
  EXPECT_GT(Owned(spareWick), before);
  EXPECT_FALSE(IsShowAttendance(Sheet::SevenDays));
  EXPECT_EQ(Ask(claim).status(), StatusCode::NOT_TODAY_ANYMORE);
  SkipTime(oneDay);
  EXPECT_TRUE(IsShowAttendance(Sheet::SevenDays));
}

TEST(Events, ASeasonMailsWhatItOwesAndItsGoalsComeAgain) {
  Session game({.at = "2027-02-19 12:00"});
  constexpr int hunt = 2800751, envelopes = 2800756;
  AchievementOf(MyAccount(), hunt).set_state(GoalState::COMPLETED);
  AchievementOf(MyAccount(), envelopes).set_state(GoalState::GOT_REWARD);
  auto letters = [] {
    return std::ranges::count(MyAccount().Kept<network::TMailbox>().mails(), "Mail_UntakenRewards",
                              &network::TMail::text);
  };
  SkipTime(oneDay);
  Pass(1);
  EXPECT_EQ(letters(), 2) << "tags and an envelope";
  for (int goal : {hunt, envelopes}) EXPECT_EQ(StateOfGoal(MyAccount(), goal), GoalState::DOING);
  EXPECT_FALSE(LunarNewYear::IsActive());
}

TEST(Events, WhoStaysOnOneFieldOverMidnightGetsTheNewDaysGift) {
  Session game({.at = "2026-06-17 23:59", .map = reedBank});
  network::TItem& sheet = RecordOf(MyAccount(), eventSheet);
  sheet.set_param1(3);
  sheet.set_param2(NumberOf(Period::DAY));  // today's is taken
  Pass(70);
  EXPECT_EQ(sheet.param1(), 4);
}

TEST(Events, AGameOverMidnightIsNotCoveredByTheNewDaysGift) {
  constexpr int duelYard = 2400001;
  Session game({.at = "2026-06-17 23:59", .map = duelYard});
  network::TItem& sheet = RecordOf(MyAccount(), eventSheet);
  sheet.set_param1(3);
  sheet.set_param2(NumberOf(Period::DAY));
  Pass(70);
  EXPECT_EQ(sheet.param1(), 3);
  EXPECT_FALSE(GameManager::Get().IsPopupOpening());
  StartAgain();
  Pass(5);
  EXPECT_EQ(playState.map->id, duelYard);
  EXPECT_FALSE(GameManager::Get().IsPopupOpening());
  GoTo(MapIDs::LOBBY);
  Sees("Popup_Event");
  EXPECT_EQ(sheet.param1(), 4);
}

TEST(Events, TheFirstGameAfterMidnightIsNotCoveredByGiftsEither) {
  constexpr int duelYard = 2400001;
  Session game({.as = "beginner+regular", .at = "2026-06-17 23:59", .map = reedBank});
  for (int sheet : {sevenDays, eventSheet}) RecordOf(MyAccount(), sheet).set_param2(NumberOf(Period::DAY));
  Pass(70);
  CloseScreens();
  GoTo(duelYard);
  Pass(2);
  EXPECT_FALSE(GameManager::Get().IsPopupOpening());
  GoTo(MapIDs::LOBBY);
  Sees("Popup_Event");
}

TEST(Events, TheLastAutomaticDayIsShownAndThenNothingIsDue) {
  Session game;
  RecordOf(MyAccount(), eventSheet).set_param1(11);
  Pass(0.3);
  OpenLink("Popup_Event");
  TapOn("Popup_Event/Close");
  Sees("Popup_GotItems_Simple");
  EXPECT_EQ(CountShown("Days/Cell"), 15);  // three of them blank
  PressBack();
  TapOn("Popup_EventAttendance/OK");
  SeesNoMore("Popup_EventAttendance");
  EXPECT_FALSE(IsShowAttendance(Sheet::Event));
}

TEST(Events, ADayOfGhostsIsShownOnceAlsoTheLast) {
  Session game({.at = "2026-10-21 12:00"});
  network::TItem& week = RecordOf(MyAccount(), autumnSheet);
  week.set_param1(RowOf(autumnSheet).addItemGroups.size() - 1);
  Pass(0.3);
  OpenLink("Popup_Event");
  Sees("Banner");
  OpenLink("Popup_Attendance_Halloween");
  Sees("Popup_GotItems_Simple");
  PressBack();
  Pass(1);
  EXPECT_EQ(CountShown("Popup_Attendance_Halloween/Stamp"), week.param1());
  TapOn("Popup_Attendance_Halloween/OK");
  CloseScreens();
  OpenLink("Popup_Attendance_Halloween");
  SeesNoMore("Popup_Attendance_Halloween");
}

TEST(Events, EveryBannerOpensSomething) {
  Session game({.as = "veteran+regular"});
  OpenLink("Popup_Event");
  Sees("Banner");
  for (int number = 1; number <= int(EventNotices::Get().events.size()); number++) {
    SCOPED_TRACE(EventNotices::Get().events[size_t(number) - 1]->name());
    TapOn("Banner#" + std::to_string(number));
    Pass(0.5);
    EXPECT_GT(GameManager::Get().Popups().size(), 1u);
    GameManager::Get().HideAllPopups();
    OpenLink("Popup_Event");
    Sees("Banner");
  }
}

TEST(Events, TheBoardCanBeLeftAlsoAfterALostReply) {
  Session game;
  Pass(1);  // the lobby asks for the notices, too
  LoseNextReply(network::GetNotices());
  OpenLink("Popup_Event");
  Pass(replyTimeOut);
  TapOn("Popup_Event/Close");
}

TEST(Events, OutOfSeasonNothingIsPlayed) {
  constexpr int harvestMoon = 2800630;
  Session game;  // in June
  QuickMove::CreateRoom(*ResourceMap::Get(harvestMoon));
  Sees("~This event isn't running.");
}

TEST(Events, ASeasonsSheetBeginsAnewEachYear) {
  Session game({.at = "2026-10-17 12:00"});
  network::TItem& sheet = RecordOf(MyAccount(), autumnSheet);
  sheet.set_param1(7);
  sheet.set_param2(20251101);
  SkipTime(oneDay);
  WaitFor("a new week of ghosts", [&] { return sheet.param1() < 7; });
}

TEST(Events, SheetsBeginAnewOnTheDayAfterAllAreFull) {
  Session game;
  const int today = RecordOf(MyAccount(), sevenDays).param2();
  for (int sheet : {sevenDays, monthSheet, eventSheet, autumnSheet}) RecordOf(MyAccount(), sheet).set_param2(20260617);
  EXPECT_FALSE(IsShowAttendance(Sheet::SevenDays)) << today;
  SkipTime(oneDay);
  WaitFor("a new round", [] { return IsShowAttendance(Sheet::SevenDays) && IsShowAttendance(Sheet::Regular); });
}

TEST(Events, ADayWhoseReplyWasLostIsNotOfferedAgain) {
  Session game({.as = "veteran+regular"});
  GoTo(MapIDs::LOBBY);
  TapOn("Popup_Event/Close");
  LoseNextReply(network::UseCashItem());
  TapOn("Popup_Attendance_7Days/OK");
  Pass(replyTimeOut);
  if (CountShown("Popup_Alert")) TapOn("Popup_Alert/OK");
  CloseScreens();
  EXPECT_EQ(RecordOf(MyAccount(), sevenDays).param1(), 4);
}

TEST(Events, ACropWaitsInItsFieldAndSundayIsForRest) {
  Session game;
  OpenLink("Popup_Event_SummerFarm:2800300");
  TapOn("Fields/Field#1");
  TapOn("Popup_PlantSeed/Select");
  network::UseCashItem harvest;
  harvest.set_item_id(RecordOf(MyAccount(), firstField).id());
  EXPECT_EQ(Ask(harvest).status(), StatusCode::CANNOT_DO_NOW);
  SkipTime(4 * oneDay);
  EXPECT_EQ(RowOf(Ask(harvest).add_items(0).data_id()).type, ItemType::PLANT);
  const int before = CountSent(harvest);
  TapOn("Fields/Field#1");
  TapOn("Popup_PlantSeed/Select");
  EXPECT_EQ(CountSent(harvest), before);
}

// Were their draws to differ, a cast that the player has kept would bring no fish.
TEST(Events, ClientAndServerAgreeOnEveryCast) {
  Session game({.map = pond});
  for (int cast = 0; cast < 6; cast++) {
    const int64_t points = Owned(-34), worms = Owned(bait);
    const int seed = MyAccount().Player().game().seed();
    const ResourceItem& rod = RowOf(RowOf(-34).eventItemID.Get(RecordOf(MyAccount(), -34).level()));
    OpenLink("Popup_Event_Fishing:2800201");
    Sees("Popup_Event_Fishing/Hold");
    const bool raises = DrawHoldRaises(rod, DrawFishGrade(rod, seed), MyAccount().Player().game().seed());
    TapOn("Popup_Event_Fishing/Hold");
    if (raises) TapOn("Popup_Event_Fishing/Snatch");
    Sees(raises ? "Popup_Event_Fishing/Card" : "Popup_Dialog2");
    EXPECT_EQ(Owned(-34) > points, raises);
    EXPECT_EQ(Owned(bait), worms - 1);
    GameManager::Get().HideAllPopups();
  }
}

// Its sheet would cover the hero.
TEST(Events, TheAnglerStandsBesideThePondAlsoIfThePhoneIsTurnedAtOnce) {
  Session game({.map = pond});
  OpenLink("Popup_Event_Fishing:2800201");
  Resize(1280, 720);
  Pass(1.5);
  EXPECT_NEAR(GameContainer::Get()->camera->targetOffset.x, 5.5f, 0.01f);
}

TEST(Events, OtherNewsOfThePlayerEndsNoCast) {
  Session game({.map = pond});
  GameManager::Get().ShowPopup("Popup_Event_Fishing:2800201");
  network::GameEventTriggered other;
  other.set_type(GameEventTypes::REALM_TOGGLE_SCORE);
  other.set_player_id(MyPlayer::Get()->ID());
  edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(other));
  Sees("Popup_Event_Fishing/Hold");
}

TEST(Events, AFishThatTheBagHasNotHeardOfYetIsTheFirstOfItsKind) {
  constexpr int seaDragon = 2800229;
  Session game({.map = pond});
  Give(seaDragon, -Owned(seaDragon));
  Pass(0.3);
  GameManager::Get().ShowPopup("Popup_Event_Fishing:2800201");
  network::GameEventTriggered landed;
  landed.set_type(GameEventTypes::EVENT_FISH_ACTION_SUCCESS);
  landed.set_player_id(MyPlayer::Get()->ID());
  landed.add_items()->set_id(seaDragon);
  edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(landed));
  Sees("Popup_Event_Fishing/~A new kind!");
}

// It would look as if the fish had got away.
TEST(Events, WithoutBaitNothingIsCast) {
  Session game({.map = pond});
  RecordOf(MyAccount(), bait).set_count(0);
  Pass(0.3);
  GameManager::Get().ShowPopup("Popup_Event_Fishing:2800201");
  Pass(0.3);
  EXPECT_FALSE(GameManager::Get().GetPopup("Popup_Event_Fishing"));
}

TEST(Events, BoardsAndOffersThatAreOverLeaveOrSink) {
  Session game;
  constexpr int errands = 2800702, rainbow = 2800704, firstGoal = 2800701, secondGoal = 2800705;
  EXPECT_EQ(GetBoardGoals(RowOf(errands)).emphasized->id, firstGoal);
  for (auto [state, shown] : {std::pair(GoalState::COMPLETED, firstGoal), {GoalState::GOT_REWARD, secondGoal}}) {
    AchievementOf(MyAccount(), firstGoal).set_state(state);
    Pass(0.3);
    EXPECT_EQ(GetBoardGoals(RowOf(errands)).emphasized->id, shown);
  }
  for (auto [board, days] : {std::pair(errands, 60), {rainbow, 90}})
    const_cast<ResourceItem&>(RowOf(board)).untilAt = worldClock.ServerDateTime() + std::chrono::days(days);
  EXPECT_EQ(GetOpenBoards()[0]->id, rainbow);
  EXPECT_EQ(GetOpenBoards()[1]->id, errands);
  for (int board : {errands, rainbow}) const_cast<ResourceItem&>(RowOf(board)).untilAt.reset();
  EXPECT_EQ(std::ranges::count(GetOpenBoards(), 2800706, &ResourceItem::id), 0);
  network::CreateItem handle;
  handle.set_item_data_id(2800027);
  Ask(handle);
  EXPECT_EQ(GetShopOffers(RowOf(2800010), festivalTag).back()->id, 2800027);
  EXPECT_EQ(GetShopTokens(RowOf(2800010)).size(), 2u);
}

TEST(Events, ARewardWhoseItemIsMissingLeavesNoNumberBehind) {
  Session game;
  auto& rewards = const_cast<ResourceAchievement*>(GetBoardGoals(RowOf(2800702)).emphasized)->addItems;
  const List<AddItem> kept = rewards;
  std::vector<AddItem> lines(2, kept[0]);
  lines[0].id = 999'999'999;
  lines[0].count = 77;
  rewards = lines;
  OpenLink("Popup_Board_F2:2800702");
  const std::string counts = TextOf("Emphasize/Rewards");
  rewards = kept;
  EXPECT_NE(counts.find(std::to_string(kept[0].count)), counts.npos);
  EXPECT_EQ(counts.find("77"), counts.npos);
}

TEST(Events, ABoardClosesAtItsEndAlsoWhenGoalsBeginAnewThen) {
  Session game({.at = "2027-04-30 23:59"});
  OpenLink("Popup_Board_F2:2800706");
  Sees("Popup_Board_F2/~Spring Gale");
  SkipTime(50);
  for (int i = 0; i < 100; i++) {
    Pass(0.1);
    CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 2011});
  }
  EXPECT_FALSE(GameManager::Get().GetPopup("Popup_Board_F2"));
}

TEST(Events, ThePondCountsDownToTheNewYear) {
  Session game({.at = "2026-12-31 23:58", .map = pond});
  auto fireworks = Scene()->Find("Fireworks");
  EXPECT_EQ(Scene()->Find<Sprite>("D4")->picture->name, "lit-1");  // minutes
  EXPECT_FALSE(fireworks->IsActive());
  SkipTime(120);
  Pass(1.5);
  EXPECT_FALSE(Scene()->Find("D4")->IsActive());
  EXPECT_TRUE(fireworks->IsActive());

  SkipTime(364 * oneDay + oneHour);  // and to every other one
  GoTo(pond);
  EXPECT_EQ(Scene()->Find<Sprite>("D2")->picture->name, "lit-2");  // hours
  EXPECT_FALSE(Scene()->Find("Fireworks")->IsActive());
}

TEST(Events, BannersComeFromTheContentServer) {
  Session game;
  HttpServer content([](const HttpRequest& request) { return FileReply("build/packs/server", request); });
  TheServers().options.packs = "build/packs/server";
  TheServers().options.packsPort = content.Port();
  OpenLink("Popup_Event");
  auto image = Sees("Banner#1").Find<Image>("Picture");
  WaitFor("its picture", [&] { return std::this_thread::sleep_for(std::chrono::milliseconds(5)), image->picture; });
  const std::string address = SplitTokens(EventNotices::Get().events[0]->image_url())[0];
  EXPECT_TRUE(IsWebAddress(address));
  EXPECT_TRUE(address.ends_with("-English.png")) << "where its name is painted on it";
  EXPECT_NEAR(image->picture->size.x / image->picture->size.y, 936 / 240.0, 0.05);
}

TEST(Events, OnlyAnotherPlayerCanBeNamedAndOnlyOnce) {
  Session game;
  Account& friendOfMine = AddPlayer(TheServers(), "Inviter");
  network::EventRecommendPlayer naming;
  for (auto [name, works] : {std::pair("Wick", false), {"Nobody", false}, {"Inviter", true}, {"Inviter", false}}) {
    naming.set_name(name);
    EXPECT_EQ(StatusCode::IsSuccess(Ask(naming).status()), works) << name;
  }
  EXPECT_TRUE(HasAchieved(friendOfMine, 2800772));
  EXPECT_FALSE(HasAchieved(friendOfMine, 2800773));
}

TEST(Events, WhoIsNamedSeesItAtOnce) {
  Session game;
  Company mina("Mina", "veteran");
  OpenLink("Popup_EventFriendInvite");
  Sees("~" + L("Popup_EventFriendInvite_InvitePlayers", 0));
  network::EventRecommendPlayer naming;
  naming.set_name("Wick");
  EXPECT_EQ(mina.world.Ask(naming).status(), StatusCode::SUCCESS);
  Sees("~" + L("Popup_EventFriendInvite_InvitePlayers", 1));
}

TEST(Events, AFriendCountsWhenOnlyTheReplyWasLost) {
  Session game;
  AddPlayer(TheServers(), "Inviter");
  OpenLink("Popup_EventFriendInvite");
  LoseNextReply(network::EventRecommendPlayer());
  TapOn("Popup_EventFriendInvite/InputRecommender");
  TypeInto("Popup_Input/Input", "Inviter");
  TapOn("Popup_Input/OK");
  Pass(replyTimeOut + 1);
  CloseScreens();
  OpenLink("Popup_EventFriendInvite");
  TapOn("Popup_EventFriendInvite/Recommender/GetReward");
  Sees("Popup_GotItems_Simple");
}

TEST(Events, ADayWithoutRewardIsBlankAndTheSheetGoesOn) {
  Session game({.as = "veteran+regular"});
  CloseScreens();
  auto& second = const_cast<AddItemGroup&>(*RowOf(monthSheet).AddItemGroupsByID(2));
  const AddItems kept = std::exchange(second.addItems, {});
  OpenLink("Popup_Attendance");
  Sees("Popup_Attendance/Cell#20");
  second.addItems = kept;
  EXPECT_EQ(TextOf("Popup_Attendance/Cell#2").find("Day"), std::string::npos);
  EXPECT_NE(TextOf("Popup_Attendance/Cell#20").find("Day 20"), std::string::npos);
  TapOn("Popup_Attendance/OK");
  WaitFor("the fourth day", [] { return RecordOf(MyAccount(), monthSheet).param1() == 4; });
}

TEST(Events, TheInvitationCopiesItsSetting) {
  Session game;
  ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0);  // which keeps the clipboard
  OpenLink("Popup_EventFriendInvite");
  TapOn("Popup_EventFriendInvite/Button~Copy link");
  EXPECT_EQ(PlatformManager::GetClipboard(), "value");
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

TEST(Events, MusicThatNoTableHasLeavesTheScenesOwnOn) {
  Session game;
  auto& music = const_cast<ResourceItem&>(RowOf(2800100)).BGM;
  const auto kept = std::exchange(music, "in no table");
  OpenLink("Popup_EventRoulette:2800100");
  music = kept;
  EXPECT_TRUE(IsSceneMusicOn());
}

TEST(Events, TheWheelCountsDownAndClosesAtItsEnd) {
  Session game;
  auto& end = const_cast<ResourceItem&>(RowOf(2800100)).untilAt;
  end = worldClock.ServerDateTime() + std::chrono::hours(2);
  OpenLink("Popup_EventRoulette:2800100");
  EXPECT_NE(TextOf("Popup_EventRoulette/LeftTime"), "");
  SkipTime(3 * oneHour);
  SeesNoMore("Popup_EventRoulette");
  end.reset();
}

TEST(Events, AMapWithoutHoursHasTheLastEntryThatIsKnown) {
  Session game;
  std::vector<std::optional<DateTime>> heard;
  for (int mapID : {oldYear, pond}) {
    const size_t before = heard.size();
    GetJoinableNextTime(*ResourceMap::Get(mapID), [&heard](auto next) { heard.push_back(next); });
    WaitFor("the answer", [&] { return heard.size() > before; });
  }
  EXPECT_TRUE(heard[0]);
  EXPECT_EQ(heard[0], heard[1]);
}

TEST(Events, TheirRankingsShowScores) {
  Session game;
  network::TRanking row;
  row.set_score(42);
  for (const ResourceItem* board : ResourceManager::Get().GetItemsByType(ItemType::RANKING)) {
    auto [kind, score] = DescribeScore(*board, row, 1);
    EXPECT_NE(score, "") << board->id;
  }
}

TEST(Events, ATapOnTheSevenDaysLeavesThemOpen) {
  Session game({.as = "veteran+regular"});
  CloseScreens();
  OpenLink("Popup_Attendance_7Days");
  TapOn("Popup_Attendance_7Days/Desc");
  Pass(1);
  EXPECT_EQ(CountShown("Popup_Attendance_7Days"), 1);
}
