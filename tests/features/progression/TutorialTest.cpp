#include <fmt/format.h>

#include "core/ItemIDs.h"
#include "core/TownMap.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/files/Content.h"
#include "engine/input/PushInput.h"
#include "engine/stage/Stage.h"
#include "features/progression/guides/ContentsGuideRules.h"
#include "features/progression/guides/Guide.h"
#include "features/progression/guides/Popup_Guide_Mask.h"
#include "features/progression/tutorial/Tutorial_Object.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "game/tour/TutorialSteps.h"
#include "net/AchIDs.h"
#include "net/messages/account.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/rooms.pb.h"
#include "rules/WeaponGrowth.h"
#include "server/edge/EdgeRoom.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Levels.h"
#include "shell/Ask.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/player/ProgressReports.h"
#include "tests/Changed.h"
#include "tests/Playing.h"
#include "units/skills/ShotSkill.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"

namespace {

// Two marks that no screen in town uses
constexpr int firstMark = 3000104, secondMark = 3000105;

Guide& AddGuide(int mark, int dialogID = 3000101) {
  RestartGoal(MyAccount(), *ResourceAchievement::Get(mark));
  Pass(0.2);
  Guide& guide = *Scene()->Add("Host")->Add<Guide>();
  guide.achievementID = mark;
  guide.checkGuideOnStart = false;
  Guide::Step& step = guide.steps.emplace_back();
  step.DialogStepEnabled = true;
  step.dialogStep = {dialogID, true};
  return guide;
}

}  // namespace

TEST(Tutorial, SkippingEndsTheStepThatRuns) {
  Session game({.as = "new"});
  NameCharacter();
  SkipTutorial();
  EXPECT_TRUE(HasAchieved(MyAccount(), AchIDs::TUTORIAL_ENDED));
  EXPECT_FALSE(playState.movementBlocked);
  EXPECT_EQ(CountShown("Tutorial/Skip"), 0);
}

TEST(Tutorial, ASceneBeginsAnewWhenItsMapLoadsAgain) {
  Session game({.as = "new"});
  NameCharacter();
  Listen(3);
  game.StartServers();
  Sees("Tutorial/Dialog2/~Blup");
  EXPECT_EQ(playState.map->id, tutorialMap);
  EXPECT_EQ(MyServerRoom().Monsters().size(), 5u);
  EXPECT_EQ(CountShown("Tutorial/Advice"), 0);
}

TEST(Tutorial, ATurnedPhoneSeesNothingBesideTheMap) {
  Session game({.as = "new"});
  NameCharacter();
  Sees("Tutorial/Dialog2/~Blup");
  Resize(1280, 576);
  EXPECT_LT(fieldView.halfHeight * TheScreen().size.x / TheScreen().size.y, 28);
}

TEST(Tutorial, AdviceLiesBelowTheHerosStates) {
  Session game({.as = "new"});
  NameCharacter();
  Listen(3);
  for (auto [width, height] : {std::pair(720, 1280), {1280, 720}, {1024, 768}}) {
    Resize(width, height);
    Pass(0.5);
    EXPECT_LE(Sees("Tutorial/Advice").GlobalRect().Max().y, Sees("BuffPanel").GlobalRect().y) << width;
  }
}

TEST(Tutorial, ItsSkipButtonLiesOnNoOtherScreen) {
  Session game({.as = "new"});
  NameCharacter();
  Listen(3);
  ASSERT_TRUE(IsTappable(Sees("Tutorial/Skip")));
  OpenLink("Popup_Inventory");
  SeesNoMore("Tutorial/Skip");
}

TEST(Tutorial, TheChosenCharacterIsKeptUntilItHasAName) {
  Session game({.as = "new"});
  TapOn("Popup_SelectCharacter/Cinder");
  Pass(0.5);
  StartAgain();
  Sees("Popup_SelectCharacter/Cinder/Figure");
  EXPECT_EQ(CountShown("Popup_SelectCharacter/Wick/Figure"), 0);
}

TEST(Tutorial, NobodyIsTaughtByOnesOwnFace) {
  for (auto [chosen, guide] : {std::pair("Wick", "Cinder"), {"Cinder", "Wick"}}) {
    Session game({.as = "new"});
    TapOn(fmt::format("Popup_SelectCharacter/{}", chosen));
    NameCharacter();
    Listen(3);
    Sees(fmt::format("Tutorial/~{}", guide));
  }
}

TEST(Tutorial, ASecondMarkerLeavesTheFirstInPlace) {
  Session game({.as = "beginner"});
  AllowError("Category Duplicated");
  Node* first = Tutorial_Object::Find(TutorialCategory::MAIN_BUTTON_STATS);
  ASSERT_TRUE(first);
  first->Clone()->Destroy();
  Pass(0.1);
  EXPECT_EQ(Tutorial_Object::Find(TutorialCategory::MAIN_BUTTON_STATS), first);
}

TEST(Guides, OneRunsAtATimeAndEndsWithItsHost) {
  Session game({.as = "beginner"});
  Guide &first = AddGuide(firstMark), &second = AddGuide(secondMark, 3000102);
  first.CheckAndRun();
  second.CheckAndRun();
  Sees("Popup_Dialog2/~next quest");
  EXPECT_EQ(CountShown("Popup_Dialog2/Chat"), 1);
  first.node->SetActive(false);
  Sees("Popup_Dialog2/~All the rest");
  Sees("Popup_Dialog2/Next");
  TapOn("Popup_Dialog2/Next");
  Pass(0.5);
  EXPECT_FALSE(HasAchieved(MyAccount(), firstMark));
  EXPECT_TRUE(HasAchieved(MyAccount(), secondMark));
}

TEST(Guides, ConditionsDecideWhetherOneStartsOrIsSkipped) {
  Session game({.as = "beginner"});
  constexpr int holds = AchIDs::TUTORIAL_ENDED, fails = 1041;
  struct Case {
    std::vector<Guide::Condition> skip, start;
    bool starts, isSkipped;
  } cases[] = {{{}, {{fails}, {holds}}, true, false},
               {{}, {{fails, 100, true}, {holds}}, false, false},
               {{{holds, 100, true}, {fails}}, {}, false, true},
               {{{fails, 100, true}, {holds}}, {}, true, false}};
  for (auto& one : cases) {
    Guide& guide = AddGuide(firstMark);
    guide.skipConditions = one.skip;
    guide.conditions = one.start;
    EXPECT_EQ(guide.Check(), one.starts) << &one - cases;
    guide.node->Destroy();
    Pass(0.2);
    EXPECT_EQ(HasAchieved(MyAccount(), firstMark), one.isSkipped) << &one - cases;
  }
}

TEST(Guides, AMissingTargetIsToldAndTheGuideDoesNotComeBack) {
  Session game({.as = "beginner"});
  Guide& guide = AddGuide(firstMark);
  guide.steps[0].MaskStepEnabled = true;
  guide.CheckAndRun();
  Sees("Popup_Alert/~skipped");
  Pass(0.2);
  EXPECT_TRUE(HasAchieved(MyAccount(), firstMark));
}

TEST(Guides, AChildFollowsItsParentThroughTrackedObjectsEventsAndTriggers) {
  Session game({.as = "beginner"});
  constexpr int parentMark = 3000106;  // no other test ends it: the process remembers that
  Guide &parent = AddGuide(parentMark), &child = AddGuide(secondMark);
  Node* tracked = Scene()->Add("Tracked");
  parent.steps[0].DialogStepEnabled = child.steps[0].DialogStepEnabled = false;
  parent.steps[0].TrackObjectStepEnabled = true;
  parent.steps[0].trackObjectStep.target = tracked;
  parent.steps[0].trackObjectStep.activeType = GuideActiveType::INACTIVE;
  child.parentAchievementID = parentMark;
  child.steps[0].EventStepEnabled = true;
  child.steps[0].eventStep = {.type = GuideEventType::JOIN_OR_CREATE_ROOM, .param1 = "7"};
  child.steps[0].endTriggers.push_back({GuideTriggerType::SHOW_POPUP, "Popup_GuideQuest"});
  EXPECT_FALSE(child.Check());
  parent.CheckAndRun();
  Pass(0.5);
  EXPECT_FALSE(HasAchieved(MyAccount(), parentMark));
  tracked->SetActive(false);
  Pass(0.5);
  EXPECT_TRUE(HasAchieved(MyAccount(), parentMark));
  for (const std::string map : {"8", "7"}) {
    Guide::DispatchEvent(GuideEventType::JOIN_OR_CREATE_ROOM, map);
    Pass(0.5);
    EXPECT_EQ(HasAchieved(MyAccount(), secondMark), map == "7");
  }
  Sees("Popup_GuideQuest");
}

TEST(Guides, ATapOnWhatIsLitEndsOnlyTheStep) {
  Session game({.as = "beginner"});
  Guide& guide = AddGuide(firstMark);
  guide.steps[0].MaskStepEnabled = true;
  guide.steps[0].maskStep.target = &Sees("Hud/Menu");
  guide.steps[0].maskStep.punchMode = guide.steps[0].maskStep.endStep = true;
  guide.CheckAndRun();
  Sees("Popup_Dialog2");
  Pass(0.6);
  TapOn("Popup_Guide_Mask/Target");
  Pass(0.2);
  EXPECT_TRUE(HasAchieved(MyAccount(), firstMark));
  EXPECT_EQ(CountShown("Popup_LobbyMenu"), 0);
}

// Who is shown an arrow taps there. What is only explained has a frame alone.
TEST(Guides, PointOnlyAtWhatIsToBeTapped) {
  Session game;
  int pointing = 0;
  for (const std::string& file : ListContent("screens")) {
    const std::string screen = std::filesystem::path(file).stem();
    for (const Guide* guide : FindTemplate(screen)->AllInChildren<Guide>()) {
      for (const Guide::Step& step : guide->steps) {
        if (!step.maskStep.cursorTarget) continue;
        EXPECT_FALSE(step.dialogStep.endStep) << screen;
        pointing++;
      }
    }
  }
  EXPECT_GT(pointing, 0);
}

TEST(Guides, AMaskPutsBackWhatItLifted) {
  Session game({.as = "beginner"});
  Node& target = Sees("Hud/Menu");
  target.order = 7;
  Ref<Popup_Guide_Mask> mask = GameManager::Get().ShowPopup<Popup_Guide_Mask>();
  mask->Initialize(target, nullptr, false, {});
  EXPECT_EQ(target.layer, Layer::UI_Top);
  mask->Hide();
  EXPECT_EQ(std::tuple(target.layer, target.order, target.isLifted), std::tuple(Layer::Inherited, 7, false));
}

TEST(GuideQuests, OpenAtTheChapterInProgressAndTheArrowsStep) {
  Session game({.as = "beginner"});
  AchievementOf(MyAccount(), 1000).set_state(GoalState::GOT_REWARD);
  Pass(0.2);
  OpenLink("Popup_GuideQuest");
  EXPECT_EQ(TextOf("Popup_GuideQuest/GuideLevel"), "2");
  TapOn("Popup_GuideQuest/Left");
  Pass(0.2);
  EXPECT_EQ(TextOf("Popup_GuideQuest/GuideLevel"), "1");
  EXPECT_EQ(CountShown("Popup_GuideQuest/Left"), 0);
}

TEST(GuideQuests, NameEachDeedThatAChaptersRewardWants) {
  Session game;
  const auto quests = ResourceManager::Get().GetAchievementsByTag(Tag::MAIN_QUEST);
  for (const ResourceAchievement* chapter : quests) {
    if (!chapter->ContainsTag(Tag::MAIN) || !chapter->subIDs.empty()) continue;  // that one counts its steps
    auto isSameDeed = [&](auto* step) { return step->mainID == chapter->id && step->param1 == chapter->param1; };
    EXPECT_TRUE(std::ranges::any_of(quests, isSameDeed)) << chapter->name;
  }
}

TEST(GuideQuests, CountWhatIsOlderThanTheQuest) {
  Session game({.as = "beginner"});
  constexpr int levelTwenty = 3000063, openGate = 3000091, gateIsOpen = 2000300;
  AchievementOf(MyAccount(), gateIsOpen).set_state(GoalState::COMPLETED);
  RaiseTo(MyAccount(), 20);
  RestartGoal(MyAccount(), *ResourceAchievement::Get(levelTwenty));  // as if it had come with an update
  StartAgain();
  ArrivesIn(MapIDs::LOBBY);
  EXPECT_TRUE(HasAchieved(MyAccount(), levelTwenty));
  EXPECT_TRUE(HasAchieved(MyAccount(), openGate));
}

TEST(GuideQuests, CountAlsoWhileAnEarlierRewardWaits) {
  Session game({.as = "beginner"});
  constexpr int whiteSaddle = 2000122, itsHunt = 3000062, dailyMission = 3000053;
  CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 2001, 30, whiteSaddle});
  EXPECT_TRUE(HasAchieved(MyAccount(), itsHunt));
  AdvanceGoal(MyAccount(), *ResourceAchievement::Get(dailyMission));
  EXPECT_TRUE(HasAchieved(MyAccount(), dailyMission));
}

TEST(GuideQuests, EndWithTheStoresQuestion) {
  Session game({.as = "beginner"});
  AchievementOf(MyAccount(), AchIDs::LAST_GUIDE_MAIN_QUEST).set_state(GoalState::COMPLETED);
  Pass(0.2);
  OpenLink("Popup_GuideQuest");
  while (CountShown("Popup_GuideQuest/Main/Completed") == 0) TapOn("Popup_GuideQuest/Right");
  TapOn("Popup_GuideQuest/Main");
  Sees("Popup_GotItems_Simple");
  PressBack();
  Sees("~" + L("Desktop_Review"));
}

TEST(GuideQuests, LeadToTheFirstPromotionAndBelieveOnlyTheServers) {
  Session game({.as = "beginner"});
  constexpr int mastery = 3000051, trial = 3000052, candlesTrial = 1840010, itsHunt = 1840011;
  for (const ResourceItem* weapon : GetVisibleWeapons(1, 1)) {
    Give(weapon->id, 50);
    RecordOf(MyAccount(), weapon->id).set_level(weapon->maxLevel - 1);
    Give(ItemIDs::COIN, 5000);
    network::LevelUpItem request;
    request.set_item_data_id(weapon->id);
    ASSERT_TRUE(StatusCode::IsSuccess(Ask(request).status()));
  }
  EXPECT_TRUE(HasAchieved(MyAccount(), mastery));
  Pass(1.5);  // until the trial is offered

  ReportProgress(trial);
  network::StartAchievement start;
  start.set_id(candlesTrial);
  Ask(start);
  EXPECT_FALSE(HasAchieved(MyAccount(), trial));
  AdvanceGoal(MyAccount(), *ResourceAchievement::Get(itsHunt), 30);
  EXPECT_TRUE(HasAchieved(MyAccount(), trial));
}

TEST(ContentsGuide, AGoalOfAnUnknownCategoryIsLeftOut) {
  Session game({.as = "beginner"});
  const Changed category(ResourceAchievement::Get(3000302)->category, 9);
  OpenLink("Popup_ContentsGuide");
  Sees("Popup_ContentsGuide/~Raise stats");
  EXPECT_EQ(CountShown("Popup_ContentsGuide/~Gather 10"), 0);
}

TEST(ContentsGuide, TellsWhetherARewardWaitsAndWhomItIsFor) {
  Session game({.as = "beginner"});
  const MyPlayer& me = *MyPlayer::Get();
  auto complete = [](int id) {
    AchievementOf(MyAccount(), id).set_state(GoalState::COMPLETED);
    Pass(0.2);
  };
  EXPECT_FALSE(ContentsGuide::HasNew(me));
  complete(3000401);
  EXPECT_TRUE(ContentsGuide::HasNew(me));
  EXPECT_FALSE(ContentsGuide::HasNewByCategory(me, 1));
  EXPECT_FALSE(ContentsGuide::Available(me));
  complete(AchIDs::CONTENTS_GUIDE_OLDBIE);
  EXPECT_TRUE(ContentsGuide::Available(me));
  complete(AchIDs::CONTENTS_GUIDE_COMPLETE);
  EXPECT_FALSE(ContentsGuide::Available(me));
}
