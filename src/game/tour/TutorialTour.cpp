// The first minutes of a new player: the tutorial, guides, quests and the contents guide.
#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "features/progression/guides/Popup_Guide_Mask.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/tour/Raids.h"
#include "game/tour/Tour.h"
#include "game/tour/TutorialSteps.h"
#include "net/AchIDs.h"
#include "net/messages/items/growth.pb.h"
#include "server/edge/EdgeRoom.h"
#include "server/model/Goals.h"
#include "server/model/Levels.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "units/MyPlayerUnit.h"

void NameCharacter() {
  TapOn("Popup_SelectCharacter/OK");
  TypeInto("Popup_Input/Input", "Wick");
  TapOn("Popup_Input/OK");
  ArrivesIn(tutorialMap);
}

void Listen(int lines, const std::string& station) {
  for (int line = 0; line < lines; line++) {
    const std::string chat = "Tutorial/Dialog2/Chat", words = TextOf(chat);
    const std::string next = "Tutorial/Dialog2/Next";
    TapOn(next);  // all of it at once
    if (line == 0 && !station.empty()) TakePicture(station, 0.3);
    for (; CountShown(chat) > 0 && TextOf(chat) == words; Pass(0.2)) TapOn(next);
  }
}

void WatchArrival(bool takesPictures) {
  ArrivesIn(MapIDs::LOBBY);
  Sees("Tutorial/Title");
  Pass(1.5);
  if (takesPictures) TakePicture("title", 0);
  Listen(2, takesPictures ? "welcome" : "");
  WaitFor("the end of the tutorial", IsTutorialEnded);
}

void SkipTutorial() {
  TapOn("Tutorial/Skip");
  WatchArrival();
}

static void TapInSpotlight(int times, const std::string& station = "") {
  for (int tap = 0; tap < times; tap++) {
    Sees("Tutorial/Mask/Target");
    Pass(0.6);
    if (tap == 0 && !station.empty()) TakePicture(station, 0.2);
    TapOn("Tutorial/Mask/Target");
  }
}

// Throws what is ready, as a thumb would, until somebody speaks.
static void Fight(const std::string& station = "") {
  constexpr int mostRounds = 40;
  for (int round = 0; MyServerRoom().Monsters().size() > 0; round++) {
    Expect(round < mostRounds, "the end of the fight");
    TapOn("Hud/Skill" + std::to_string(round % 4 + 1));
    Pass(0.3);
    if (round == 1 && !station.empty()) TakePicture(station, 0);
    if (MyServerRoom().Monsters().empty()) break;
    HoldOn("Hud/Attack", 0.6);
  }
}

void PlayTutorial() {
  NameCharacter();
  Listen(1, "pack");
  Listen(2, "resolve");
  TakePicture("walk");
  for (int push = 0; push < 20 && MyPlayerUnit::Get()->position.x < 7.5f; push++)
    DragTo("DpadController", "Hud/Attack", 0.05);
  Fight("first-fight");
  Listen(1);
  TapInSpotlight(1, "growth");
  TapInSpotlight(3, "coins");
  TapInSpotlight(1, "points-tab");
  TapInSpotlight(3, "points");
  Listen(1);
  for (int stat : {1001, 2101}) Expect(MyPlayer::Get()->GetOrCreateItem(stat)->level() == 4, "three levels of a stat");
  Listen(2, "boss");
  Listen(2, "ferryman");
  TapInSpotlight(1, "weapons");
  Listen(1);
  Fight("boss-fight");
  Listen(6);
  WatchArrival(true);
  Expect(HasAchieved(MyAccount(), AchIDs::TUTORIAL_ENDED), "that the server knows of the end");
  TakePicture("landing", 3);
}

ROAD(Tutorial, .as = "new") { PlayTutorial(); }

ROAD(TutorialSkipped, .as = "new") {
  NameCharacter();
  Listen(3);
  SkipTutorial();
  Expect(HasAchieved(MyAccount(), AchIDs::TUTORIAL_ENDED), "that the server knows of the end");
  TakePicture("skipped", 3);
}

static void HearGuide(const std::string& station) {
  Sees("Popup_Guide_Mask");
  Sees("Popup_Dialog2/Next");
  const Rect words = Sees("Popup_Dialog2/Talk").GlobalRect(), lit = Sees("Popup_Guide_Mask/Target").GlobalRect();
  Expect(!words.Overlaps(lit), "words beside what they explain: " + station);
  if (!station.empty()) TakePicture(station, 0.3);
  TapOn("Popup_Dialog2/Next");
  Pass(0.4);
}

static void LoseLine() {
  Session::Get().StopServers();
  Sees("Popup_Loading");
  Session::Get().StartServers();
  SeesNoMore("Popup_Loading");
  ArrivesIn(tutorialMap);
}

// The game, the line and a reply are lost on the way: until the ending it begins anew.
ROAD(TutorialAgain, .as = "new") {
  NameCharacter();
  Listen(3);
  StartAgain();
  ArrivesIn(tutorialMap);
  Listen(3);
  Expect(MyServerRoom().Monsters().size() == 5, "one pack");
  Fight();
  Listen(1);
  TapInSpotlight(1);  // Growth
  LoseNextReply(network::LevelUpItem());
  TapInSpotlight(2, "lesson-goes-on");
  LoseLine();
  Listen(3);
  SkipTutorial();
  StartAgain();
  ArrivesIn(MapIDs::LOBBY);
  Expect(HasAchieved(MyAccount(), AchIDs::TUTORIAL_ENDED), "that it is over");
}

SAMPLE(Popup_Guide_Mask) {
  Node& target = Sees("Hud/QuestPanel");
  GameManager::Get().ShowPopup<Popup_Guide_Mask>()->Initialize(target, &target, true, [] {});
}

constexpr int clanMemberMark = 3000117;

ROAD(Guides, .as = "veteran+guided") {
  GoTo(MapIDs::LOBBY);
  HearGuide("quest-panel");
  Sees("Popup_Dialog2/Next");
  TakePicture("menu");
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/QuickMove");
  HearGuide("roads");
  for (const char* screen : {"GuideQuest", "Inventory", "Weapon", "Pet", "Stats", "Shop", "Gacha", "DungeonMove",
                             "Mission", "Closet", "ContentsGuide", "Collection", "Event", "Clan"}) {
    CloseScreens();
    OpenLink(std::string("Popup_") + screen);
    HearGuide(screen);
    if (CountShown("Popup_Guide_Mask") > 0) HearGuide(std::string(screen) + "-2");
  }
  for (int mark = 3000101; mark < clanMemberMark; mark++)
    Expect(HasAchieved(MyAccount(), mark), "the mark " + std::to_string(mark));
}

ROAD(ClanGuide, .as = "veteran+clanMaster") {
  RestartGoal(MyAccount(), *ResourceAchievement::Get(clanMemberMark));
  WaitFor("the goal anew", [] { return !MyPlayer::Get()->IsAchievementCompletedOrGotReward(clanMemberMark); });
  OpenLink("Popup_Clan");
  HearGuide("check-in");
  HearGuide("dungeons");
  Expect(HasAchieved(MyAccount(), clanMemberMark), "its mark");
}

ROAD(GuideQuests, .as = "beginner") {
  CountDeed(MyAccount(), {Tag::ACH_LEVEL_UP_ITEM, 1001, 10});
  CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 2011, 6});
  Pass(4);
  TapOn("Hud/QuestPanel");
  TakePicture("first-chapter");
  TapOn("Popup_GuideQuest/Right");
  TakePicture("second-chapter");
  const int64_t coins = Owned(ItemIDs::COIN);
  TapOn("Steps/Step~Raise your attack");
  Sees("Popup_GotItems_Simple");
  Expect(Owned(ItemIDs::COIN) == coins + 800, "the reward");
}

ROAD(ContentsGuide, .as = "beginner") {
  RaiseTo(MyAccount(), 12);
  CountDeed(MyAccount(), {Tag::ACH_LEVEL_UP_ITEM, 1001, 24});
  Pass(6);
  OpenLink("Popup_ContentsGuide");
  TakePicture("growth");
  TapOn("Popup_ContentsGuide/Main/Complete");
  Sees("Popup_GotItems_Simple");
  PressBack();
  TapOn("Popup_ContentsGuide/TabDungeon");
  Pass(0.3);
  TapOn("Ranges/Fold#1");
  TakePicture("outgrown");
  const int64_t rubies = Owned(ItemIDs::RUBY);
  TapOn("Goals/InstantComplete#1");
  TakePicture("finish");
  TapOn("Popup_Alert/YesBuy");
  Sees("Popup_GotItems_Simple");
  Expect(Owned(ItemIDs::RUBY) == rubies - 12, "its price");
}
