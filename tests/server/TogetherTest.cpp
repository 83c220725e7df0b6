// Three players in a room, each kind of room by each mishap: what everybody pays and gets, hears, and where they stand.
#include "RunFixture.h"
#include "net/messages/notices.pb.h"
#include "net/messages/social.pb.h"
#include "server/model/Goals.h"
#include "server/model/model.pb.h"
#include "server/world/clan/Clans.h"

using namespace network;

namespace {

constexpr int ticket = 2, ink = 3, horn = 4, blot = 1;

enum class Moment { Waiting, Countdown, Fight, Result };
enum class Mishap { Leaves, LosesTheLine, SignsInAgain, NeverReturns };

struct Together : RunFixture {
  struct Guest {
    std::string secret;
    Account* account;
    std::unique_ptr<Visitor> edge;
  };

  // Three of a clan, with tickets for more than one game
  void Meet(const std::string& maps) {
    StartWithMaps(R"(<Map ID="10" Type="DUNGEON" World="1"/>)" + maps,
                  {{"Items", R"(<Item ID="4" Type="TICKET"/>)"}});
    KeptClan& clan = FoundClan(Me(), {});
    clan.mutable_record()->set_exp(1'000'000);
    guests.clear();
    guests.push_back({"somebody", &Me(), std::move(edge)});
    for (std::string name : {"Noor", "Haru"}) {
      Account& account = servers->accounts.Create(name, 1);
      account.Player().mutable_public_()->set_name(name);
      Enrol(account, clan);
      guests.push_back({name, &account, EnterTown(name)});
    }
    for (Guest& one : guests) Give(*one.account, ticket, 3);
    Give(Me(), horn);
  }
  void GoIn() {
    ASSERT_EQ(guests[0].edge->Ask<JoinRoom::Result>(Make<CreateRoom>("map_id: 20")).status(), StatusCode::SUCCESS);
    for (int i : {1, 2}) {
      ASSERT_EQ(guests[i].edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20")).status(), StatusCode::SUCCESS);
    }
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
      default:
        one.edge.reset();
        Pass(5);
        if (mishap == Mishap::LosesTheLine) one.edge = EnterTown(one.secret);
    }
  }
  void Pass(double seconds) {
    for (double end = DeviceTime() + seconds; DeviceTime() < end;) {
      AdvanceClock(0.05);
      servers->Turn();
    }
  }

  // Everybody who is there hits the boss, and it falls.
  void Win(EdgeRoom& room) {
    while (room.run->bossID == 0 && !room.Monsters().empty())
      StrikeDown(room, room.Players()[0]->Unit(), *room.Monsters()[0]);
    EdgeUnit* boss = room.Find(room.run->bossID);
    ASSERT_TRUE(boss);
    for (EdgePlayer* player : room.Players()) room.run->HandleHit(player->Unit(), *boss, 1);
    StrikeDown(room, room.Players()[0]->Unit(), *boss);
    EXPECT_TRUE(room.run->HasWon());
  }

  std::vector<Guest> guests;
};

struct Kind {
  const char* name;
  const char* map;
  int won = 100;  // the reward group of a win
  bool startsByItself = false, needsOpener = false;
};

const Kind kinds[] = {
    {"a party's raid", R"(Type="RAID_GOD")"},
    {"a clan's conquest", R"(Type="CLAN" ClanvarID="4" ClanvarClearAmount="2")"},
    {"a clan's hunt", R"(Type="CLAN")"},
    {"a master's raid", R"(Type="CLAN" ClanTicket="4")", 100, false, true},
    {"the abyss", R"(Type="CHAOS" MonsterID="1" RequiredScore="1")", 2},
    {"the altar", R"(Type="FALLEN" World="1" ScoreThreshold="1")", 1, true},
};

struct Outcome {
  Mishap mishap;
  Moment moment;
  int paid, won;  // by the one to whom it happens
  bool stays;
  const char* hears = "";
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
};

TEST_F(Together, WhoFightsPaysAndABrokenLineCostsNothing) {
  for (const Kind& kind : kinds) {
    for (const Outcome& outcome : outcomes) {
      for (int who : {0, 1}) {
        SCOPED_TRACE(fmt::format("{}, mishap {} at {}, {}", kind.name, int(outcome.mishap), int(outcome.moment),
                                 who == 0 ? "who opened it" : "a guest"));
        StopClock(wednesday);
        Meet(fmt::format(R"(<Map ID="20" {} MaxPlayers="4" Ticket="2" RequiredTicketCnt="1" Timer="600" BossID="9">
          <AddItemGroup ID="{}" Win="true"> <AddItem ID="3"/> </AddItemGroup> </Map>)",
                         kind.map, kind.won));
        CountDeed(Me(), {Tag::ACH_DEFEAT_MONSTER, blot, 1, 10});
        StopClock(wednesday + 31);
        GoIn();
        EdgeRoom& room = PlayerOf(guests[0])->Room();
        auto happens = [&](Moment now) {
          if (outcome.moment == now) Undergo(outcome.mishap, guests[who]);
        };

        happens(Moment::Waiting);
        const Guest& other = guests[1 - who];
        if (!kind.startsByItself) PlayerOf(other)->Room().run->Start();
        Pass(kind.startsByItself ? 1.6 : 0.1);
        happens(Moment::Countdown);
        Pass(4);
        const bool isMissing = outcome.mishap == Mishap::Leaves || outcome.mishap == Mishap::NeverReturns;
        if (kind.needsOpener && who == 0 && isMissing && outcome.moment <= Moment::Countdown) {
          EXPECT_EQ(room.record->state(), RoomState::IDLE);
          EXPECT_EQ(PaidBy(other), 0) << "everybody stays, and nobody pays";
          continue;
        }
        ASSERT_TRUE(room.run->IsPlaying());
        happens(Moment::Fight);
        Win(room);
        Pass(3);
        happens(Moment::Result);

        EXPECT_EQ(std::pair(PaidBy(guests[who]), InkOf(guests[who])), std::pair(long(outcome.paid), long(outcome.won)));
        for (const Guest* one : {&other, &guests[2]}) {
          EXPECT_EQ(std::tuple(PaidBy(*one), InkOf(*one), PlaceOf(*one)), std::tuple(1, 1, 20));
        }
        if (outcome.mishap == Mishap::NeverReturns) {
          Pass(1);
          for (Guest& one : guests) {
            if (&one != &guests[who]) one.edge->Send(LeaveRoom());
          }
          AdvanceClock(601);
          Pass(0.1);
          guests[who].edge = EnterTown(guests[who].secret);
        }
        EXPECT_EQ(PlaceOf(guests[who]), outcome.stays ? 20 : townMapID);
        if (*outcome.hears) EXPECT_EQ(guests[who].edge->Await<Alert>().text(), outcome.hears);
      }
    }
  }
}

}  // namespace
