#include "core/ItemIDs.h"
#include "core/TownMap.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "features/progression/achievements/AchievementRules.h"
#include "features/progression/missions/MissionRules.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/progress.pb.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "shell/Ask.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/TargetPopups.h"
#include "tests/Changed.h"
#include "tests/Playing.h"

namespace {

template <class Request>
bool Agrees(int id) {
  Request request;
  request.set_id(id);
  return StatusCode::IsSuccess(Ask(request).status());
}

void Finish(const ResourceAchievement& mission) {
  for (int id : mission.subIDs) AdvanceGoal(MyAccount(), *ResourceAchievement::Get(id), 1'000'000);
  Pass(0.2);
}

MissionList Dailies() { return GetMissions(false); }

// --- Missions

TEST(Missions, DailyOnesRunSinglyUpToALimitAndComeAnew) {
  Session game;
  constexpr int secondNotebook = 1800031;  // allows one more
  const int most = CountDailyMissions().total + 1;
  EXPECT_EQ(most, 5);
  for (int done = 0; done < most; done++) {
    if (done == most - 1) {
      EXPECT_FALSE(Agrees<network::StartAchievement>(Dailies()[0]->id));
      Give(secondNotebook, 1);
      Pass(2);
    }
    const MissionList offered = Dailies();
    ASSERT_EQ(offered.size(), 3u);
    ASSERT_TRUE(Agrees<network::StartAchievement>(offered[0]->id));
    EXPECT_FALSE(Agrees<network::StartAchievement>(offered[1]->id));
    EXPECT_FALSE(IsTabMarked(MissionTab::DAILY)) << "others are no news meanwhile";
    Finish(*offered[0]);
    EXPECT_TRUE(IsTabMarked(MissionTab::DAILY));
    const std::vector<AddItem> promised = GetMissionRewards(*offered[0]);
    network::GetAchievementReward claim;
    claim.set_id(offered[0]->id);
    EXPECT_TRUE(std::ranges::equal(Ask(claim).add_items(), promised, {}, &network::TItem::data_id, &AddItem::id));
  }
  EXPECT_FALSE(HasNewInMission(MissionTab::DAILY, ReadyNews::All).ready);
  EXPECT_FALSE(Agrees<network::StartAchievement>(Dailies()[0]->id));
  OpenLink("Popup_Mission:2");
  Sees("Cooldown/~Done for today");

  SkipTime(oneDay);
  SeesNoMore("Popup_Mission/Cooldown");
  EXPECT_EQ(CountDailyMissions().done, 0);
  ASSERT_TRUE(Agrees<network::StartAchievement>(Dailies()[1]->id));
  Sees("Card/~under way");
  EXPECT_EQ(CountShown("Selector"), 0);
}

TEST(Missions, OneWhoseTimeIsUpFailsAndCostsAWait) {
  Session game;
  const ResourceAchievement& mission = *Dailies()[0];
  ASSERT_TRUE(Agrees<network::StartAchievement>(mission.id));
  Sees("PinnedAch");
  SkipTime(oneHour + 10);
  SeesNoMore("PinnedAch");
  Finish(mission);
  EXPECT_FALSE(Agrees<network::GetAchievementReward>(mission.id));
  EXPECT_FALSE(Agrees<network::StartAchievement>(Dailies()[0]->id));
  EXPECT_TRUE(GetLimitEnd(ItemIDs::MISSION_DAILY_LIMIT).IsAhead());
  SkipTime(300);
  EXPECT_FALSE(GetLimitEnd(ItemIDs::MISSION_DAILY_LIMIT));
  const ResourceAchievement& next = *Dailies()[0];
  ASSERT_TRUE(Agrees<network::StartAchievement>(next.id));
  Finish(next);
  TapOn("PinnedAch");
  Sees("Popup_GotItems_Simple");
}

TEST(Missions, OneThatIsFinishedBehindTheQuestionIsNotGivenUp) {
  Session game;
  const ResourceAchievement& mission = *Dailies()[0];
  ASSERT_TRUE(Agrees<network::StartAchievement>(mission.id));
  OpenLink("Popup_Mission:2");
  TapOn("Popup_Mission/GiveUp");
  Sees("Popup_Alert");
  Finish(mission);
  AwaitNews();
  TapOn("Popup_Alert/Yes");
  EXPECT_EQ(CountSent(network::DisableAchievement()), 0) << "servers may take its reward away";
  TapOn("Popup_Mission/Complete");
  Sees("Popup_GotItems_Simple");
}

TEST(Missions, AreChangedForAnAdvertAndThenForRubies) {
  Session game;
  network::BuyCashItem advert;
  advert.set_item_id(GetDailyChangeOffer()->id);
  advert.set_cnt(1);
  const int64_t rubies = Owned(ItemIDs::RUBY);
  Ask(advert);
  const MissionList before = Dailies();
  OpenLink("Popup_Mission:2");
  LoseNextReply(network::BuyCashItem());
  TapOn("Change");
  Pass(replyTimeOut);
  for (const ResourceAchievement* offered : Dailies()) EXPECT_EQ(std::ranges::count(before, offered), 0);
  TapOn("Change");
  EXPECT_EQ(Owned(ItemIDs::RUBY), rubies - 20);
}

TEST(Missions, GoLeadsToTheFieldExceptOutOfAGame) {
  constexpr int redPen = 1830040, square = 2400001;
  for (int from : {10102, square}) {
    Session game({.map = from});
    ShowTargetPopup(*ResourceAchievement::Get(redPen));
    Sees(from == square ? "Popup_Toast" : "Popup_QuickMove/Details/~Reed Bank");
  }
}

TEST(Missions, OneWithAMapLeadsThereAndBack) {
  Session game({.line = {.isPlain = true}});  // news comes after the reply
  constexpr int storeYard = 2000400;          // the mission and its map
  OpenLink("Popup_Mission:1");
  for (auto* offered : GetMissions(true)) {
    if (offered->id == storeYard) break;
    TapOn("Selector/Next");
  }
  TapOn("Accept");
  ArrivesIn(storeYard);
  GoTo(MapIDs::LOBBY);
  OpenLink("Popup_Mission:1");
  TapOn("JoinMap");
  ArrivesIn(storeYard);
}

TEST(Missions, WhatWasLookedAtIsNoLongerNewsButForAPromotion) {
  Session game({.as = "beginner"});
  RecordOf(MyAccount(), ResourceManager::Get().GetItemsByTag(Tag::WEAPON_MASTER)[0]->id).set_level(1);
  Sees("Mission_NPC/Ready");
  EXPECT_LT(Sees("Mission_NPC").order, FindTemplate("SpeechBubble")->order) << "it would hide words";
  EXPECT_TRUE(Sees("Mission_NPC").isLifted);
  EXPECT_TRUE(Dailies().empty());
  OpenLink("Popup_Mission:1");
  for (size_t page = 1; page < GetMissions(true).size(); page++) TapOn("Selector/Next");
  CloseScreens();
  EXPECT_FALSE(IsTabMarked(MissionTab::SPECIAL));
  EXPECT_TRUE(IsTabMarked(MissionTab::PROMOTE));

  const ResourceAchievement& special = *GetMissions(true).back();
  ASSERT_TRUE(Agrees<network::StartAchievement>(special.id));
  Sees("Mission_NPC/InProgress");
  Finish(special);
  Sees("Mission_NPC/Completed");
}

TEST(Missions, TheDashboardLooksAheadAndLeavesOutWhatIsShut) {
  Session game;
  const int reached = GetNextLevelReward()->param1;
  MyAccount().Player().mutable_public_()->set_mission_level(reached);
  const int before = CountSpecialMissions().total;
  AchievementOf(MyAccount(), GetMissions(true)[0]->id).set_state(GoalState::DISABLED);
  Pass(0.3);
  EXPECT_GT(GetNextLevelReward()->param1, reached);
  EXPECT_EQ(CountSpecialMissions().total, before - 1);
  EXPECT_EQ(Dailies().size(), 3u);
  MyAccount().Player().mutable_public_()->set_mission_grade(1);
  Pass(0.3);
  for (auto* offered : Dailies()) EXPECT_EQ(offered->grade, 1) << "of the grade that the player has now";
}

TEST(Missions, FiftyThreeOfAHundredPointsAreFiftyThreePercent) {
  Session game;
  MyAccount().Player().mutable_public_()->set_mission_level(1);
  MyAccount().Player().mutable_private_()->set_mission_exp(53);
  OpenLink("Popup_Mission:0");
  Sees("Dashboard/Level/~53%");
}

TEST(Missions, APromotionWaitsForTheWeaponsOfItsGrade) {
  Session game({.as = "beginner"});
  auto& masters = ResourceManager::Get().GetItemsByTag(Tag::WEAPON_MASTER);
  ASSERT_FALSE(masters.empty());
  for (int level : {0, 1}) {
    RecordOf(MyAccount(), masters[0]->id).set_level(level);
    Pass(1.5);
    EXPECT_EQ(IsTabMarked(MissionTab::PROMOTE), level == 1);
    OpenLink("Popup_Mission:3");
    Sees(level == 0 ? "Card/Blocked" : "Card/Goals");
    EXPECT_EQ(Agrees<network::StartAchievement>(GetPromotion()->id), level == 1);
    CloseScreens();
  }
}

// --- The book

TEST(Book, PinnedOnesComeFirstUntilTheyAreRewarded) {
  Session game({.as = "beginner"});
  constexpr int firstStains = 3001, inkyFingers = 1810101, overdue = 1810104;
  auto ids = [] {
    std::vector<int> listed;
    for (auto* one : GetListedAchievements(1)) listed.push_back(one->id);
    return listed;
  };
  trackedAchIDs.Add(overdue);
  CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 2002, 100});
  Pass(0.2);
  EXPECT_EQ(ids(), (std::vector{overdue, firstStains, 1810103, 1810102, 1810105}));

  trackedAchIDs.Add(firstStains);
  OpenLink("Popup_Achievements:1|0");
  LoseNextReply(network::GetAchievementReward());
  TapOn("Cell_Achievement~Return to sender/Complete");
  Pass(replyTimeOut);
  TapOn("Cell_Achievement~First stains/Complete");
  EXPECT_EQ(ids(), (std::vector{inkyFingers, overdue, 1810102, 1810105, firstStains, 1810103}));
  EXPECT_EQ(AchievementLevel::Mine().points, 25);
  EXPECT_FALSE(HasClaimableAchievement(1));

  const Changed maxLevel(ResourceAchievement::Get(1810102)->maxLevel, 1);
  const Changed chainID(ResourceAchievement::Get(1810105)->chainID, 99);
  EXPECT_EQ(ids(), (std::vector{inkyFingers, overdue, firstStains, 1810103})) << "for beginners, and for another chain";
}

TEST(Book, WhoLosesTheLineWhileCollectingWaitsOnlyOnce) {
  Session game({.as = "beginner"});
  const std::vector<RewardClaim> rewards{{.goalID = 1810401}, {.goalID = 1810402}};
  for (const RewardClaim& reward : rewards) AchievementOf(MyAccount(), reward.goalID).set_state(GoalState::COMPLETED);
  Pass(0.3);
  LoseNextReply(network::GetAchievementReward());
  Claim(nullptr, rewards);
  Pass(replyTimeOut);
  EXPECT_FALSE(GameManager::Get().IsLoading());
  EXPECT_EQ(CountSent(network::GetAchievementReward()), 1);
}

TEST(Book, PointsBuyLevelsOneByOne) {
  Session game({.as = "beginner"});
  const int64_t rubies = Owned(ItemIDs::RUBY);
  OpenLink("Popup_Achievements");
  EXPECT_TRUE(IsSwitchedOff("AchievementGet"));
  Give(ItemIDs::ACHIEVEMENT_EXP, 40 + 60 + 4);
  Sees("AchievementEXP/~104");
  for (int tap = 0; tap < 3; tap++) TapOn("AchievementGet");
  EXPECT_TRUE(TextOf("AchievementEXP").starts_with("4/80"));
  EXPECT_EQ(Owned(ItemIDs::RUBY), rubies + 60);
}

TEST(Book, WhatIsDonePaysWhateverWaitsBeforeIt) {
  Session game({.as = "beginner"});
  constexpr int steadyHand = 1810401, keenEye = 1810402;  // the second one's `ClientParentID` is the first
  CountDeed(MyAccount(), {Tag::ACH_LEVEL_UP_ITEM, 2101, 5});
  Pass(0.2);
  EXPECT_TRUE(HasClaimableAchievement(4));
  OpenLink("Popup_Achievements:1|3");
  TapOn("Cell_Achievement~Wide awake/Complete");
  EXPECT_TRUE(MyPlayer::Get()->IsAchievementGotReward(keenEye));
  EXPECT_FALSE(MyPlayer::Get()->IsAchievementCompletedOrGotReward(steadyHand));
}

TEST(Book, ATargetOfNothingDividesNothing) {
  Session game;
  EXPECT_EQ(GetRewardedShare(99), 0);
  EXPECT_EQ((AchievementLevel{.points = 5}.Share()), 1);
  EXPECT_FALSE(AchievementLevel{.points = 5}.CanRise());
}

TEST(Book, AHintFollowsItsAchievement) {
  Session game({.as = "beginner"});
  OpenLink("Popup_Stats");
  Sees("TabPoints");
  EXPECT_EQ(CountShown("TabPoints/Arrow"), 0);
  AchievementOf(MyAccount(), 1810401).set_state(GoalState::GOT_REWARD);
  Sees("TabPoints/Arrow");
  CountDeed(MyAccount(), {Tag::ACH_LEVEL_UP_ITEM, 2101, 5});
  SeesNoMore("TabPoints/Arrow");
}

}  // namespace
