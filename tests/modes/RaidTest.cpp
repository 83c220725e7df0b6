#include "core/ItemIDs.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/input/PushInput.h"
#include "features/social/players/Players.h"
#include "game/autoplay/Company.h"
#include "game/autoplay/SocialSteps.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "modes/hud/ModeManagerBase.h"
#include "modes/join/JoinRules.h"
#include "modes/join/Popup_Raid_BuyTicket.h"
#include "modes/results/ResultScreen.h"
#include "modes/results/ScoreView.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "server/Players.h"
#include "server/edge/Fight.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Levels.h"
#include "server/model/Maps.h"
#include "server/world/clan/Clans.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "tests/Playing.h"
#include "world/GameContainer.h"
#include "world/Room.h"

namespace {

constexpr int rankedRaid = 2001071, roomOfMasks = 30001;
const std::string fire = "Popup_JoinFireGodRoom", result = "Popup_GameResult_Coop";

void SpendAll(int ticket) { Give(ticket, -Owned(ticket)); }

// As a monster's blow would
void Fall(EdgeRoom& room, EdgePlayer& player) {
  player.unit->record->set_dead(true);
  room.run->HandleDeath(*room.Monsters().at(0), *player.unit);
}

TEST(Raid, PlayTimeIsRounded) {
  EXPECT_EQ(GetPlayTimeText(59.99f), "60s");
  EXPECT_EQ(GetPlayTimeText(61.7f), "1m 2s");
  EXPECT_EQ(GetPlayTimeText(125.254f), "2m 5s");
  ResourceMap map;
  EXPECT_EQ(GetExactPlayTimeText(61.75f, map), "1m 1.75s");
  EXPECT_EQ(GetExactPlayTimeText(75.67f, map), "1m 15.67s");
  map.rankingID = 1;
  EXPECT_EQ(GetExactPlayTimeText(61.75f, map), "1m 1s") << "as its board counts";
}

TEST(Raid, AClosedRoomIsRefusedInTheWordsOfItsScreen) {
  Session game({.as = "beginner"});
  OpenLink(fire + ":2001010");
  EXPECT_EQ(TextOf(fire + "/Blocked"), "Needs level 5");
  EXPECT_TRUE(IsSwitchedOff(fire + "/Play"));
  network::JoinRoom request;
  request.set_map_id(kilnLord);
  EXPECT_EQ(Company("Mina").edge.Ask(request).message(), "Needs level 5");
}

TEST(Raid, PlayWakesAfterARefusalAndTheDifficultyIsKept) {
  Session game;
  OpenLink(fire + ":2001010");
  TapOn(fire + "/DifficultyRight");
  RefuseNext(network::JoinRoom());
  TapOn(fire + "/Play");
  TapOn("Popup_Alert/OK");
  EXPECT_FALSE(IsSwitchedOff(fire + "/Play"));
  CloseScreens();
  OpenLink(fire + ":2001010");
  TapOn(fire + "/Play");
  ArrivesIn(kilnLord + 1);
  WinRun();
  EXPECT_EQ(TextOf(result + "/Town"), "To town");
  TapOn(result + "/Town");
  Sees(fire + "/Difficulty");
}

TEST(Raid, TicketsComeBackByDayOrWeek) {
  Session game;
  SpendAll(raidTicket);
  SpendAll(partyTicket);
  SkipTime(oneDay);
  Pass(2);
  EXPECT_EQ(Owned(raidTicket), 3);
  EXPECT_EQ(Owned(partyTicket), 0);
  SkipTime(4 * oneDay);
  Pass(2);
  EXPECT_EQ(Owned(partyTicket), 5);
}

TEST(Raid, TicketsAreAwaitedUntilTomorrowOrMonday) {
  using namespace std::chrono;
  Session game;
  const DateTime wednesday = sys_days(2026y / June / 17) + 12h;
  for (auto [ticket, day] : {std::pair(raidTicket, 18), {partyTicket, 22}})
    EXPECT_EQ(GetNextTicketReset(*ResourceItem::Get(ticket), wednesday), sys_days(2026y / June / day)) << day;
}

TEST(Raid, OnlyTicketsThatComeBackAreAwaitedAndSomeOfThemByTheHour) {
  constexpr int maskPass = 160001;
  Session game({.as = "veteran"});
  EXPECT_LE(GetNextTicketReset(*ResourceItem::Get(maskPass)), worldClock.ServerDateTime() + std::chrono::hours(4));
  OpenLink("Popup_JoinAbyssOfChaos");
  Sees("Popup_JoinAbyssOfChaos/TicketCount");
  EXPECT_EQ(CountShown("Popup_JoinAbyssOfChaos/TicketResetTimeLeft"), 0) << "of shards, which are won";
}

TEST(Raid, NoTicketsAreOfferedBeyondTheDaysLimit) {
  Session game;
  SpendAll(raidTicket);
  OpenLink(fire + ":2001010");
  EXPECT_EQ(TextOf(fire + "/TicketCount"), std::to_string(ResourceItem::Get(raidTicket)->cashPrice)) << "rubies";
  CloseScreens();
  OpenLink("Popup_Raid_BuyTicket:160003");
  RefuseNext(network::BuyCashItem());
  TapOn("Popup_Raid_BuyTicket/OK");
  Sees("Popup_Alert/~Not now.");
  CloseScreens();
  OpenLink("Popup_Raid_BuyTicket:160003");
  TapOn("Popup_Raid_BuyTicket/Most");
  TapOn("Popup_Raid_BuyTicket/OK");
  EXPECT_EQ(Owned(raidTicket), 3);
  CloseScreens();
  OpenLink("Popup_Raid_BuyTicket:160003");
  EXPECT_TRUE(IsSwitchedOff("Popup_Raid_BuyTicket/OK"));
}

TEST(Raid, WhoSkipsForRubiesGetsAllRuns) {
  Session game;
  SpendAll(raidTicket);
  KeepBestResult(MyAccount(), *ResourceMap::Get(kilnLord), 100);
  Pass(1);
  OpenLink("Popup_RaidSkip:" + std::to_string(kilnLord));
  TapOn("Popup_RaidSkip/More");
  TapOn("Popup_RaidSkip/Play");
  TapOn("Popup_Alert/YesBuy");
  Pass(2);
  EXPECT_EQ(Owned(raidTicket), 0) << "bought, and not played for";
}

TEST(Raid, TheTicketAlertWaitsAndShowsARefusal) {
  Session game;
  ResourceItem ticket;
  ticket.id = raidTicket;
  ticket.cashPrice = 30;
  ticket.rozurPrice = 2;  // which is no time to answer in
  ticket.dailyLimit = 1;  // so that the alert stands for the screen
  std::optional<bool> hasBought;
  GameManager::Get().ShowPopup<Popup_Raid_BuyTicket>()->Initialize(ticket,
                                                                   {nullptr, [&](bool has) { hasBought = has; }});
  Pass(5);
  RefuseNext(network::BuyCashItem());
  TapOn("Popup_Alert/YesBuy");
  Sees("Popup_Alert/~Not now.");
  EXPECT_EQ(hasBought, false);
}

TEST(Raid, AgainIsArmedOnlyByAPurchase) {
  Session game;
  GoTo(kilnLord);
  WinRun();
  SpendAll(raidTicket);
  const int joins = CountSent(network::JoinRoom());
  TapOn(result + "/Again");
  RefuseNext(network::BuyCashItem());
  TapOn("Popup_Alert/YesBuy");
  TapOn("Popup_Alert/OK");
  Pass(2);
  EXPECT_EQ(CountShown("Popup_Alert"), 0);
  EXPECT_EQ(CountSent(network::JoinRoom()), joins);

  TapOn(result + "/Again");
  TapOn("Popup_Alert/YesBuy");
  WaitForState(RoomState::PLAYING);
  EXPECT_EQ(Owned(raidTicket), 0);
}

TEST(Raid, EachRunCelebratesOnlyItsOwnRise) {
  Session game;
  const auto win = [] {
    WaitForState(RoomState::IDLE);
    TapOn("Panel_ModeManagerCommon/StartGame");
    WaitForState(RoomState::PLAYING);
    Pass(0.5);  // until the rank before it is known
    WinRun();
  };
  GoTo(rankedRaid);
  win();
  Sees(result + "/RankBlock/New");
  TapOn(result + "/Again");
  win();
  Sees(result + "/RankBlock/~Rank 1");
  EXPECT_EQ(CountShown(result + "/RankBlock/New"), 0);
  TapOn(result + "/Town");
  ArrivesIn(MapIDs::LOBBY);
}

TEST(Raid, OnesOwnShareStandsAboveALargerOne) {
  Session game;
  Company mina("Mina", "veteran");
  mina.GoTo(stormDrummer);
  GoTo(stormDrummer);
  mina.edge.Send(network::StartGame());
  WaitForState(RoomState::PLAYING);
  EdgeRoom& room = MyServerRoom();
  for (EdgePlayer* player : room.Players())
    room.GameOf(*player).set_damage(&player->Me() == &mina.account ? 9'000'000 : 10);
  WinRun();
  EXPECT_EQ(TextOf(result + "/Damages/Name#1"), "Wick");
}

TEST(Raid, AFailedReturnOpensNothingLater) {
  Session game;
  GoTo(kilnLord);
  WinRun();
  RefuseNext(network::JoinRoom());
  TapOn(result + "/Town");
  TapOn("Popup_Alert/OK");
  Give(raidTicket, 1);
  Pass(1);
  EXPECT_FALSE(IsSwitchedOff(result + "/Again"));
  GoTo(MapIDs::LOBBY);
  Pass(1);
  EXPECT_EQ(CountShown(fire), 0);
}

TEST(Raid, ASkipThatWasRefusedIsNotPaidWithRubiesAgain) {
  Session game;
  SpendAll(partyTicket);
  const int64_t rubies = Owned(ItemIDs::RUBY), seals = Owned(worldSeal);
  OpenLink("Popup_RaidSkip:2001041");
  TapOn("Popup_RaidSkip/Play");
  RefuseNext(network::UseCashItem());
  TapOn("Popup_Alert/YesBuy");
  TapOn("Popup_Alert/OK");
  EXPECT_EQ(Owned(ItemIDs::RUBY), rubies - 50);
  TapOn("Popup_RaidSkip/Play");
  EXPECT_EQ(CountSent(network::BuyCashItem()), 1);
  EXPECT_EQ(Owned(partyTicket), 0);
  EXPECT_EQ(Owned(worldSeal), seals + 2);

  network::UseCashItem uncleared;
  uncleared.set_item_data_id(raidTicket);
  uncleared.set_param1(kilnLord);
  EXPECT_EQ(Ask(uncleared).status(), StatusCode::CANNOT_DO_NOW);
}

TEST(Raid, ASkipBuysOnlyTheTicketsThatAreMissing) {
  Session game;
  int& each = const_cast<ResourceMap*>(ResourceMap::Get(stormDrummer))->requiredTicketCnt;
  const int before = std::exchange(each, 3);
  Give(partyTicket, 1 - Owned(partyTicket));
  const int64_t rubies = Owned(ItemIDs::RUBY);
  OpenLink("Popup_RaidSkip:2001041");
  EXPECT_EQ(TextOf("Popup_RaidSkip/Play/Amount"), "100");
  TapOn("Popup_RaidSkip/Play");
  RefuseNext(network::UseCashItem());  // which would bring rubies too
  TapOn("Popup_Alert/YesBuy");
  TapOn("Popup_Alert/OK");
  EXPECT_EQ(std::pair(Owned(partyTicket), Owned(ItemIDs::RUBY)), std::pair(int64_t(3), rubies - 100));
  each = before;
}

TEST(Raid, ASkipRepeatsTheBestRunAndOpensNothingThatWasNotWon) {
  Session game({.as = "beginner"});
  const ResourceMap &drummer = *ResourceMap::Get(stormDrummer), &runner = *ResourceMap::Get(ridgeRunner);
  RaiseTo(MyAccount(), drummer.level);
  Give(raidTicket, 5);
  KeepBestResult(MyAccount(), drummer, 9);  // which has earned nothing
  OpenLink("Popup_RaidSkip:" + std::to_string(stormDrummer));
  EXPECT_TRUE(IsSwitchedOff("Popup_RaidSkip/Play"));
  CloseScreens();

  const auto skip = [] {
    OpenLink("Popup_RaidSkip:" + std::to_string(ridgeRunner));
    TapOn("Popup_RaidSkip/Play");
    Sees("Popup_GotItems_Simple");
    CloseScreens();
  };
  const int64_t coins = Owned(ItemIDs::COIN), seals = Owned(worldSeal);  // only the last wave brings these
  KeepBestResult(MyAccount(), runner, 1);
  skip();
  EXPECT_GT(Owned(ItemIDs::COIN), coins);
  EXPECT_EQ(Owned(worldSeal), seals);
  EXPECT_FALSE(HasAchieved(MyAccount(), ridgeRunner));
  KeepBestResult(MyAccount(), runner, runner.maxWave);
  skip();
  EXPECT_TRUE(HasAchieved(MyAccount(), ridgeRunner));
}

int won = 0;
const DeedListeners listeners{{Tag::ACH_WIN, [](Account&, const Deed& deed) { won += int(deed.count); }}};

TEST(Raid, ASkipCountsAsWonInEachRoom) {
  Session game;
  int rooms = 0;
  for (const ResourceMap* map : ResourceManager::Get().Maps()) {
    if (map->ticket == 0 || map->requiredTicketCnt < 1 || map->type == MapType::MOONLIGHT) continue;
    KeepBestResult(MyAccount(), *map, MostOn(*map));
    Give(map->ticket, map->requiredTicketCnt);
    network::UseCashItem skip;
    skip.set_item_data_id(map->ticket);
    skip.set_param1(map->id);
    skip.set_cnt(map->requiredTicketCnt);
    won = 0;
    if (Ask(skip).status() != StatusCode::SUCCESS) continue;
    EXPECT_EQ(won, 1) << map->id << " " << map->name;
    rooms++;
  }
  EXPECT_GT(rooms, 20);
}

TEST(Raid, ASkipNamesARoomThatHasNoDifficulties) {
  Session game;
  const ResourceMap& masks = *ResourceMap::Get(roomOfMasks);
  KeepBestResult(MyAccount(), masks, masks.maxWave);
  OpenLink("Popup_RaidSkip:" + std::to_string(masks.id));
  EXPECT_EQ(TextOf("Popup_RaidSkip/Difficulty"), "Room of Masks: your best is wave 5");
}

TEST(Raid, TheNextPlayerBecomesMasterAndNobodyEntersLate) {
  Session game;
  Company mina("Mina", "veteran"), late("Late", "veteran");
  mina.GoTo(stormDrummer);
  GoTo(stormDrummer);
  EXPECT_EQ(CountShown("Panel_ModeManagerCommon/StartGame"), 0);
  mina.GoTo(MapIDs::LOBBY);
  LoseNextReply(network::EditRoom());
  TapOn("Panel_ModeManagerCommon/Public");
  Pass(replyTimeOut);
  EXPECT_TRUE(MyServerRoom().record->is_private());
  CloseScreens();
  TapOn("Panel_ModeManagerCommon/Public");
  TapOn("Panel_ModeManagerCommon/StartGame");
  WaitForState(RoomState::PLAYING);
  network::JoinRoom request;
  request.set_id(MyServerRoom().record->id());
  EXPECT_EQ(late.edge.Ask(request).status(), StatusCode::GAME_ALREADY_STARTED);
  EXPECT_EQ(CountOf(mina.account, partyTicket), 5);
  EXPECT_EQ(Owned(partyTicket), 4);
}

TEST(Raid, WhoIsSentOutIsToldWhy) {
  Session game;
  Company mina("Mina", "veteran");
  mina.GoTo(stormDrummer);
  GoTo(stormDrummer);
  mina.edge.Ask(About<network::KickRoomPlayer>(MyPlayer::Get()->ID()));
  Sees("Popup_Alert/~sent you back");
  ArrivesIn(MapIDs::LOBBY);

  GoTo(stormDrummer);
  SpendAll(partyTicket);
  mina.edge.Send(network::StartGame());
  Sees("Popup_CenterLabel/~too few tickets");
  EXPECT_EQ(Room::Get()->State(), RoomState::IDLE);
}

TEST(Raid, WhoeverIsThereIsInTheNextGame) {
  Session game;
  Company mina("Mina", "veteran");
  mina.GoTo(stormDrummer);
  GoTo(stormDrummer);
  OpenLink("Popup_Inventory");
  mina.edge.Send(network::StartGame());
  WaitForState(RoomState::PLAYING);
  CloseScreens();
  TapOn("Panel_ModeManagerCommon/Exit");
  Sees("Popup_Alert/~only what you've reached");

  WinRun();
  Sees(result + "/Win");
  SeesNoMore("Popup_Alert");
  WaitForState(RoomState::IDLE);
  EdgeClient::Get().Close();
  SeesNoMore(result);
  Sees(result + "/Win");
  Pass(1);
  EXPECT_EQ(CountShown(result), 1);
  EXPECT_FALSE(IsSwitchedOff(result + "/Again"));
  TapOn(result + "/Again");
  SeesNoMore(result);
  EXPECT_EQ(Room::Get()->State(), RoomState::IDLE) << "the master starts";
  EXPECT_EQ(Owned(partyTicket), 4);
  mina.edge.Send(network::StartGame());
  WinRun();
  Sees(result + "/Win");
  EXPECT_EQ(Owned(partyTicket), 3);

  WaitForState(RoomState::IDLE);
  mina.edge.Send(network::StartGame());
  WinRun();
  Pass(0.5);
  EXPECT_EQ(CountShown(result), 1) << "none below that was not read";
}

TEST(Raid, TheBackKeyLeadsFromAResultToTownWhenNobodyPlaysAgain) {
  Session game;
  GoTo(kilnLord);
  WinRun();
  Sees(result + "/Win");
  PressBack();
  ArrivesIn(MapIDs::LOBBY);
}

// Whatever is open when the fight begins, or can be opened while it is on
TEST(Raid, EachWayOutOfAPaidFightAsksFirst) {
  Session game;
  Company mina("Mina");
  Befriend(mina);
  mina.GoTo(reedBank);
  auto invitation = About<network::InviteFriend>(MyPlayer::Get()->ID());
  invitation.set_room_id(TheServers().rooms.FindPlayer(mina.ID())->room->record->id());
  GoTo(kilnLord);
  EXPECT_EQ(mina.world.Ask(invitation).status(), StatusCode::SUCCESS);
  Sees("Popup_GotInvite/Accept");
  WaitForState(RoomState::PLAYING);
  MyServerRoom().run->RemoveMonsters();  // or the fight would soon be over

  const std::vector<std::pair<const char*, std::function<void()>>> ways = {
      {"an invitation", [] { TapOn("Popup_GotInvite/Accept"); }},
      {"a friend's menu", [&] { FollowPlayer(mina.ID(), 0); }},
      {"another door",
       [] {
         OpenLink("Popup_JoinWindGodRoom:2001030");
         TapOn("Popup_JoinWindGodRoom/Play");
       }},
      {"a field", [] { QuickMove::JoinRoom(*ResourceMap::Get(reedBank)); }},
      {"a town", [] { QuickMove::JoinRoom(*ResourceMap::Get(MapIDs::LOBBY), {.isForce = true}); }},
      {"the way to town", [] { QuickMove::JoinTown(); }},
      {"one of its rooms", [] { QuickMove::JoinRoom(*ResourceMap::Get(reedBank), {.id = 1}); }},
      {"the exit", [] { TapOn("Panel_ModeManagerCommon/Exit"); }},
  };
  for (auto& [name, take] : ways) {
    SCOPED_TRACE(name);
    take();
    Sees("Popup_Alert/~A ticket that was used is gone");
    TapOn("Popup_Alert/No");
    CloseScreens();
    EXPECT_FALSE(QuickMove::IsLoading());
  }
  constexpr int otherServer = 99;
  FollowPlayer(mina.ID(), otherServer);
  Sees("Popup_Alert/~only in town");
  CloseScreens();
  EXPECT_EQ(playState.map->id, kilnLord);
  QuickMove::JoinRoom(*ResourceMap::Get(reedBank));
  TapOn("Popup_Alert/Yes");
  ArrivesIn(reedBank);

  GoTo(kilnLord);
  WinRun();
  QuickMove::JoinRoom(*ResourceMap::Get(reedBank));  // there is nothing left to give up
  ArrivesIn(reedBank);
}

TEST(Raid, AMapsOwnSceneLeadsOutOfItWithoutAQuestion) {
  constexpr int cloudGate = 2000300;
  Session game;
  GoTo(kilnLord);
  WaitForState(RoomState::PLAYING);
  GameContainer::Get()->RunScene(*ResourceMap::Get(cloudGate)->scenes.Find(RoomState::ENDED));
  ArrivesIn(MapIDs::LOBBY);
}

TEST(Raid, WhoseFieldCannotBeLoadedReturnsToTownWithoutAQuestion) {
  Session game;
  GoTo(kilnLord);
  WaitForState(RoomState::PLAYING);
  AllowError("the tables have no such map");
  network::WelcomeField welcome;
  welcome.mutable_field()->set_data_id(987654);
  TheServers().rooms.FindPlayer(MyPlayer::Get()->ID())->Send(welcome);
  TapOn("Popup_Alert/OK");
  ArrivesIn(MapIDs::LOBBY);
}

TEST(Raid, IsOverForWhoHasLeftThoughTheReplyWasLost) {
  Session game;
  GoTo(kilnLord);
  WaitForState(RoomState::PLAYING);
  MyServerRoom().run->RemoveMonsters();
  LoseNextReply(network::JoinRoom());
  QuickMove::JoinTown({.asksFirst = false});
  ArrivesIn(MapIDs::LOBBY);
  WaitFor("the town's room", [] { return Room::Get() && Room::Get()->TRoom().map_id() == MapIDs::LOBBY; });
  ArrivesIn(MapIDs::LOBBY);
}

TEST(Raid, WhoStaysForAnotherGameMayLeaveWhenNoneComes) {
  Session game;
  GoTo(stormDrummer);
  MyServerRoom().run->playsAgain = false;
  TapOn("Panel_ModeManagerCommon/StartGame");
  WinRun();
  Sees(result + "/Win");
  EXPECT_EQ(CountShown("Panel_ModeManagerCommon/Exit"), 0);
  TapOn(result + "/Again");
  Pass(5);
  EXPECT_EQ(Room::Get()->State(), RoomState::ENDED);
  TapOn("Panel_ModeManagerCommon/Exit");
  TapOn("Popup_Alert/Yes");
  ArrivesIn(MapIDs::LOBBY);
}

TEST(Raid, AResultListsWhatTheMapCounts) {
  using enum Tag;
  network::TPlayerGame game;
  game.set_score(3);
  game.set_kills(4);
  game.set_damage(5);
  const struct {
    std::vector<Tag> tags;
    std::string title, text;
    bool hasListWithoutDamage = false;
  } cases[] = {{{}, "Total damage", ""},
               {{GAME_RESULT_DAMAGE_RATIO}, "Contribution", ""},
               {{GAME_RESULT_DAMAGE_RATIO, GAME_RESULT_DAMAGE_TEXT}, "Contribution", "5K"},
               {{GAME_RESULT_SHOW_KILL_COUNT, GAME_RESULT_DAMAGE_TEXT}, "Defeated", "4 defeated", true},
               {{GAME_RESULT_SHOW_KILL_COUNT, GAME_RESULT_SHOW_SCORE}, "Scores", "3 points", true}};
  Session words;
  for (auto& one : cases) {
    ResourceMap map;
    map.type = MapType::RAID_GOD;
    map.tags.assign(one.tags.begin(), one.tags.end());
    const ScoreView view{map};
    EXPECT_EQ(view.Title(), one.title);
    EXPECT_EQ(view.TextOf(game), one.text);
    EXPECT_EQ(view.HasList(0), one.hasListWithoutDamage) << one.title;
    EXPECT_TRUE(view.HasList(1));
  }
}

TEST(Raid, IsLostWhenTheRespawnsAreUsedUp) {
  Session game;
  GoTo(stormDrummer);
  TapOn("Panel_ModeManagerCommon/StartGame");
  WaitForState(RoomState::PLAYING);
  EdgeRoom& room = MyServerRoom();
  for (const char* left : {"1", "0"}) {
    Fall(room, *room.Players()[0]);
    Sees(std::string("Panel_ModeManagerCommon/Respawn/~") + left);
    room.UpdateUnit(*room.Players()[0]->unit);
    TapOn("Popup_PlayerDead/Leave");
    Sees("Popup_Alert/~Go back to town");
    WaitFor("the respawn", [&] { return !room.Players()[0]->unit->record->dead(); });
    SeesNoMore("Popup_Alert");
  }
  Fall(room, *room.Players()[0]);
  Sees(result + "/Lose");

  GoTo(kilnLord);  // where there are none
  WaitForState(RoomState::PLAYING);
  Fall(MyServerRoom(), *MyServerRoom().Players()[0]);
  Sees(result + "/Lose");
  EXPECT_EQ(BestOf(MyAccount(), *playState.map).reached, 0);
}

TEST(Raid, WhatIsGuardedIsAttackedAndItsEndIsADefeat) {
  constexpr int cellar = 2700011, hallOfLamps = 2700013;
  Session game({.as = "veteran+clanMaster"});
  AdvanceClan(MyAccount(), cellar, 3);
  GoTo(hallOfLamps);
  TapOn("Panel_ModeManagerCommon/StartGame");
  WaitForState(RoomState::PLAYING);
  EdgeRoom& room = MyServerRoom();
  EdgeUnit& lantern = *room.Guarded().at(0);
  WaitFor("a blow", [&] { return lantern.record->hp() < lantern.record->max_hp(); });
  StrikeDown(room, *room.Monsters().at(0), lantern);
  Sees(result + "/Lose");
}

TEST(Raid, APartyThatLosesIsPaidForItsDamage) {
  Session game;
  GoTo(stormDrummer);
  TapOn("Panel_ModeManagerCommon/StartGame");
  WaitForState(RoomState::PLAYING);
  EdgeRoom& room = MyServerRoom();
  room.run->HandleHit(*room.Players()[0]->unit, *room.Find(room.run->bossID), room.record->boss_max_hp() * 6 / 10);
  const int64_t coins = Owned(ItemIDs::COIN);
  SkipTime(120);
  EXPECT_EQ(TextOf(result + "/BossLeft/Bar"), "40%");
  Sees(result + "/Reward");
  EXPECT_EQ(Owned(ItemIDs::COIN), coins + 1080);
}

struct Watcher : ModeManagerBase {
  std::string heard;
  void OnRoomStatePlaying(Room&) override { heard += "playing "; }
  void OnHandleUrgent() override { heard += "urgent "; }
  void OnHandleTimeOut() override { heard += "over "; }
  void OnRoomStateEnded(Room&) override { heard += "ended"; }
};

TEST(ModeManager, HearsEachCountdownOnce) {
  Session game;
  GoTo(kilnLord);
  Watcher& watcher = *Scene()->Add("Watcher")->Add<Watcher>();
  watcher.SetActiveByResMap(*playState.map);
  WaitForState(RoomState::PLAYING);
  EdgeRoom& room = MyServerRoom();
  room.run->RemoveMonsters();
  auto standAtZero = [&](float timer) {  // paused, so that the server does not end it
    room.record->set_timer(timer);
    room.record->set_timer_paused_at(room.record->timer_until_at());
    room.record->set_score_sum(room.record->score_sum() + 1);
    Pass(0.5);
  };
  standAtZero(120);
  standAtZero(120);
  EXPECT_EQ(watcher.heard, "playing urgent over ");
  standAtZero(60);
  WinRun();
  EXPECT_EQ(watcher.heard, "playing urgent over urgent over ended");

  Watcher& late = *Scene()->Add("Late")->Add<Watcher>();
  late.SetActiveByResMap(*playState.map);
  EXPECT_EQ(late.heard, "ended") << "while its map was loading";
}

}  // namespace
