// Three players in a room, each kind of room by each mishap: what everybody pays and gets, hears, and where they stand.
#include "RunFixture.h"
#include "core/RoomMode.h"
#include "net/messages/clans.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/social.pb.h"
#include "server/model/Goals.h"
#include "server/model/Variables.h"
#include "server/model/model.pb.h"
#include "server/world/clan/Clans.h"

using namespace network;

namespace {

constexpr int ticket = 2, ink = 3, horn = 4, blot = 1;

enum class Moment { Waiting, Countdown, Fight, Result };
enum class Mishap { Leaves, LosesTheLine, SignsInAgain, NeverReturns, LeavesTheClan };

struct Kind {
  const char* name;
  const char* map;
  int won = 100;         // the reward group of a win
  bool isAltar = false;  // it starts by itself, and ranks also who has left
  bool needsOpener = false;

  bool IsOfClan() const { return std::string_view(map).find("CLAN") != std::string_view::npos; }
};

struct Outcome {
  Mishap mishap;
  Moment moment;
  int paid, won;  // by the one to whom it happens
  bool stays;
  const char* hears = "";
};

struct Together : RunFixture {
  struct Guest {
    std::string secret;
    Account* account;
    std::unique_ptr<Visitor> edge;
  };

  // Three of a clan
  void Meet(const std::string& maps, const std::string& items = "") {
    StartWithMaps(R"(<Map ID="10" Type="DUNGEON" World="1"/>)" + maps,
                  {{"Items", R"(<Item ID="4" Type="TICKET"/>)" + items}});
    KeptClan& clan = FoundClan(Me(), {});
    clan.mutable_record()->set_exp(1'000'000);
    guests.push_back({"somebody", &Me(), std::move(edge)});
    for (std::string name : {"Noor", "Haru"}) {
      Account& account = servers->accounts.Create(name, 1);
      account.Player().mutable_public_()->set_name(name);
      Enrol(account, clan);
      guests.push_back({name, &account, EnterTown(name)});
    }
  }
  // With three tickets each and nothing else, the first one with a horn
  void GoIn(int mapID) {
    for (Guest& one : guests) {
      for (int item : {ticket, ink, horn}) RecordOf(*one.account, item).set_count(item == ticket ? 3 : 0);
      one.account->Kept<TMailbox>().clear_mails();
    }
    Give(Me(), horn);
    const auto entered = guests[0].edge->Ask<JoinRoom::Result>(Make<CreateRoom>(fmt::format("map_id: {}", mapID)));
    ASSERT_EQ(entered.status(), StatusCode::SUCCESS) << entered.message();
    const auto join = Make<JoinRoom>(fmt::format("id: {}", entered.room().id()));
    for (int i : {1, 2}) ASSERT_EQ(guests[i].edge->Ask<JoinRoom::Result>(join).status(), StatusCode::SUCCESS);
  }

  EdgePlayer* PlayerOf(const Guest& one) { return servers->rooms.FindPlayer(one.account->Player().id()); }
  int PlaceOf(const Guest& one) { return PlayerOf(one)->Room().place.mapID; }
  int64_t PaidBy(const Guest& one) { return 3 - CountOf(*one.account, ticket); }
  int64_t InkOf(const Guest& one) {
    int64_t count = CountOf(*one.account, ink);
    for (const TMail& mail : one.account->Kept<TMailbox>().mails()) {
      if (mail.item().data_id() == ink) count += mail.item().count();
    }
    return count;
  }

  void Undergo(Mishap mishap, Guest& one) {
    switch (mishap) {
      case Mishap::Leaves:
        one.edge->Send(LeaveRoom());
        return Pass(0.1);
      case Mishap::SignsInAgain: {
        auto before = std::move(one.edge);
        one.edge = EnterTown(one.secret);
        return;
      }
      case Mishap::LeavesTheClan:
        Dismiss(*one.account);
        return Pass(0.2);
      default:
        one.edge.reset();
        Pass(5);
        if (mishap == Mishap::LosesTheLine) one.edge = EnterTown(one.secret);
    }
  }

  // Everybody hits the boss.
  void Fight(EdgeRoom& room) {
    while (room.run->bossID == 0) StrikeDown(room, room.Players()[0]->Unit(), *room.Monsters()[0]);
    for (EdgePlayer* player : room.Players()) {
      room.run->HandleHit(player->Unit(), *room.Find(room.run->bossID), 1);
    }
  }
  void Win(EdgeRoom& room) {
    StrikeDown(room, room.Players()[0]->Unit(), *room.Find(room.run->bossID));
    EXPECT_TRUE(room.run->HasWon());
  }

  void Play(const Kind& kind, int mapID, const Outcome& outcome, Guest& one, const Guest& other);
  void TryEverything(int mapID);

  std::vector<Guest> guests;
};

const Kind kinds[] = {
    {"a party's raid", R"(Type="RAID_GOD")"},
    {"a clan's conquest", R"(Type="CLAN" ClanvarID="4" ClanvarClearAmount="999")"},
    {"a clan's hunt", R"(Type="CLAN")"},
    {"a master's raid", R"(Type="CLAN" ClanTicket="4")", 100, false, true},
    {"the abyss", R"(Type="CHAOS" MonsterID="1" RequiredScore="1")"},
    {"the altar", R"(Type="FALLEN" World="1" ScoreThreshold="1")", 1, true},
};

const Outcome outcomes[] = {
    {Mishap::Leaves, Moment::Waiting, 0, 0, false},
    {Mishap::Leaves, Moment::Countdown, 0, 0, false},
    {Mishap::Leaves, Moment::Fight, 1, 0, false},
    {Mishap::Leaves, Moment::Result, 1, 1, false},
    {Mishap::LosesTheLine, Moment::Waiting, 1, 1, true},
    {Mishap::LosesTheLine, Moment::Countdown, 1, 1, true},
    {Mishap::LosesTheLine, Moment::Fight, 1, 1, true},
    {Mishap::LosesTheLine, Moment::Result, 1, 1, true},
    {Mishap::SignsInAgain, Moment::Waiting, 1, 1, true},
    {Mishap::SignsInAgain, Moment::Fight, 1, 1, true},
    {Mishap::NeverReturns, Moment::Waiting, 0, 0, false},
    {Mishap::NeverReturns, Moment::Countdown, 0, 0, false},
    {Mishap::NeverReturns, Moment::Fight, 1, 1, false, "SentOut_Earned"},
    {Mishap::NeverReturns, Moment::Result, 1, 1, false},
    {Mishap::LeavesTheClan, Moment::Waiting, 0, 0, false, "SentOut_LeftClan"},
    {Mishap::LeavesTheClan, Moment::Countdown, 0, 0, false, "SentOut_LeftClan"},
    {Mishap::LeavesTheClan, Moment::Fight, 1, 1, true},
};

void Together::Play(const Kind& kind, int mapID, const Outcome& outcome, Guest& one, const Guest& other) {
  CountDeed(Me(), {Tag::ACH_DEFEAT_MONSTER, blot, 1, 10});
  AdvanceClock(31);
  GoIn(mapID);
  if (HasFatalFailure()) return;
  EdgeRoom& room = PlayerOf(one)->Room();
  auto happens = [&](Moment now) {
    if (outcome.moment == now) Undergo(outcome.mishap, one);
  };
  happens(Moment::Waiting);
  if (!kind.isAltar) room.run->Start();
  Pass(kind.isAltar ? 1.6 : 0.1);
  happens(Moment::Countdown);
  Pass(4);
  const bool isMissing = !outcome.stays && outcome.moment <= Moment::Countdown;
  const bool isOpener = &one == &guests[0];
  if (kind.needsOpener && isOpener && !isMissing && outcome.moment == Moment::Countdown) {
    EXPECT_EQ(room.record->state(), RoomState::IDLE) << "they have waited for who brings the horn";
    room.run->Start();
    Pass(4);
  }
  if (kind.needsOpener && isOpener && isMissing) {
    EXPECT_EQ(room.record->state(), RoomState::IDLE) << "everybody stays";
    EXPECT_EQ(PaidBy(other), 0);
  } else {
    ASSERT_TRUE(room.run->IsPlaying());
    Fight(room);
    happens(Moment::Fight);
    Win(room);
    Pass(3);
    happens(Moment::Result);
    const bool isRanked = kind.isAltar && outcome.paid > 0;
    EXPECT_EQ(std::pair(PaidBy(one), InkOf(one)), std::pair(int64_t(outcome.paid), int64_t(isRanked || outcome.won)));
    EXPECT_EQ(std::tuple(PaidBy(other), InkOf(other), PlaceOf(other)), std::tuple(1, 1, mapID));
  }
  for (Guest& each : guests) {
    if (&each != &one) each.edge->Send(LeaveRoom());
  }
  if (outcome.mishap == Mishap::NeverReturns) {
    AdvanceClock(601);
    Pass(0.1);
    EXPECT_EQ(one.account->missed, outcome.hears);
    one.edge = EnterTown(one.secret);
  }
  EXPECT_EQ(PlaceOf(one), outcome.stays ? mapID : MapIDs::LOBBY);
  if (*outcome.hears) EXPECT_EQ(one.edge->Await<Alert>().text(), outcome.hears);
  if (outcome.stays) one.edge->Send(LeaveRoom());
  Pass(0.1);
  if (outcome.mishap == Mishap::LeavesTheClan)
    Enrol(*one.account, *ClanOf(*other.account), isOpener ? ClanRole::MASTER : ClanRole::NORMAL);
}

TEST_F(Together, WhoHasPaidIsToldOfTheEndAlsoWhenAnotherHoldsThePlaceForLonger) {
  Meet(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="4" Ticket="2" RequiredTicketCnt="1" BossID="9"/>)");
  GoIn(20);
  PlayerOf(guests[0])->Room().run->Start();
  Pass(4);
  for (Guest& one : guests) {
    one.edge.reset();
    Pass(5);
  }
  AdvanceClock(585);
  for (const Guest& one : guests) {
    Pass(5);
    EXPECT_EQ(one.account->missed, "SentOut_TooLate");
  }
}

TEST_F(Together, WhoFightsPaysAndABrokenLineCostsNothing) {
  std::string maps;
  for (int mapID = 20; const Kind& kind : kinds) {
    maps += fmt::format(R"(<Map ID="{}" {} MaxPlayers="4" Ticket="2" RequiredTicketCnt="1" Timer="600" BossID="9">
        <AddItemGroup ID="{}" Win="true"> <AddItem ID="3"/> </AddItemGroup> </Map>)",
                        mapID++, kind.map, kind.won);
  }
  Meet(maps);
  for (int mapID = 20; const Kind& kind : kinds) {
    for (const Outcome& outcome : outcomes) {
      if (outcome.mishap == Mishap::LeavesTheClan && !kind.IsOfClan()) continue;
      for (int who : {0, 1}) {
        SCOPED_TRACE(fmt::format("{}, mishap {} at {}, {}", kind.name, int(outcome.mishap), int(outcome.moment),
                                 who == 0 ? "who opened it" : "a guest"));
        Play(kind, mapID, outcome, guests[who], guests[1 - who]);
        if (HasFatalFailure()) return;
      }
    }
    mapID++;
  }
}

TEST_F(Together, AGameStandsStillWhileAllAreAwayAndTheFallenGetUpAgain) {
  Meet(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="4" Ticket="2" RequiredTicketCnt="1" RespawnCnt="9" BossID="9">
      <AddItemGroup ID="100"> <AddItem ID="3"/> </AddItemGroup> </Map>)");
  GoIn(20);
  EdgeRoom& room = PlayerOf(guests[0])->Room();
  room.run->Start();
  Pass(4);
  for (Guest& one : guests) StrikeDown(room, *room.Monsters()[0], PlayerOf(one)->Unit());
  for (Guest& one : guests) one.edge.reset();
  Pass(0.1);
  const double before = room.time;
  Pass(60);
  EXPECT_EQ(room.time, before);
  for (Guest& one : guests) one.edge = EnterTown(one.secret);
  Pass(6);
  EXPECT_FALSE(PlayerOf(guests[0])->Unit().record->dead());
  for (int i : {1, 2})
    EXPECT_GT(Distance(PlayerOf(guests[0])->Unit().position, PlayerOf(guests[i])->Unit().position), 2);
  Win(room);
  for (const Guest& one : guests) EXPECT_EQ(std::pair(PaidBy(one), InkOf(one)), std::pair(int64_t(1), int64_t(1)));
}

TEST_F(Together, AClansConquestCountsEachVictoryAndItsFestivalEachWinner) {
  Meet(R"(<Map ID="20" Type="CLAN" ClanvarID="20" ClanvarClearAmount="9" MaxPlayers="4" BossID="9"/>
          <Map ID="21" Type="CLAN" ClanvarID="21" MaxPlayers="4" BossID="9"/>)");
  for (auto [mapID, counted] : {std::pair(20, 1), {21, 3}}) {
    GoIn(mapID);
    EdgeRoom& room = PlayerOf(guests[0])->Room();
    room.run->Start();
    Pass(4);
    Win(room);
    EXPECT_EQ(GetVariable(servers->accounts, ClanIDOf(Me()), mapID), counted);
    for (Guest& one : guests) one.edge->Send(LeaveRoom());
    Pass(0.1);
  }
}

TEST_F(Together, AClansMastersShareItsHornsHoweverTheLeadGoesRound) {
  constexpr int call = 7;
  Meet(R"(<Map ID="20" Type="CLAN" ClanTicket="7" MaxPlayers="4" BossID="9"/>)",
       R"(<Item ID="7" Type="TICKET" Tags="CLAN_MASTER_ONLY,RESET_AT_MONDAY" MaxCount="2"/>)");
  Guest &first = guests[0], &second = guests[1];
  auto calls = [&](Guest& master) {
    const int status = master.edge->Ask<JoinRoom::Result>(Make<CreateRoom>("map_id: 20")).status();
    if (status != StatusCode::SUCCESS) return status;
    PlayerOf(master)->Room().run->Start();
    Pass(4);
    EXPECT_TRUE(PlayerOf(master)->Room().run->IsPlaying());
    master.edge->Send(LeaveRoom());
    Pass(0.1);
    return status;
  };
  EXPECT_EQ(calls(first), StatusCode::SUCCESS);
  Ask<SetClanRole>("player_id: {} role: {}", second.account->Player().id(), ClanRole::SUB_MASTER);
  EXPECT_EQ(Ask<GiveClan>("").status(), StatusCode::SUCCESS);
  EXPECT_EQ(CountOf(*second.account, call), 1);
  EXPECT_EQ(calls(second), StatusCode::SUCCESS);
  EXPECT_EQ(calls(second), StatusCode::NOT_ENOUGH_TICKET);
  AdvanceClock(7 * day);
  Restart();
  EXPECT_EQ(Count(call), 2);
}

TEST_F(Together, ARaidThatTheOldMasterHasOpenedIsBegunByTheNewOne) {
  Meet(R"(<Map ID="20" Type="CLAN" ClanTicket="7" MaxPlayers="4" BossID="9"/>)",
       R"(<Item ID="7" Type="TICKET" Tags="CLAN_MASTER_ONLY,RESET_AT_MONDAY" MaxCount="2"/>)");
  Guest &first = guests[0], &second = guests[1];
  const int64_t roomID = first.edge->Ask<JoinRoom::Result>(Make<CreateRoom>("map_id: 20")).room().id();
  second.edge->Ask<JoinRoom::Result>(Make<JoinRoom>(fmt::format("id: {}", roomID)));
  first.edge->Send(LeaveRoom());
  Pass(0.1);
  EdgeRoom& room = PlayerOf(second)->Room();
  for (bool leads : {false, true}) {
    if (leads) Ask<SetClanRole>("player_id: {} role: {}", second.account->Player().id(), ClanRole::SUB_MASTER);
    if (leads) Ask<GiveClan>("");
    room.run->Start();
    Pass(4);
    EXPECT_EQ(room.run->IsPlaying(), leads);
  }
}

TEST_F(Together, ARaidThatTheServersCutShortIsNoneOfTheClansWeek) {
  constexpr int call = 7;
  Meet(R"(<Map ID="20" Type="CLAN" ClanTicket="7" MaxPlayers="4" BossID="9"/>)",
       R"(<Item ID="7" Type="TICKET" Tags="CLAN_MASTER_ONLY,RESET_AT_MONDAY" MaxCount="2"/>)");
  edge = std::move(guests[0].edge);
  ASSERT_EQ(RunFixture::Play(20), StatusCode::SUCCESS);
  EXPECT_EQ(Count(call), 1);
  for (int start : {1, 2}) {
    edge.reset();
    Restart();
    edge = EnterTown();
    EXPECT_EQ(Count(call), 2) << start;
  }
  EXPECT_EQ(RunFixture::Play(20), StatusCode::SUCCESS);
}

TEST_F(Together, ABrokenLineTakesNobodysRevivalsAndLosesNoGame) {
  Meet(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="4" RespawnCnt="0,0,1" BossID="9"/>)");
  GoIn(20);
  EdgeRoom& room = PlayerOf(guests[0])->Room();
  room.run->Start();
  Pass(4);
  for (int i : {1, 2}) guests[i].edge.reset();
  Pass(0.2);
  EdgeUnit& left = PlayerOf(guests[0])->Unit();
  StrikeDown(room, *room.Monsters()[0], left);
  Pass(6);
  EXPECT_FALSE(left.record->dead());
  StrikeDown(room, *room.Monsters()[0], left);
  Pass(2);
  EXPECT_TRUE(room.run->IsPlaying()) << "the others may be back in a moment";
  Pass(10);
  EXPECT_FALSE(room.run->IsPlaying());
}

TEST_F(Together, ATicketSpentInTheCountdownStopsItForAllAndNobodyComesIntoAResult) {
  Meet(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="4" Ticket="2" RequiredTicketCnt="1" BossID="9"/>)");
  GoIn(20);
  EdgeRoom& room = PlayerOf(guests[0])->Room();
  RecordOf(*guests[2].account, ticket).set_count(1);
  guests[0].edge->Send(StartGame());
  Pass(1);
  RecordOf(*guests[2].account, ticket).set_count(0);
  Pass(4);
  EXPECT_EQ(room.record->state(), RoomState::IDLE);
  EXPECT_EQ(guests[1].edge->Await<SendCenterLabel>().text(), "Room_CannotPay_F");
  EXPECT_EQ(PaidBy(guests[0]) + PaidBy(guests[1]), 0);

  guests[2].edge->Send(LeaveRoom());
  Pass(0.1);
  room.run->Start();
  Pass(4);
  const auto join = Make<JoinRoom>(fmt::format("id: {}", room.record->id()));
  RecordOf(*guests[2].account, ticket).set_count(1);
  EXPECT_EQ(guests[2].edge->Ask<JoinRoom::Result>(join).message(), "Refusal_GameStarted");
  Win(room);
  EXPECT_EQ(guests[2].edge->Ask<JoinRoom::Result>(join).message(), "Refusal_GameEnded");
  Pass(6);
  EXPECT_EQ(guests[2].edge->Ask<JoinRoom::Result>(join).status(), StatusCode::SUCCESS);

  guests[0].edge->Send(StartGame());
  Pass(4);
  EXPECT_TRUE(room.run->IsPlaying());
  EXPECT_EQ(std::tuple(PaidBy(guests[0]), PaidBy(guests[1]), CountOf(*guests[2].account, ticket)), std::tuple(2, 2, 0));
}

TEST_F(Together, NoPlaceIsHeldForADeletedAccount) {
  Meet(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="4" BossID="9"/>)");
  GoIn(20);
  servers->accounts.Delete(*guests[1].account);
  for (int i : {1, 2}) guests[i].edge.reset();
  Pass(0.2);
  EXPECT_EQ(PlayerOf(guests[0])->Room().run->participants.size(), 2) << "the other one may come back";
}

TEST_F(Together, TheLastGameOfAnEventIsTheOneForWhichAllCameInTime) {
  Meet(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="4" Ticket="2" RequiredTicketCnt="1" BossID="9"/>)",
       R"(<Item ID="50" Type="NOTICE" PopupName="Popup_Join:20" UntilAt="2025-06-18 13:00"/>)");
  GoIn(20);
  EdgeRoom& room = PlayerOf(guests[0])->Room();
  AdvanceClock(3600);
  for (bool isFirst : {true, false}) {
    guests[0].edge->Send(StartGame());
    Pass(4);
    EXPECT_EQ(room.run->IsPlaying(), isFirst);
    if (isFirst) Win(room);
    Pass(8);
  }
  EXPECT_EQ(PaidBy(guests[0]), 1);
  EXPECT_EQ(guests[0].edge->Await<SendCenterLabel>().text(), "Event_NotRunning");
}

TEST_F(Together, AResultCountsTheDamageOfWhoComesBackToItOnce) {
  Meet(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="4" BossID="9"/>)");
  GoIn(20);
  EdgeRoom& room = PlayerOf(guests[0])->Room();
  room.run->Start();
  Pass(4);
  Fight(room);
  guests[1].edge.reset();
  Pass(0.1);
  Win(room);
  EXPECT_EQ(room.record->invalid_damage(), 1);
  guests[1].edge = EnterTown(guests[1].secret);
  EXPECT_EQ(room.record->invalid_damage(), 0);
}

// Three players do whatever comes to their minds.
void Together::TryEverything(int mapID) {
  constexpr int tickets = 5000, steps = 2500;
  for (Guest& one : guests) {
    RecordOf(*one.account, ink).set_count(0);
    one.account->Kept<TMailbox>().clear_mails();
  }
  for (Guest& one : guests) RecordOf(*one.account, ticket).set_count(tickets);
  SeededRandom luck(1);
  int games = 0;
  const auto join = Make<JoinRoom>(fmt::format("map_id: {}", mapID));
  const std::pair<const char*, std::function<void(Guest&)>> deeds[] = {
      {"comes", [&](Guest& one) { one.edge->Send(join); }},
      {"starts", [](Guest& one) { one.edge->Send(StartGame()); }},
      {"starts again", [](Guest& one) { one.edge->Send(StartGame()); }},
      {"leaves", [](Guest& one) { one.edge->Send(LeaveRoom()); }},
      {"loses the line", [](Guest& one) { one.edge.reset(); }},
      {"signs in again", [&](Guest& one) { auto before = std::exchange(one.edge, EnterTown(one.secret)); }},
      {"falls",
       [&](Guest& one) {
         EdgePlayer* player = PlayerOf(one);
         if (player && player->Room().run->IsPlaying()) StrikeDown(player->Room(), player->Unit(), player->Unit());
       }},
      {"wins",
       [&](Guest& one) {
         EdgePlayer* player = PlayerOf(one);
         if (player && player->Room().run->IsPlaying()) games++, player->Room().run->Win();
       }},
      {"waits", [&](Guest&) { Pass(3); }},
      {"waits for long",
       [&](Guest&) {  // but not while a game begins, which would be over before the first blow
         auto begins = [](EdgeRoom* room) { return room->record->state() == RoomState::FINAL_READY; };
         if (std::ranges::none_of(servers->rooms.On(mapID), begins)) AdvanceClock(130);
       }},
  };
  auto strike = [&] {  // who has reached nothing is paid nothing
    for (EdgeRoom* room : servers->rooms.On(mapID)) {
      if (!room->run->IsPlaying() || room->Players().empty()) continue;
      EdgeUnit& striker = room->Players()[0]->Unit();
      if (EdgeUnit* boss = room->Find(room->run->bossID))
        room->run->HandleHit(striker, *boss, boss->record->max_hp() / 10);
      else
        StrikeDown(*room, striker, *room->Monsters()[0]);
    }
  };
  for (int step = 0; step < steps; step++) {
    Guest& one = guests[size_t(luck.Next(3))];
    const auto& [name, deed] = deeds[luck.Next(std::size(deeds))];
    if (!one.edge) one.edge = EnterTown(one.secret);
    strike();
    deed(one);
    for (int i = 0; i < 5; i++) servers->Turn();  // heard before any time passes
    Pass(0.2);
    strike();
    for (const Guest& each : guests) {
      const int64_t paid = tickets - CountOf(*each.account, ticket);
      const bool isOwed = std::ranges::any_of(servers->rooms.On(mapID), [&](EdgeRoom* room) {
        const Participant* taking = room->run->Find(each.account->Player().id());
        return taking && taking->hasPaid;
      });
      ASSERT_EQ(paid, InkOf(each) + isOwed) << "step " << step << ", " << one.secret << " " << name;
    }
  }
  EXPECT_GT(games, 5);
}

TEST_F(Together, EachTicketBringsOneRewardWhateverHappens) {
  const char* rooms[] = {R"(Type="RAID_GOD")", R"(Type="CLAN" ClanvarID="4" ClanvarClearAmount="999")",
                         R"(Type="CLAN")", R"(Type="CHAOS" MonsterID="1" RequiredScore="1")"};
  std::string maps;
  for (int mapID = 20; const char* room : rooms) {
    maps += fmt::format(R"(<Map ID="{}" {} MaxPlayers="3" Ticket="2" RequiredTicketCnt="1" Timer="60" RespawnCnt="1"
        BossID="9"> <AddItemGroup ID="1"> <AddItem ID="3"/> </AddItemGroup> </Map>)",
                        mapID++, room);
  }
  Meet(maps);
  for (int mapID = 20; const char* room : rooms) {
    SCOPED_TRACE(room);
    TryEverything(mapID++);
    if (HasFatalFailure()) return;
    for (Guest& one : guests) {
      if (!one.edge) one.edge = EnterTown(one.secret);
      one.edge->Send(LeaveRoom());
    }
    Pass(1);
  }
}

TEST_F(Together, TheLastPlaceGoesToOneAndEachInvitationLeadsToItsRoom) {
  Meet(R"(<Map ID="20" Type="RAID_GOD" Mode="101" MaxPlayers="2" BossID="9"/>)");
  auto comes = [&](const Guest& one, int64_t roomID) {
    return one.edge->Ask<JoinRoom::Result>(Make<JoinRoom>(fmt::format("id: {}", roomID))).status();
  };
  auto opens = [&](const Guest& one) {
    return one.edge->Ask<JoinRoom::Result>(Make<CreateRoom>("map_id: 20")).room().id();
  };
  const int64_t first = opens(guests[1]);
  EXPECT_EQ(comes(guests[0], first), StatusCode::SUCCESS);
  EXPECT_EQ(comes(guests[2], first), StatusCode::ROOM_FULL);
  guests[0].edge.reset();
  Pass(1);
  EXPECT_EQ(comes(guests[2], first), StatusCode::ROOM_FULL) << "the place is held";
  const auto listed = guests[2].edge->Ask<GetRooms::Result>(Make<GetRooms>("map_id: 20")).rooms(0);
  EXPECT_EQ(std::pair(listed.players(), listed.master_player_name()), std::pair(2, guests[1].secret));
  guests[0].edge = EnterTown(guests[0].secret);
  guests[0].edge->Send(LeaveRoom());
  Pass(0.1);

  const int64_t second = opens(guests[2]);
  for (auto [host, roomID] : {std::pair(1, first), {2, second}}) {
    Visitor line(*servers, servers->options.worldPort);
    line.Ask<LoginResult>(Make<Login>(fmt::format("sns_id: '{}'", guests[size_t(host)].secret)));
    guests[size_t(host)].account->Player().mutable_public_()->set_allow_follow(false);  // but who is invited may
    const auto invitation = Make<InviteFriend>(fmt::format("player_id: {} room_id: {}", Me().Player().id(), roomID));
    EXPECT_EQ(line.Ask<InviteFriend::Result>(invitation).status(), StatusCode::SUCCESS);
  }
  guests[1].edge->Send(LeaveRoom());
  Pass(0.1);
  auto accepts = [&](const Guest& host) {
    const auto request = Make<FollowFriend>(fmt::format("player_id: {}", host.account->Player().id()));
    return guests[0].edge->Ask<FollowFriend::Result>(request).message();
  };
  EXPECT_EQ(accepts(guests[1]), "Refusal_HostHasLeft");
  EXPECT_EQ(accepts(guests[2]), "");
  EXPECT_EQ(PlaceOf(guests[0]), 20);
}

// Who is alone at the altar neither keeps it from beginning nor ends it for those who are still to come.
TEST_F(Together, TheAltarGoesItsWayWhateverTheFirstOneThereDoes) {
  Meet(R"(<Map ID="20" Type="FALLEN" World="1" ScoreThreshold="1" MaxPlayers="1" Timer="180" BossID="9"/>)");
  CountDeed(Me(), {Tag::ACH_DEFEAT_MONSTER, blot, 1, 10});
  AdvanceClock(31);
  Guest& first = guests[0];
  first.edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  EdgeRoom& room = PlayerOf(first)->Room();
  first.edge.reset();
  Pass(6);
  first.edge = EnterTown(first.secret);
  Pass(6);
  ASSERT_TRUE(room.run->IsPlaying());

  first.edge->Send(PlayerEndGame());
  Pass(0.1);
  EXPECT_TRUE(room.run->IsPlaying());
  EXPECT_EQ(PlaceOf(first), MapIDs::LOBBY);
  EXPECT_EQ(guests[1].edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20")).room().id(), room.record->id());
  guests[2].edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  Pass(6);
  for (int i : {1, 2}) guests[i].edge->Send(LeaveRoom());
  Pass(1);
  EXPECT_EQ(servers->rooms.On(20).size(), 2) << "each pays those who have left it when it ends";
}

TEST_F(Together, WhoComesBackWhenAnotherPlaceHasLapsedFindsTheClockWhereItStood) {
  Meet(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="4" Timer="100" BossID="9"/>)");
  GoIn(20);
  EdgeRoom& room = PlayerOf(guests[0])->Room();
  room.run->Start();
  Pass(4);
  for (int i : {2, 1, 0}) {
    guests[i].edge.reset();
    Pass(0.1);
    AdvanceClock(i == 0 ? 0 : 20);
  }
  AdvanceClock(570);
  Pass(0.1);
  ASSERT_EQ(room.run->participants.size(), 2);
  AdvanceClock(10);
  guests[0].edge = EnterTown(guests[0].secret);
  Pass(0.2);
  EXPECT_TRUE(room.run->IsPlaying());
}

TEST_F(Together, WhoKeepsTheOthersWaitingHandsTheStickOn) {
  Meet(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="4" BossID="9"/>)");
  GoIn(20);
  EdgeRoom& room = PlayerOf(guests[0])->Room();
  auto isMaster = [&](const Guest& one) { return room.record->master_player_id() == one.account->Player().id(); };
  Pass(40);
  EXPECT_TRUE(isMaster(guests[0]));
  Pass(6);
  EXPECT_TRUE(isMaster(guests[1]));
  guests[1].edge->Send(StartGame());
  Pass(4);
  Win(room);
  Pass(6);
  for (int i : {0, 2}) guests[size_t(i)].edge->Send(StartGame());  // refused, but they are still there
  Pass(46);
  EXPECT_TRUE(isMaster(guests[0]));
}

TEST_F(Together, TheMasterDecidesOnlyBeforeTheStart) {
  Meet(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="4" BossID="9"/>)");
  GoIn(20);
  EdgeRoom& room = PlayerOf(guests[0])->Room();
  auto sendAway = [&](const Guest& one) {
    const auto request = Make<KickRoomPlayer>(fmt::format("player_id: {}", one.account->Player().id()));
    return guests[0].edge->Ask<KickRoomPlayer::Result>(request).status();
  };
  EXPECT_EQ(sendAway(guests[2]), StatusCode::SUCCESS);
  room.run->Start();
  EXPECT_EQ(sendAway(guests[1]), StatusCode::GAME_ALREADY_STARTED);
  Pass(4);
  guests[0].edge->Send(PlayerEndGame());
  Pass(0.1);
  EXPECT_TRUE(room.run->IsPlaying());
  EXPECT_EQ(PlaceOf(guests[0]), MapIDs::LOBBY) << "who gives up leaves the others";
  EXPECT_EQ(std::pair(PlaceOf(guests[1]), PlaceOf(guests[2])), std::pair(20, int(MapIDs::LOBBY)));
}

}  // namespace
