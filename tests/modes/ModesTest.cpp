#include <gmock/gmock.h>

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/controls/CustomToggle.h"
#include "engine/elements/Plain.h"
#include "engine/input/PushInput.h"
#include "game/autoplay/Company.h"
#include "game/tour/Raids.h"
#include "lobby/board/Panel_BulletinBoard.h"
#include "lobby/display/LobbyHud.h"
#include "modes/results/ResultScreen.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/rooms.pb.h"
#include "rules/Modes.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/edge/Fight.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/Answers.h"
#include "server/edge/residents/Locals.h"
#include "server/model/Goals.h"
#include "server/model/Levels.h"
#include "server/model/Periods.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "tests/data/Rows.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

using namespace SampleWorld;

namespace {

void DefeatMonsters(int count) {
  WaitForState(RoomState::PLAYING);
  EdgeRoom& room = MyServerRoom();
  while (count-- > 0) {
    WaitFor("a monster", [&] { return !room.Monsters().empty(); });
    StrikeDown(room, room.Players()[0]->Unit(), *room.Monsters()[0]);
  }
  Pass(0.5);
}

constexpr int altarRaid = 2100700;

void FillAltar() {
  CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, dustBlot, ResourceMap::Get(altarRaid)->scoreThreshold, morningDune});
}

// Where the other one leads by far.
void FightAtTheAltar(Company& other) {
  for (Account* account : {&MyAccount(), &other.account})
    RecordOf(*account, ItemIDs::WORLD_UNLOCK_0 + 1).set_param1(NumberOf(Period::WEEK));
  FillAltar();
  SkipTime(31);
  GoTo(altarRaid);
  other.GoTo(altarRaid);
  WaitForState(RoomState::PLAYING);
  EdgeRoom& room = MyServerRoom();
  ASSERT_EQ(room.Players().size(), 2u);
  for (EdgePlayer* player : room.Players()) room.GameOf(*player).set_score(&player->Me() == &other.account ? 9000 : 10);
}

void MeetInTheAbyss(Company& other) {
  GoTo(abyssOfInk);
  network::JoinRoom request;
  request.set_id(MyServerRoom().record->id());
  EXPECT_EQ(other.edge.Ask(request).status(), StatusCode::SUCCESS);
}

TEST(Modes, EntryWindowsOpenAtTheirHours) {
  constexpr double day = 20'000 * oneDay;
  const struct {
    std::vector<int> hours;
    double now, opens;  // hours from the day's start
  } cases[] = {{{20, 12}, 13.5, 20}, {{12, 20}, 21.5, 36}, {{12, 20}, 20.98, 20}, {{0}, 0.5, 0}, {{0}, 1, 24}};
  for (auto& one : cases) {
    EXPECT_EQ(GetEntryTime(one.hours, 3600, day + one.now * oneHour), day + one.opens * oneHour) << one.now;
  }
  EXPECT_EQ(GetEntryTime({23}, 7200, day + 600), day - oneHour);
}

TEST(Modes, AClearedAbyssShowsItsResultWithoutABoss) {
  Session game({.as = "veteran"});
  GoTo(abyssOfInk);
  TapOn("ModeManagerChaos/Play");
  WinRun();
  Sees("Popup_GameResult_Chaos/Win");
  EXPECT_EQ(CountShown("Popup_GameResult_Chaos/Again"), 0);
  EXPECT_FALSE(GameContainer::Get()->myPlayerMovementBlocked);
  EXPECT_FLOAT_EQ(GetScoreProgress(*ResourceMap::Get(abyssOfInk), 3, 3), 15.0f / 18);

  RefuseNext(network::JoinRoom());
  TapOn("Popup_GameResult_Chaos/Town");
  TapOn("Popup_Alert/OK");
  TapOn("Popup_GameResult_Chaos/Town");
  ArrivesIn(MapIDs::LOBBY);
  Sees("Popup_JoinAbyssOfChaos");
  EXPECT_EQ(CountShown("Popup_JoinAbyssOfChaos"), 1);
  EXPECT_NE(At(BoardPages::Read(Panel_BulletinBoard::TYPE_REWARDS).lines, 0).state, "0s");  // on the last hunt
}

TEST(Modes, AnAbyssTellsOfTheRunThatHasEndedAlsoWhenTheNextOneIsOn) {
  Session game({.as = "veteran"});
  GoTo(abyssOfInk);
  TapOn("ModeManagerChaos/Play");
  TrainFarBeyond();
  FightToEnd();
  EdgeClient::Get().SendPacket(network::StartGame());  // while the camera shows how the boss fell
  WaitForState(RoomState::PLAYING);
  Pass(8);
  Sees("Popup_GameResult_Chaos/Win");
  EXPECT_EQ(TextOf("Popup_GameResult_Chaos/Depth/Label"), "100%");
  Sees("Popup_GameResult_Chaos/Reward");
}

TEST(Modes, AResultKeepsItsRewardsUntilTheNextOneComes) {
  Session game({.as = "veteran"});
  GoTo(abyssOfInk);
  TapOn("ModeManagerChaos/Play");
  WinRun();
  Sees("Popup_GameResult_Chaos/Reward");
  EdgeClient::Get().SendPacket(network::StartGame());  // the master is quicker
  WaitForState(RoomState::PLAYING);
  Pass(1);
  Sees("Popup_GameResult_Chaos/Reward");
  LoseRun();
  Sees("Popup_GameResult_Chaos/Lose");
  EXPECT_EQ(CountShown("Popup_GameResult_Chaos"), 1);
}

TEST(Modes, AResultLeadsItsReaderIntoTheNextRunThoughTheLastTicketWentIntoIt) {
  for (const auto& [mapID, result] :
       std::map<int, std::string>{{stormDrummer, "Popup_GameResult_Coop"}, {abyssOfInk, "Popup_GameResult_Chaos"}}) {
    Session game({.as = "veteran"});
    GoTo(mapID);
    EdgeClient::Get().SendPacket(network::StartGame());
    WinRun();
    Sees(result + "/Reward");
    const ResourceMap& map = *ResourceMap::Get(mapID);
    Give(map.ticket, map.requiredTicketCnt - Owned(map.ticket));
    WaitForState(RoomState::IDLE);
    EdgeClient::Get().SendPacket(network::StartGame());
    WaitForState(RoomState::PLAYING);
    TapOn(result + "/Town");
    TapOn("Popup_Alert/No");
    TapOn(result + "/Again");
    SeesNoMore(result);
    EXPECT_EQ(playState.map->id, mapID);
  }
}

TEST(Modes, TwoInTheAbyssShareItsRespawns) {
  Session game({.as = "veteran"});
  Company mina("Mina", "veteran");
  MeetInTheAbyss(mina);
  Sees("ModeManagerChaos/Idle/~Players 2");
  TapOn("ModeManagerChaos/Play");
  WaitForState(RoomState::PLAYING);
  EXPECT_EQ(TextOf("ModeManagerChaos/Respawn/Count"), "3/3");
  WinRun();
  Sees("Popup_GameResult_Chaos/Win");
  PressBack();
  mina.GoTo(MapIDs::LOBBY);
  WaitFor("her to leave", [] { return Room::Get()->TRoom().players_size() == 1; });
  EXPECT_EQ(TextOf("ModeManagerChaos/Respawn/Count"), "3/3");  // what that run has left
}

TEST(Modes, TheMasterLeadsTheSamePartyIntoTheAbyssAgain) {
  Session game({.as = "veteran"});
  Company mina("Mina", "veteran");
  MeetInTheAbyss(mina);
  for (int run = 0; run < 2; run++) {
    TapOn("ModeManagerChaos/Play");
    WaitForState(RoomState::PLAYING);
    EXPECT_EQ(MyServerRoom().Players().size(), 2u);
    MyServerRoom().run->Lose();
    Sees("Popup_GameResult_Chaos/Lose");
    PressBack();
    Sees("ModeManagerChaos/Invite");
  }
}

TEST(Modes, AResidentInTheAbyssOnlyHelpsWhoFightsInThisRun) {
  Session game({.as = "veteran"});
  GoTo(abyssOfInk);
  EdgeRoom& room = MyServerRoom();
  room.run->locals->Receive(TheServers(), *WhoWouldCome(TheServers(), room, 60)[0], {});
  auto helps = [&] { return Pass(8), room.GameOf(*room.run->locals->all[0]).damage() > 0; };
  TapOn("ModeManagerChaos/Play");
  DefeatMonsters(3);
  EXPECT_TRUE(helps());
  LoseRun();
  EdgeClient::Get().SendPacket(network::StartGame());
  WaitForState(RoomState::PLAYING);
  GameContainer::Get()->Run(GameContainer::Get()->Restrict(onlyLooksOn));
  EXPECT_FALSE(helps());
}

TEST(Modes, WhoLosesTheLineFightsOnWithTheOthers) {
  Session game({.as = "veteran"});
  Company mina("Mina", "veteran");
  MeetInTheAbyss(mina);
  TapOn("ModeManagerChaos/Play");
  WaitForState(RoomState::PLAYING);
  const EdgeRoom& room = MyServerRoom();
  EdgeClient::Get().Close();
  WaitFor("the player to be back", [&] { return room.Players().size() == 2; });
  Pass(3);
  EXPECT_EQ(CountShown("Popup_Alert"), 0);
  WinRun();
  Sees("Popup_GameResult_Chaos/Win");
  EXPECT_FALSE(GetMyRewards(Room::Get()->TRoom()).empty());
}

TEST(Modes, WithoutShardsTheAbyssLeadsToTheTimedDungeons) {
  constexpr int shard = 2100001;
  Session game({.as = "veteran"});
  Give(shard, -Owned(shard));
  OpenLink("Popup_JoinAbyssOfChaos:2100100");
  TapOn("Popup_JoinAbyssOfChaos/Play");
  TapOn("Popup_Alert/Yes");
  SeesNoMore("Popup_JoinAbyssOfChaos");
  Sees("Popup_DungeonMove/Cell~Relic Vault");
}

TEST(Modes, WhoIsRefusedBehindTheCloudGateMayWalkAway) {
  constexpr int cloudGate = 2000300;
  Session game;
  GoTo(cloudGate);
  for (int line = 0; line < 2; line++) TapOn("Popup_Dialog2/Next");
  WaitForState(RoomState::PLAYING);
  RefuseNext(network::JoinRoom());
  WinRun();
  TapOn("Popup_Alert/OK");
  EXPECT_FALSE(GameContainer::Get()->myPlayerMovementBlocked);
  TapOn("Hud/Exit");
  TapOn("Popup_Alert/Yes");
  ArrivesIn(MapIDs::LOBBY);
}

TEST(Modes, WeaponsCanBeTriedAtAnyLevelWithoutWearingThem) {
  constexpr int trainingGround = 2100900, sling = 1700011, blot = 2001;
  Session game;
  Company mina("Mina");  // who throws nothing by herself
  network::CreateRoom opening;
  opening.set_map_id(trainingGround);
  network::JoinRoom::Result entered;
  mina.edge.Ask(opening, entered);
  network::SetModeVariable summons;
  summons.set_key("Spawn1");
  summons.set_value(blot);
  EXPECT_EQ(mina.edge.Ask(summons).status(), StatusCode::SUCCESS);
  EdgeRoom& room = TheServers().rooms.FindPlayer(mina.ID())->Room();
  WaitFor("the monster", [&] { return !room.Monsters().empty(); });

  auto hitAt = [&](int level) {
    constexpr int plenty = 1'000'000, times = 10;  // which even out luck
    EdgeUnit &me = room.Players()[0]->Unit(), &target = *room.Monsters()[0];
    target.record->set_hp(plenty);
    network::PackedUnitPackets batch;
    network::UnitAttacked& hit = *batch.add_unit_attacks();
    hit.set_attacker_id(me.ID());
    hit.set_target_id(target.ID());
    hit.set_data_skill_id(ResourceItem::Get(sling)->defaultSkillID);
    hit.set_level(level);
    for (int i = 0; i < times; i++) {
      me.position = target.position;
      mina.edge.Send(batch);
      Pass(1);
    }
    return plenty - target.record->hp();
  };
  const int64_t first = hitAt(1);
  EXPECT_GT(first, 0);
  EXPECT_GT(hitAt(10), 2 * first);
}

TEST(Modes, ALostConquestGivesHalfOfTheTicketsBack) {
  constexpr int order = 2100002;
  Session game({.as = "veteran"});
  const int64_t before = Owned(order);
  GoTo(GetConquestMaps(worldClock.ServerDateTime())[0][0]->id + 1);
  WaitForState(RoomState::PLAYING);
  MyServerRoom().run->Lose();
  Sees("Popup_GameResult_Conquest/BonusReward");
  EXPECT_EQ(Owned(order), before - 1);
  TapOn("Popup_GameResult_Conquest/Town");
  ArrivesIn(MapIDs::LOBBY);
  Sees("Popup_ConquestList");

  Give(order, -Owned(order));
  TapOn("Popup_ConquestList/Emblem#1");
  Sees("Popup_JoinConquest/Blocked");
  EXPECT_TRUE(IsSwitchedOff("Popup_JoinConquest/Play"));
}

TEST(Modes, ADoorShowsTheSameRewardsForAllItsDifficulties) {
  Session game({.as = "veteran"});
  OpenLink("Popup_JoinAbyssOfChaos");
  const std::string rewards = TextOf("Popup_JoinAbyssOfChaos/Rewards");
  EXPECT_NE(rewards, "");
  TapOn("Popup_JoinAbyssOfChaos/DifficultyRight");
  EXPECT_EQ(TextOf("Popup_JoinAbyssOfChaos/Rewards"), rewards);
}

TEST(Modes, TheOpenListOfConquestsTurnsToTheNewWeek) {
  Session game({.as = "veteran"});
  const DateTime now = worldClock.ServerDateTime();
  if (DateManager::EndOfBiweekly(now) - now < std::chrono::weeks(1)) SkipTime(7 * oneDay);
  OpenLink("Popup_ConquestList");
  SkipTime(7 * oneDay);
  Sees("Popup_ConquestList/~" + std::string(GetConquestMaps(worldClock.ServerDateTime())[0][0]->name));
}

TEST(Modes, AConquestCanBeLeft) {
  Session game({.as = "veteran"});
  GoTo(GetConquestMaps(worldClock.ServerDateTime())[0][0]->id + 1);
  WaitForState(RoomState::PLAYING);
  TapOn("ModeManagerConquer/Exit");
  Sees("Popup_Alert/~Leave this room?");
  TapOn("Popup_Alert/Yes");
  ArrivesIn(MapIDs::LOBBY);
}

TEST(Modes, TheLaterRealmBannerHasItsWholeTime) {
  Session game({.as = "veteran"});
  GoTo(starMeadowStage1);
  WaitForState(RoomState::PLAYING);
  MyServerRoom().run->SetTimer(1);
  Sees("ModeManagerRealm/Failed");
  WinRun();
  Pass(2);
  EXPECT_EQ(CountShown("ModeManagerRealm/Successed"), 1);
  ArrivesIn(starMeadowStage2);
}

TEST(Modes, WhoHasClearedARealmStageMeetsItsBossNoMore) {
  for (int stage : {starMeadowStage1, starMeadowStage2, starMeadowStage2 + 1}) {
    Session game({.as = "veteran"});
    for (bool isCleared : {false, true}) {
      AchievementOf(MyAccount(), stage).set_state(isCleared ? GoalState::COMPLETED : GoalState::DOING);
      GoTo(MapIDs::LOBBY);
      GoTo(stage);
      WaitForState(RoomState::PLAYING);
      EXPECT_EQ(MyServerRoom().run->Variables().score_enabled(), !isCleared) << stage;
    }
  }
}

TEST(Modes, TheNextRealmStageWaitsForNoWindow) {
  Session game({.as = "veteran"});
  GoTo(starMeadowStage1);
  WaitForState(RoomState::PLAYING);
  OpenLink("Popup_Stats");
  LobbyHud::Get()->HideContentsCanvas(true);  // as a draw does
  WinRun();
  ArrivesIn(starMeadowStage2);
}

TEST(Modes, WhoLeavesAClearedRealmStageIsNotTakenToTheNext) {
  Session game({.as = "veteran"});
  GoTo(starMeadowStage1);
  WaitForState(RoomState::PLAYING);
  WinRun();
  Sees("ModeManagerRealm/Successed");
  Pass(2.7);  // the next stage is due while this field fades out
  GoTo(MapIDs::LOBBY);
  Pass(1);
  ArrivesIn(MapIDs::LOBBY);
}

TEST(Modes, TheRealmGivesItsLevelsAfterTheLastWorldLevel) {
  Session game({.as = "veteran"});
  const network::TPlayer& me = MyAccount().Player();
  GoTo(starMeadowStage1);
  DefeatMonsters(1);
  EXPECT_EQ(me.public_().realm_level(), 0);
  for (int kind : {ItemIDs::EXP, ItemIDs::WORLD_EXP}) AddExperience(MyAccount(), kind, 1'000'000'000);
  DefeatMonsters(2);  // the first one only begins the level
  EXPECT_EQ(me.public_().realm_level(), 1);
  EXPECT_GE(me.private_().realm_exp(), 200);
}

TEST(Modes, ALockedWaveStays) {
  for (bool isLocked : {false, true}) {
    Session game({.as = "veteran"});
    OpenLink("Popup_JoinTimeLimitedRoom3:2100620");
    if (isLocked) TapOn("Popup_JoinTimeLimitedRoom3/Lock");
    TapOn("Popup_JoinTimeLimitedRoom3/Play");
    ArrivesIn(endlessStair);
    DefeatMonsters(6);
    EXPECT_EQ(Room::Get()->TRoom().mode_variables().level(), isLocked ? 1 : 2);
  }
}

TEST(Modes, MoreTimeShowsAlsoWhenTheReplyIsLost) {
  Session game({.as = "veteran"});
  OpenLink("Popup_JoinTimeLimitedRoom:2100600");
  Sees("Popup_JoinTimeLimitedRoom/~5m");
  TapOn("Popup_JoinTimeLimitedRoom/Extend");
  LoseNextReply(network::BuyCashItem());
  TapOn("Popup_Alert/YesBuy");
  Sees("Popup_JoinTimeLimitedRoom/~10m");
}

TEST(Modes, TheBossGaugeFillsByWholeStepsUntilTheBossComes) {
  Session game({.as = "veteran"});
  GoTo(coinPit);
  WaitForState(RoomState::PLAYING);
  RoomRun& run = *MyServerRoom().run;
  run.RemoveMonsters();  // so that nobody else counts
  for (auto [left, outer, inner] : {std::tuple{16, 0.0f, 0.0f}, {15, 1 / 3.0f, 0.0f}, {6, 1, 1 / 3.0f}, {0, 1, 1}}) {
    run.Variables().set_kill(left);
    Pass(0.3);
    Node& gauge = Sees("ModeManagerTimeLimited/BossSpawnCounter");
    EXPECT_NEAR(gauge.Find<Arc>("Outer")->share, outer, 0.001) << left;
    EXPECT_NEAR(gauge.Find<Arc>("Inner")->share, inner, 0.001) << left;
  }
}

TEST(Modes, TimeThatWouldEndAfterMidnightIsBoughtOnlyAfterAWarning) {
  Session game({.as = "veteran"});
  SkipTime(oneDay - std::fmod(worldClock.ServerTime(), oneDay) - 120);
  OpenLink("Popup_JoinTimeLimitedRoom:2100600");
  TapOn("Popup_JoinTimeLimitedRoom/Extend");
  TapOn("Popup_Alert/Yes");
  EXPECT_EQ(CountSent(network::BuyCashItem()), 0);
  TapOn("Popup_Alert/YesBuy");
  Sees("Popup_JoinTimeLimitedRoom/~10m");
}

TEST(Modes, PlayTimeRunsDownAndComesBackTheNextDay) {
  Session game({.as = "veteran"});
  auto secondsLeft = [] {
    network::GetMapInfo request;
    request.add_map_ids(2100600);
    return Ask(request).maps(0).remained_seconds();
  };
  GoTo(relicVault);
  Pass(15);
  GoTo(MapIDs::LOBBY);
  EXPECT_NEAR(secondsLeft(), 300 - 15, 3);
  SkipTime(oneDay);
  EXPECT_EQ(secondsLeft(), 300);
}

TEST(Modes, TheAltarIsAWayOnlyWhileItIsOpen) {
  Session game({.as = "veteran"});
  RecordOf(MyAccount(), ItemIDs::WORLD_UNLOCK_0 + 1).set_param1(NumberOf(Period::WEEK));
  GoTo(caravanRest);
  auto isWay = [] { return GameContainer::Get()->mapRoot->node->Find("Way")->IsActiveSelf(); };
  FillAltar();
  Pass(2);
  EXPECT_FALSE(isWay());
  SkipTime(30);
  Pass(2);
  EXPECT_TRUE(isWay());
  SkipTime(200);
  Pass(2);
  EXPECT_FALSE(isWay());
}

TEST(Modes, TheAltarsRaidRanksByDamage) {
  Session game({.as = "veteran"});
  Company mina("Mina", "veteran");
  FightAtTheAltar(mina);
  constexpr int moonstone = 50619, claySeal = 2501011;
  const int64_t stones = Owned(moonstone), seals = Owned(claySeal);
  WinRun();
  Sees("Popup_GameResult_Fallen/First");
  EXPECT_EQ(TextOf("Popup_GameResult_Fallen/Damages/Name#1"), "Mina");
  EXPECT_EQ(Owned(moonstone) - stones, 2) << "for the win";
  EXPECT_EQ(Owned(claySeal) - seals, 2) << "for the second place";
}

TEST(Modes, TheAltarsResultIsSeenAlsoWhenItsFirstHasLeft) {
  Session game({.as = "veteran"});
  Company mina("Mina", "veteran");
  FightAtTheAltar(mina);
  mina.GoTo(MapIDs::LOBBY);
  WinRun();
  Node& result = Sees("Popup_GameResult_Fallen");
  Pass(1);
  EXPECT_EQ(result.opacity, 1);
}

TEST(Modes, TheAltarsResultIsSeenBeforeALateRankingAndThenWithIt) {
  Session game({.as = "veteran"});
  Company mina("Mina", "veteran");
  FightAtTheAltar(mina);
  EdgeRoom& room = MyServerRoom();
  room.run->Win();
  auto rank = [&](uint32_t mine, uint32_t hers) {
    room.GameOf(MyPlayer::Get()->ID()).set_kills(mine);
    room.GameOf(mina.ID()).set_kills(hers);
    room.UpdateRoom();
  };
  rank(0, 0);
  Node& result = Sees("Popup_GameResult_Fallen");
  Pass(7);
  EXPECT_EQ(result.opacity, 1);
  EXPECT_EQ(TextOf("Popup_GameResult_Fallen/Damages/Rank#1"), "-");
  rank(2, 1);
  Sees("Popup_GameResult_Fallen/First");
  EXPECT_EQ(CountShown("Popup_GameResult_Fallen/SpecialRewardsFailed"), 0);
  TapOn("Popup_GameResult_Fallen/Town");
  ArrivesIn(MapIDs::LOBBY);
}

TEST(Modes, WhoFallsAloneAtTheAltarIsSentToTown) {
  Session game({.as = "veteran"});
  RecordOf(MyAccount(), ItemIDs::WORLD_UNLOCK_0 + 1).set_param1(NumberOf(Period::WEEK));
  FillAltar();
  SkipTime(31);
  GoTo(altarRaid);
  WaitForState(RoomState::PLAYING);
  EdgeRoom& room = MyServerRoom();
  EdgeUnit& me = *room.Players().at(0)->unit;
  me.record->set_dead(true);
  room.UpdateUnit(me);
  room.run->HandleDeath(*room.Monsters().at(0), me);
  Sees("Popup_PlayerDead/~In Caravan Rest");
}

TEST(Modes, TheOldYearCannotBeMetBetweenItsHours) {
  Session game({.as = "veteran"});
  SkipTime(3 * oneHour);
  OpenLink("Popup_JoinYearOneBossRoom:2100800");
  Sees("Popup_JoinYearOneBossRoom/Blocked");
  EXPECT_THROW(TheServers().rooms.Open(oldYear).run->Admit(*MyServerRoom().Players()[0]), Refusal);
  SkipTime(oneHour);
  SeesNoMore("Popup_JoinYearOneBossRoom/Blocked");
  SkipTime(2 * oneHour);
  Sees("Popup_JoinYearOneBossRoom/Blocked");
}

TEST(Modes, ARefusedPurchaseIsToldOnce) {
  Session game({.as = "veteran"});
  auto refuses = [](const char* button) {
    RefuseNext(network::BuyCashItem());
    TapOn(button);
    EXPECT_EQ(CountShown("Popup_Alert/~Not now."), 1) << button;
    TapOn("Popup_Alert/OK");
    SeesNoMore("Popup_Alert");
  };
  OpenLink("Popup_Conquest_Skills");
  refuses("Popup_Conquest_Skills/Skill");
  OpenLink("Popup_JoinTimeLimitedRoom:2100600");
  TapOn("Popup_JoinTimeLimitedRoom/Extend");
  refuses("Popup_Alert/YesBuy");
}

TEST(Modes, TheOldYearsGradeIsTheFirstThatIsNotReached) {
  Session game;
  std::vector<int> goals = IDsOf(ResourceManager::Get().GetAchievementsByTag(Tag::ACH_RAID_GLOBAL_DAMAGE));
  std::ranges::sort(goals);
  OpenLink("Popup_JoinYearOneBossRoom:2100800");
  Sees("Popup_JoinYearOneBossRoom/~Grade 1");
  AchievementOf(MyAccount(), goals[0]).set_state(GoalState::GOT_REWARD);
  Sees("Popup_JoinYearOneBossRoom/~Grade 2");
}

TEST(Modes, ScreensThatWaitForDataCloseWhenItIsLost) {
  Session game({.as = "veteran"});
  LoseNextReply(network::GetMapInfo());
  OpenLink("Popup_JoinYearOneBossRoom:2100800");
  Pass(replyTimeOut);
  SeesNoMore("Popup_JoinYearOneBossRoom");
}

TEST(Modes, PlayWakesAfterARefusedRoom) {
  Session game({.as = "veteran"});
  OpenLink("Popup_JoinTimeLimitedRoom2:2100610");
  RefuseNext(network::CreateRoom());
  TapOn("Popup_JoinTimeLimitedRoom2/Play");
  TapOn("Popup_Alert/OK");
  TapOn("Popup_JoinTimeLimitedRoom2/Play");
  ArrivesIn(coinPit);
}

TEST(Modes, ASwitchOfTheTrainingGroundStaysWhereItWasPut) {
  Session game({.map = 2100900});
  const CustomToggle& immortal = *Sees("Immortal").Get<CustomToggle>();
  Pass(1);
  PushTap(immortal.node->GlobalRect().Center());
  std::string seen;
  for (int frame = 0; frame < 30; frame++, Pass(0.017)) seen += immortal.IsOn() ? "on " : "off ";
  EXPECT_THAT(seen, testing::MatchesRegex("(off )*(on )+"));
}

}  // namespace
