#include "core/ItemIDs.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "data/ResourceUnit.h"
#include "data/TableElement.h"
#include "game/autoplay/Company.h"
#include "game/tour/Balance.h"
#include "game/tour/EventSteps.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "modes/tower/TowerRules.h"
#include "modes/travel/RoomList.h"
#include "modes/travel/TravelRules.h"
#include "net/Client.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Parameters.h"
#include "prefs/GameSettings.h"
#include "rules/Maps.h"
#include "server/Players.h"
#include "server/edge/Fight.h"
#include "server/edge/FocusHunt.h"
#include "server/edge/RoomRun.h"
#include "server/edge/Stats.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Levels.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/MapLocks.h"
#include "tests/Changed.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "tests/data/Rows.h"
#include "tests/engine/TestTools.h"
#include "ui/lists/UITabBar_Old.h"

using namespace SampleWorld;

namespace {

TEST(Travel, RemembersTheDifficulty) {
  constexpr int hardRoad = 2000130;
  Session game;
  OpenLink("Popup_QuickMove:10102");
  EXPECT_EQ(TextOf("Details/Stage/Name"), "Blossom Path");
  TapOn("Difficulty/~Hard");
  TapOn("Popup_QuickMove/QuickPlay");
  WaitFor("a hard field", [] { return playState.map && playState.map->group == hardRoad; });
  GoTo(MapIDs::LOBBY);
  OpenLink("Popup_QuickMove");
  EXPECT_EQ(Sees("Popup_QuickMove/Difficulty").Get<UITabBar_Old>()->Selected(), 1) << "where the player hunted last";
}

TEST(Travel, OffersNoDifficultyWhereThereIsOnlyOne) {
  constexpr int realmStage = 2100511;
  Session game;
  for (auto [map, shown] : {std::pair(10102, 1), {realmStage, 0}}) {
    OpenLink("Popup_QuickMove:" + std::to_string(map));
    Sees("Popup_QuickMove/SubMaps");
    EXPECT_EQ(CountShown("Popup_QuickMove/Difficulty"), shown) << map;
    CloseScreens();
  }
}

TEST(Travel, LockedFieldsSayWhyAndConquestsAreCollected) {
  Session game({.as = "beginner"});
  RestartGoal(MyAccount(), *ResourceAchievement::Get(reedBankLit), GoalState::COMPLETED);
  Pass(0.5);
  OpenLink("Popup_QuickMove:2000121");
  Sees("SubMaps/Reasons~Blossom Path");
  EXPECT_TRUE(IsSwitchedOff("Popup_QuickMove/QuickPlay"));
  auto& shut = const_cast<ResourceMap&>(*ResourceMap::Get(2000121));
  EXPECT_TRUE(IsLockedForTravel(shut));
  shut.secondaryMapID = MapIDs::LOBBY;
  EXPECT_FALSE(IsLockedForTravel(shut)) << "there is another way in";
  shut.secondaryMapID = 0;
  EXPECT_TRUE(CountShown("Strip/Road~River Road/NewIcon")) << "a reward waits";
  TapOn("Strip/Road~River Road");
  const int64_t coins = Owned(ItemIDs::COIN);
  TapOn("Details/Claim");
  EXPECT_EQ(Owned(ItemIDs::COIN), coins + 1000);
}

TEST(Travel, ABossSaysHowOftenItWaits) {
  constexpr int iceBoss = 2000123;
  Session game;
  for (auto [times, text] : {std::pair(1, ""), {2, "x2"}, {15, "x15"}, {99, "x99"}, {100, "x99+"}}) {
    AchievementOf(MyAccount(), iceBoss).set_param1(times * ResourceAchievement::Get(iceBoss)->completeParam1);
    Pass(0.2);
    EXPECT_EQ(GetRepeatText(*ResourceMap::Get(iceBoss)), text);
  }
}

TEST(Travel, TheWayHomeLeadsToTownAlsoFromThePier) {
  constexpr int realmGate = 2100500;
  Session game;
  for (auto [map, before] : {std::pair(EventIDs::pond, MapIDs::LOBBY),
                             {reedBank, EventIDs::pond},
                             {reedBank, realmGate},
                             {reedBank, secondTownID}}) {
    RecordOf(MyAccount(), ItemIDs::FIELD_DATA).set_param1(before);
    GoTo(map);
    OpenLink("Popup_QuickMove");
    EXPECT_EQ(TextOf("Popup_QuickMove/Town"), "Lantern Town") << before;
  }
}

TEST(Travel, RoadsStandInTheirOrderAndHiddenOnesNowhere) {
  Session game;
  const ResourceMap& town = *ResourceMap::Get(MapIDs::LOBBY);
  const std::vector<int> before = IDsOf(GetMainMaps(town, false));
  ASSERT_EQ(before.size(), 2u);
  auto &first = const_cast<ResourceMap&>(*ResourceMap::Get(before[0])),
       &second = const_cast<ResourceMap&>(*ResourceMap::Get(before[1]));
  const int group = std::exchange(first.group, INT_MAX);
  EXPECT_EQ(IDsOf(GetMainMaps(town, false)), (std::vector{before[1], before[0]}));
  second.visible = false;
  EXPECT_EQ(IDsOf(GetMainMaps(town, false)), std::vector{before[0]});
  first.group = group;
  second.visible = true;
}

TEST(Travel, TheFlagLeadsThereFromElsewhereOnly) {
  Session game;
  RecordOf(MyAccount(), ItemIDs::MAP_FLAG).set_param1(reedBank);
  for (int map : {MapIDs::LOBBY, reedBank}) {
    GoTo(map);
    OpenLink("Popup_QuickMove:10102");
    EXPECT_EQ(IsSwitchedOff("Popup_QuickMove/GoFlag"), map == reedBank);
    CloseScreens();
  }
}

TEST(Travel, AMonstersBountyIsAmongItsRewards) {
  ResourceUnit monster;
  monster.bounty = 5;
  EXPECT_EQ(GetMonsterRewards(monster), (AmountRanges{{bountyID, {5, 5}}}));
}

TEST(Travel, WhoArrivesStandsBesideTheOthers) {
  Session game;
  Company mina("Mina"), noor("Noor");
  GoTo(MapIDs::LOBBY);
  for (const EdgePlayer* one : MyServerRoom().Players()) {
    for (const EdgePlayer* other : MyServerRoom().Players()) {
      if (one != other) EXPECT_GT(Distance(one->unit->position, other->unit->position), 1);
    }
  }
}

TEST(Travel, APetGoesOnlyBehindTheLastConquest) {
  Session game;
  const int64_t pet = MyPlayer::Get()->GetItemsByType(ItemType::PET).at(0)->id();
  const ResourceMap& last = *GetCompletedTopConquer(*MyPlayer::Get());
  EXPECT_NE(GetDispatchLock(last, *MyPlayer::Get()->GetItem(pet)), "");
  int chosen = 0;
  PickDispatchMap(pet, {nullptr, [&](int mapID) { chosen = mapID; }});
  TapOn("SubMaps/~Reed Bank");
  TapOn("Popup_QuickMove/Dispatch");
  EXPECT_EQ(chosen, reedBank);
  OpenLink("Popup_QuickMove");
  Sees("Popup_QuickMove/QuickPlay");

  network::TItem& away = *MyAccount().Player().mutable_private_()->add_conquer_pets();
  away.set_id(pet);
  away.set_param1(reedBank);
  Pass(0.3);
  EXPECT_TRUE(IsDispatchedTo(*ResourceMap::Get(reedBank)));
  EXPECT_FALSE(IsDispatchedTo(*ResourceMap::Get(blossomPath)));
  const Changed grade(ResourceMap::Get(reedBank)->conquerPetMinGrade, 9);
  EXPECT_NE(GetDispatchLock(*ResourceMap::Get(reedBank), *MyPlayer::Get()->GetItem(pet)), "");
}

// Who has worn and drawn what the way there gave has more than it takes.
TEST(Travel, RecommendedPowerIsThatOfThoseForWhomAMapIsMeant) {
  constexpr double enough = 0.5, plainly = 0.02, withLuck = 0.25;
  std::vector<int> maps;
  {
    Session game;
    for (const ResourceMap* map : ResourceManager::Get().Maps()) {
      if (map->battlePower > 0) maps.push_back(map->id);
    }
  }
  for (int id : maps) {
    Session game({.as = "beginner"});
    const Bout bout{id};
    const bool isPlain = HeroOf(bout) == Hero::PLAIN;
    BecomeHero(HeroOf(bout), LevelOf(bout));
    const double power = PowerOf(MyAccount()) * (isPlain ? 1 : enough);
    EXPECT_NEAR(double(ResourceMap::Get(id)->battlePower), power, power * (isPlain ? plainly : withLuck)) << id;
  }
}

TEST(Travel, TheWeakAreRefusedWhereAFieldAsksForPower) {
  Session game;
  Company mina("Mina");
  for (int goal : {2000122, 2000133, 2000131})
    RestartGoal(mina.account, *ResourceAchievement::Get(goal), GoalState::GOT_REWARD);
  network::JoinRoom request;
  request.set_map_id(2000132);
  EXPECT_EQ(mina.edge.Ask(request).message(), "You need power 4,680.");
}

TEST(Travel, AWorldsTicketsAreNeverSpentTwice) {
  Session game;
  const int64_t seals = Owned(worldSeal);
  OpenLink("Popup_JoinWorldDungeon:2000211");
  RefuseNext(network::JoinRoom());
  TapOn("Popup_JoinWorldDungeon/Join");
  TapOn("Popup_Alert/OK");
  TapOn("Popup_JoinWorldDungeon/Join");
  ArrivesIn(2000211);
  EXPECT_EQ(Owned(worldSeal), seals - 7);
  EXPECT_EQ(CountSent(network::UseCashItem()), 1);

  network::JoinRoom request;
  request.set_map_id(caravanRest);
  EXPECT_EQ(Company("Mina", "veteran").edge.Ask(request).status(), StatusCode::NOT_ENOUGH_TICKET);
  SkipTime(5 * oneDay);
  EXPECT_TRUE(IsWorldClosed(*ResourceMap::Get(caravanRest)));
}

TEST(Travel, AdaptiveForceFollowsItsCurve) {
  Session game;
  EXPECT_NEAR(GetAdaptiveEffect(0, 30).takenPercent, 150, 0.01);
  EXPECT_NEAR(GetAdaptiveEffect(0, 600).dealtPercent, 33.33, 0.01);
  EXPECT_NEAR(GetAdaptiveEffect(500, 30).takenPercent, 70, 0.01);
  EXPECT_EQ(GetLevelPercent(0, 0, 1), 100);
}

void DefeatOne(int dataID) {
  EdgeRoom& room = MyServerRoom();
  for (EdgeUnit* monster : room.Monsters()) {
    if (monster->record->data_id() == dataID && !monster->record->dead())
      return StrikeDown(room, *room.Players()[0]->unit, *monster);
  }
  FAIL() << "no monster " << dataID;
}

TEST(Travel, AFieldGivesTheShareOfExperienceThatItsDetailsName) {
  Session game({.map = reedBank});
  OpenLink("Popup_QuickMove:10101");
  TapOn("Details/Level");
  Sees("~gives 43% of its experience");
  const int64_t before = MyAccount().Player().private_().exp();
  MyAccount().rewardsLeft = 2;  // as if nothing had fallen yet
  DefeatOne(blot);
  EXPECT_EQ(MyAccount().Player().private_().exp() - before, 4);  // of 8
}

TEST(Travel, WorldLevelsBeginAfterTheHighestLevel) {
  Session game;
  OpenLink("Popup_JoinWorldDungeon:" + std::to_string(morningDune));
  TapOn("Popup_JoinWorldDungeon/Join");
  ArrivesIn(morningDune);
  const network::TPlayer& me = MyAccount().Player();
  DefeatOne(dustBlot);
  EXPECT_EQ(me.public_().world_level(), 0);
  RaiseTo(MyAccount(), INT_MAX);
  DefeatOne(dustBlot);
  EXPECT_EQ(me.public_().world_level(), 1);
  DefeatOne(dustBlot);
  EXPECT_GE(me.private_().world_exp(), 20);
  Give(ItemIDs::WORLD_EXP, 2000);
  EXPECT_EQ(MyPlayer::Get()->WorldLevel(), 2);
}

TEST(RoomList, ANumberLeadsToItsSubGroupAndBackLeavesIt) {
  Session game;
  auto &fire = const_cast<ResourceMap&>(*ResourceMap::Get(2001010)),
       &water = const_cast<ResourceMap&>(*ResourceMap::Get(2001020));
  const auto link = std::exchange(fire.popupName, decltype(fire.popupName)("3"));
  water.subGroup = 3;
  OpenLink("Popup_DungeonMove");
  ShowRoomKind(MapType::RAID_GOD);
  TapOn("Popup_DungeonMove/Cell~" + std::string(fire.name));
  Sees("Popup_DungeonMove/Cell~" + std::string(water.name));
  SeesNoMore("Popup_DungeonMove/Cell~" + std::string(fire.name));
  PressBack();
  Sees("Popup_DungeonMove/Cell~" + std::string(fire.name));
  fire.popupName = link;
  water.subGroup = 0;
}

TEST(RoomList, EachTabShowsItsKind) {
  Session game;
  const std::vector<MapType> kinds = GetRoomKinds();
  EXPECT_EQ(std::ranges::count(kinds, MapType::DEV), 0);
  OpenLink("Popup_DungeonMove:" + std::to_string(std::ranges::find(kinds, MapType::MOONLIGHT) - kinds.begin()));
  Sees("Popup_DungeonMove/Cell~Keys: 5");
  ShowRoomKind(MapType::RAID_GOD);
  Sees("Popup_DungeonMove/Cell~Tickets: 3");
}

TEST(Tower, KeysComeBackUpToTheirLimit) {
  Session game;
  const ResourceMap& tower = *ResourceMap::Get(moonTower);
  Give(moonKey, -4);
  SkipTime(3700);
  Pass(2);
  EXPECT_EQ(GetTowerKeys(tower).count, 3);
  EXPECT_NEAR(GetTowerKeys(tower).secondsToNext, 1700, 20) << "of half an hour";
  EXPECT_EQ(Owned(moonKey), 3);
  Give(moonKey, 4);
  SkipTime(oneDay);
  Pass(2);
  EXPECT_EQ(GetTowerKeys(tower).count, 7);
  Give(2000005, 1);
  SkipTime(oneDay);
  Pass(2);
  EXPECT_EQ(Owned(moonKey), 10);
  EXPECT_EQ(GetTowerKeys(tower).limit, 10);
  EXPECT_EQ(WithChestBonus(3, 50), 4);
  EXPECT_EQ(WithChestBonus(2, 50), 3);
}

TEST(Tower, ItsChestTellsWhatSeveralCostAndWhatAPassAdds) {
  constexpr int moonPass = 2000005;
  Session game;
  std::string plain;
  for (bool hasPass : {false, true}) {
    if (hasPass) Give(moonPass, 1);
    OpenLink("Popup_JoinMoonlightTower_Chest:60000");
    TapOn("Popup_JoinMoonlightTower_Chest/More");
    EXPECT_EQ(TextOf("Popup_JoinMoonlightTower_Chest/Open/Amount"), "2");
    const std::string rewards = TextOf("Popup_JoinMoonlightTower_Chest/Rewards");
    EXPECT_NE(rewards, std::exchange(plain, rewards));
    CloseScreens();
  }
}

TEST(Tower, OnlyTheNextFloorIsPlayed) {
  Session game;
  OpenLink("Popup_JoinMoonlightTower:60000");
  TapOn("Floors/Cell~5");
  EXPECT_NE(TextOf("Popup_JoinMoonlightTower/Rewards").find("X2500"), std::string::npos);
  TapOn("Popup_JoinMoonlightTower/Play");
  EXPECT_EQ(CountSent(network::CreateRoom()), 0);
  Company mina("Mina", "veteran");
  network::CreateRoom request;
  request.set_map_id(moonTower);
  for (auto [wave, isAdmitted] : {std::pair{3, false}, {5, false}, {99, false}, {4, true}}) {
    network::JoinRoom::Result result;
    request.set_wave(wave);
    mina.edge.Ask(request, result);
    EXPECT_EQ(result.status() == StatusCode::SUCCESS, isAdmitted) << wave;
  }
}

// A longer jump would be a device that sleeps, with the servers on it.
static void HuntForMinutes(int minutes) {
  for (int i = 0; i < 2 * minutes; i++) SkipTime(30);
}

TEST(FocusHunt, HasTheWholeTimeOfEachDayAlsoOverMidnight) {
  Session game({.at = "2026-06-17 23:57", .map = reedBank});
  TapOn("Panel_FocusHunt");
  TapOn("Popup_FocusHunt/Enable");
  Sees("Panel_FocusHunt/On");
  HuntForMinutes(5);
  Sees("Panel_FocusHunt/~57m");
}

static void BeginToFocus() {
  gameSettings.afkAutoMove.Set(false);
  TapOn("Panel_FocusHunt");
  TapOn("Popup_FocusHunt/Enable");
  Sees("Panel_FocusHunt/On");
}

TEST(FocusHunt, PausesElsewhereAndWithoutALineAndEndsWithItsTime) {
  Session game({.map = reedBank});
  BeginToFocus();
  Pass(0.4);  // the servers look once a second, and what they tell while the map changes is seen by nobody
  GoTo(MapIDs::LOBBY);
  Sees("Popup_Toast/~The focus hunt pauses until you are hunting again.");
  EXPECT_FALSE(IsFocused(MyAccount()));
  SkipTime(oneHour);
  GoTo(reedBank);
  Sees("Panel_FocusHunt/On");
  WorldClient::Get().Close();
  SeesNoMore("Panel_FocusHunt/On");
  Sees("Panel_FocusHunt/On");
  Sees("Panel_FocusHunt/~59m");
  SkipTime(3 * oneHour);
  Sees("Panel_FocusHunt/~59m");
  FocusSecondsLeft.Set(RecordOf(MyAccount(), ItemIDs::FOCUS_HUNT_TIME_HISTORY), 60);
  HuntForMinutes(2);
  SeesNoMore("Panel_FocusHunt/On");
  EXPECT_EQ(TextOf("Panel_FocusHunt"), "0s");
  SkipTime(oneDay);
  Sees("Panel_FocusHunt/~60m");
}

TEST(FocusHunt, LosesNoTimeToAPowerCut) {
  TempFolder kept;
  const auto disk = kept.path / "server", asItWas = kept.path / "copy";
  Session game({.at = "2026-08-01 12:00", .map = reedBank, .keptIn = kept.path});
  BeginToFocus();
  Pass(30);
  std::filesystem::copy(disk, asItWas, std::filesystem::copy_options::recursive);
  game.StopServers();
  std::filesystem::remove_all(disk);
  std::filesystem::rename(asItWas, disk);
  SkipTime(2 * oneHour);
  game.StartServers();
  Sees("Panel_FocusHunt/~59m");
}

}  // namespace
