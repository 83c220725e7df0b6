#include "data/ResourceAchievement.h"
#include "engine/controls/Button.h"
#include "engine/figures/Particles.h"
#include "engine/input/PushInput.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "game/autoplay/Elements.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "lobby/board/Panel_BulletinBoard.h"
#include "lobby/board/QuestPanel.h"
#include "lobby/display/ContentsButtons.h"
#include "lobby/display/LobbyHud.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "prefs/GameSettings.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "shell/BadgeSource.h"
#include "shell/GameManager.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

using namespace SampleWorld;

namespace {

constexpr std::pair<int, int> screens[] = {{1080, 1920}, {1080, 2400}, {1536, 2048}, {1920, 1080},
                                           {2400, 1080}, {1920, 1200}, {1600, 1200}};

void ExpectNothingCovered(const std::string& where) {
  for (Button* button : Sees("Hud").AllInChildren<Button>()) {
    if (!button->node->IsActive() || !button->IsInteractable()) continue;
    EXPECT_TRUE(IsTappable(*button->node)) << PathOf(*button->node) << where;
  }
}

void ExpectNothingCovered(int map) {
  for (auto [width, height] : screens) {
    Session game({.as = "veteran+ultimate", .map = map});
    const std::string where = " at " + std::to_string(width) + " x " + std::to_string(height);
    Resize(width, height);
    Pass(0.5);
    ExpectNothingCovered(where);
  }
}

TEST(LobbyDisplay, CoversNoButtonInTownOnAnyScreen) { ExpectNothingCovered(MapIDs::LOBBY); }
TEST(LobbyDisplay, CoversNoButtonInTheFieldOnAnyScreen) { ExpectNothingCovered(reedBank); }

bool IsSeen(const Node& part) {
  for (const Node* node = &part; node; node = node->Parent()) {
    if (node->opacity <= 0) return false;
  }
  return part.IsActive();
}

// But for light, what darkens the edges from side to side, the radar, which points at what is far away, the log of what
// was found, which passes, and the tasks, which turn pale over the player.
std::string DrawnIn(const Rect& place) {
  std::string found;
  const Node* log = Sees("Hud").Find("ItemLog");
  for (Drawable* part : Sees("Hud").AllInChildren<Drawable>()) {
    const Rect area = part->node->GlobalRect();
    const bool belongsThere = part->node->Get<Particles>() || area.width >= 0.99f * TheScreen().size.x ||
                              part->node->IsBelow(&Sees("rectRadar")) || part->node->IsBelow(log) ||
                              part->node->IsBelow(&Sees("Hud/Tasks"));
    if (IsSeen(*part->node) && !belongsThere && area.Overlaps(place)) found += PathOf(*part->node) + "\n";
  }
  return found;
}

constexpr int duelYard = 2400001;  // nobody is there to fight
constexpr int store = 2000400;     // a mission, over when its goals are reached

void Enter(int map) {
  if (map == moonTower) {
    OpenLink("Popup_JoinMoonlightTower:" + std::to_string(map));
    TapOn("Popup_JoinMoonlightTower/Play");
    TapOn("Popup_JoinMoonlightTower_PlayWarring/Yes");
    return ArrivesIn(map);
  }
  if (map == store) {
    for (int goal : {store, store + 1, store + 2}) RestartGoal(MyAccount(), *ResourceAchievement::Get(goal));
  }
  GoTo(map);
}

void BeginTheFight(int map) {
  GameContainer& field = *GameContainer::Get();
  while (field.goAutoModeIndicator->IsActiveSelf()) field.ToggleAutoMode();  // it would be over too soon
  if (map == blossomPath) {
    const Vec2 boss = field.GetUnitByDataID(lampback)->position;
    Await(field.MovePlayer(boss - Vec2{0, 3}, 0.1f, Core::Direction::NONE));
  } else if (MyServerRoom().run->isGame && map != duelYard) {
    if (Room::Get()->State() == RoomState::IDLE) MyServerRoom().run->Start();
    WaitForState(RoomState::PLAYING);
  }
  Pass(4);  // a wave has been called out
}

TEST(LobbyDisplay, EachSwitchTakesTheDotsOfItsButtons) {
  Session game;
  static bool areLit;
  static const BadgeSource sources[] = {
      {"Mailbox", {}, [] { return areLit; }}, {"Clan", {}, [] { return areLit; }}, {"Shop", {}, [] { return areLit; }}};
  areLit = true;
  for (const BadgeSource& source : sources) source.Refresh();
  for (auto* button : Sees("Hud").AllInChildren<HUDContentsButton>())
    button->node->Get<AnimatedButton>()->SetBadges(true);
  auto dots = [](const char* row) {
    Pass(0.1);
    return std::ranges::count_if(Sees(row).AllInChildren<Badge>(),
                                 [](auto* badge) { return badge->Count() >= 0 && badge->node->IsActive(); });
  };
  EXPECT_GE(dots("Hud/SideButtons"), 4);
  EXPECT_GE(dots("Hud/Buttons"), 3);
  gameSettings.topBadge.Set(false);
  EXPECT_EQ(dots("Hud/SideButtons"), 0);
  EXPECT_GE(dots("Hud/Buttons"), 2);
  gameSettings.bottomBadge.Set(false);
  EXPECT_EQ(dots("Hud/Buttons"), 0);
  areLit = false;
}

TEST(LobbyDisplay, ShowsCoinsOnceTheChosenCurrencyIsGoneFromTheTables) {
  Session game;
  const std::string coins = TextOf("GoodsPanel/Gold");
  gameSettings.selectedGoodsDataId.Set(99999999);
  GoTo(MapIDs::LOBBY);
  EXPECT_EQ(TextOf("GoodsPanel/Gold"), coins);
}

TEST(LobbyDisplay, TheBoardLeavesTheStickFreeBelowAnyTask) {
  Session game({.as = "beginner", .map = reedBank});
  Panel_BulletinBoard& board = *Panel_BulletinBoard::Get();
  if (board.folded.Get()) board.Fold();
  board.Show(Panel_BulletinBoard::TYPE_REWARDS);
  Resize(1560, 720);
  for (float more : {0, 60}) {
    Node& task = Sees("Hud/Guidance/ConquerPanel");
    task.SetSize({Auto, task.Height() + more});
    Pass(0.5);
    EXPECT_GE(Sees("BulletinBoard/Board").GlobalRect().y, Sees("Hud/DpadController").GlobalRect().Max().y) << more;
  }
}

TEST(LobbyDisplay, KeepsTheOpenMenuAtItsButtonWhenThePhoneIsTurned) {
  Session game({.as = "veteran"});
  for (auto [width, height] : {std::pair(1280, 720), {720, 1280}, {1280, 720}}) {
    Resize(width, height);
    if (CountShown("Popup_LobbyMenu") == 0) TapOn("Hud/Menu");
    Pass(0.5);
    const Rect turned = Sees("Popup_LobbyMenu/MainMenu").GlobalRect();
    CloseScreens();
    TapOn("Hud/Menu");
    Pass(0.5);
    EXPECT_EQ(turned, Sees("Popup_LobbyMenu/MainMenu").GlobalRect()) << width << " x " << height;
  }
}

TEST(LobbyDisplay, OnlyATapOnItsGroundTakesTheStickAlong) {
  Session game;
  auto stick = [] { return Sees("Hud/DpadController").GlobalRect().Center(); };
  auto tapAt = [](Vec2 place) {
    PushTap(place);
    Pass(0.5);
  };
  const Vec2 upright = stick();
  for (Vec2 beside : {Vec2{-535, -750}, {30, -540}}) {  // between the folded chat and the edge; between the buttons
    tapAt(beside);
    EXPECT_EQ(stick(), upright);
  }

  Resize(1560, 720);
  Pass(0.5);
  const Vec2 lying = stick(), beside = lying + Vec2{400, 200};
  tapAt({0, beside.y});
  EXPECT_EQ(stick(), lying);
  tapAt(beside);
  EXPECT_NEAR((stick() - beside).Length(), 0, 1);
}

TEST(LobbyDisplay, ADoubleTapOpensTheMenu) {
  Session game;
  const Vec2 button = Sees("Hud/Menu").GlobalRect().Center();
  for (int i = 0; i < 2; i++) {
    PushTap(button);
    Pass(0.15);
  }
  EXPECT_EQ(CountShown("Popup_LobbyMenu"), 1);
  Pass(0.5);
  PushTap(button);
  SeesNoMore("Popup_LobbyMenu");
}

// That is where the player stands and, in a fight, the boss.
TEST(LobbyDisplay, LeavesTheMiddleFreeInEachKindOfRoom) {
  constexpr int conquest = 2100201, mirror = 2100631, dojo = 2100900;
  const int raid = stormDrummer + 2;
  for (int room : {MapIDs::LOBBY, reedBank, blossomPath, raid, moonTower, store, abyssOfInk, conquest, starMeadowStage1,
                   relicVault, endlessStair, mirror, oldYear, dojo, duelYard}) {
    Session game({.as = "veteran"});
    Enter(room);
    BeginTheFight(room);
    for (auto [width, height] : screens) {
      Resize(width, height);
      Pass(0.1);
      const Vec2 size = TheScreen().size;
      constexpr float top = 0.3f, feet = 0.57f;  // shares of the height
      const Rect middle{-280, size.y * (0.5f - feet), 560, size.y * (feet - top)};
      EXPECT_EQ(DrawnIn(middle), "") << "in room " << room << " at " << width << " x " << height;
    }
  }
}

TEST(LobbyDisplay, TheBarOfABossTurnsPaleWhereHeStandsBehindIt) {
  Session game;
  GoTo(kilnLord);
  WaitForState(RoomState::PLAYING);
  Node& bar = Sees("UnitInspector/sliderTargetHp");
  const MovableUnit& boss = *GameContainer::Get()->GetUnitByID(MyServerRoom().run->bossID);
  FollowCamera& camera = *GameContainer::Get()->camera;
  camera.target = nullptr;
  for (auto [below, isPale] : {std::pair(8, true), {0, false}}) {
    camera.SetPosition(boss.position - Vec2{0, float(below)});
    WaitFor("the bar", [&] { return bar.opacity < 0.5f == isPale; }, 1);
  }
}

TEST(LobbyDisplay, WarnsOfWornArmourInAFightToo) {
  Session game({.as = "veteran+smith"});
  bool isWhole = true;  // the first one
  for (const network::TItem& worn : MyAccount().Player().clothes().equipments()) {
    network::TItem* piece = MyAccount().FindItem(worn.id());
    if (piece && !std::exchange(isWhole, false)) piece->mutable_option()->set_durability(1);
  }
  GoTo(kilnLord);
  EXPECT_EQ(CountShown("Hud/DurabilityPanel/cellPiece"), 3);
}

TEST(LobbyDisplay, QuestsGoOnAfterAChapterThatIsOver) {
  constexpr int chapter = 3000020, laterStep = 3000025;
  Session game({.as = "beginner"});
  AchievementOf(MyAccount(), chapter).set_state(GoalState::GOT_REWARD);
  AchievementOf(MyAccount(), laterStep).set_state(GoalState::DOING);
  AchievementOf(MyAccount(), 1000).set_state(GoalState::GOT_REWARD);
  Pass(0.5);
  EXPECT_EQ(QuestPanel::Current()->group, 3);
}

TEST(LobbyDisplay, ATapOnWhoHasMissionsShowsThem) {
  constexpr int teaKeeper = 1001, lampMaker = 1002;
  Session game;
  for (auto [person, screens] : {std::pair{teaKeeper, 0}, {lampMaker, 1}}) {
    PushTap(ToCanvas(GameContainer::Get()->GetUnitByDataID(person)->position + Vec2{0, 1.8f}));
    Pass(0.5);
    EXPECT_EQ(CountShown("Popup_Mission"), screens) << person;
  }
}

}  // namespace
