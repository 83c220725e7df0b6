// Who wins against another player, and what that costs.
#include "RunFixture.h"
#include "data/ResourceMap.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/social.pb.h"
#include "server/edge/Buffs.h"
#include "server/edge/residents/Locals.h"
#include "server/model/Goals.h"
#include "server/world/ranking/Ladder.h"
#include "server/world/ranking/ranking.pb.h"
#include "server/world/social/acquaintances.pb.h"

using namespace network;
using namespace Constants::TeamTag;
using ItemIDs::TICKET_MAKGORA;

namespace {

struct Duels : RunFixture {
  int64_t IDOf(Account& one) { return one.Player().id(); }
  int Invite(Visitor& from, Account& rival) {
    return from.Ask<InviteMakgora::Result>(Make<InviteMakgora>(fmt::format("player_id: {}", IDOf(rival)))).status();
  }
  int Accept(Visitor& by, Account& challenger) {
    return by
        .Ask<AcceptInviteMakgora::Result>(
            Make<AcceptInviteMakgora>(fmt::format("player_id: {} accept: true", IDOf(challenger))))
        .status();
  }

  // Both stand in the yard, with some letters.
  void MeetInYard() {
    StartWithMaps(R"(<Map ID="20" Mode="1001" MaxPlayers="9" Timer="60"/>)",
                  {{"Items", R"(<Item ID="160006" Buyable="true" CashPrice="20"/>)"},
                   {"Achievements", R"(<Achievement ID="1" Tags="ACH_WIN"/>)"}});
    rival = &servers->accounts.Create("rival", 1);
    rival->Player().mutable_public_()->set_allow_invite(true);
    rivalsEdge = EnterTown("rival");
    for (Visitor* one : {edge.get(), rivalsEdge.get()}) one->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
    for (Account* one : {&Me(), rival}) Give(*one, TICKET_MAKGORA, 3);
  }

  Account* rival = nullptr;
  std::unique_ptr<Visitor> rivalsEdge;
};

TEST_F(Duels, ALetterIsUsedUpByADuelAndKeptWhenItComesToNothing) {
  MeetInYard();
  auto hears = [](Visitor& one, const std::string& text) {
    auto isIt = [&](const Packet& packet) {
      SendCenterLabel label;
      return packet.type() == Packet::SendCenterLabel && Utility::Read(packet, label) && label.text() == text;
    };
    return one.Next(isIt, 1).type() != 0;
  };
  auto letters = [this] { return std::pair(Count(TICKET_MAKGORA), CountOf(*rival, TICKET_MAKGORA)); };
  for (int i = 0; i < 2; i++) EXPECT_EQ(Invite(*edge, *rival), StatusCode::SUCCESS);
  Room().Update(16);
  EXPECT_EQ(Accept(*rivalsEdge, Me()), StatusCode::CANNOT_DO_NOW) << "too late";
  EXPECT_TRUE(hears(*edge, "Duel_NoAnswer"));

  Invite(*edge, *rival);
  Invite(*rivalsEdge, Me());
  rivalsEdge->Send(Make<AcceptInviteMakgora>(fmt::format("player_id: {} accept: true", IDOf(Me()))));
  EXPECT_FALSE(hears(*rivalsEdge, "Duel_OthersFaster")) << "who has challenged each other are the two who fight";
  EXPECT_EQ(letters(), std::pair(3L, 3L)) << "they are still getting ready";
  Room().Update(4);
  EXPECT_TRUE(Run().IsPlaying());
  EXPECT_EQ(letters(), std::pair(2L, 3L));
  Run().TimeUp();
  for (int i = 0; i < 3; i++) Room().Update(3);

  Invite(*edge, *rival);
  Accept(*rivalsEdge, Me());
  rivalsEdge.reset();
  servers->Turn();
  Room().Update(4);
  EXPECT_TRUE(hears(*edge, "Duel_RivalGone"));
  EXPECT_EQ(letters(), std::pair(2L, 3L));
}

TEST_F(Duels, WhoLosesTheLineInADuelIsNotSavedByThat) {
  MeetInYard();
  Invite(*edge, *rival);
  Accept(*rivalsEdge, Me());
  Room().Update(4);
  EdgeUnit& unit = servers->rooms.FindPlayer(IDOf(*rival))->Unit();
  rivalsEdge.reset();
  servers->Turn();
  EXPECT_TRUE(Run().IsPlaying());
  StrikeDown(Room(), Player().Unit(), unit);
  EXPECT_EQ(StateOfGoal(Me(), 1), GoalState::COMPLETED);
  rivalsEdge = EnterTown("rival");
  EXPECT_EQ(&servers->rooms.FindPlayer(IDOf(*rival))->Room(), &Room());
}

TEST_F(Duels, ServersThatStopLetNobodyWinAgainstAResident) {
  MeetInYard();
  Account& local = servers->accounts.Create("local", 1);
  local.Player().mutable_public_()->set_allow_invite(true);
  Run().locals->Receive(*servers, local, {}).wasAsked = true;
  Invite(*edge, local);
  for (int i = 0; i < 2; i++) Room().Update(4);  // it thinks about it, and both get ready
  ASSERT_TRUE(Run().IsPlaying());
  EXPECT_EQ(Count(TICKET_MAKGORA), 2);
  edge.reset();
  rivalsEdge.reset();
  Restart();
  edge = EnterTown();
  EXPECT_EQ(Count(TICKET_MAKGORA), 3);
  EXPECT_EQ(StateOfGoal(Me(), 1), GoalState::DOING);
}

TEST_F(Duels, TheYardIsOpenToWhoHasUsedTheLastLetter) {
  MeetInYard();
  RecordOf(Me(), TICKET_MAKGORA).set_count(1);
  Invite(*edge, *rival);
  Accept(*rivalsEdge, Me());
  Room().Update(4);
  Run().TimeUp();
  for (int i = 0; i < 3; i++) Room().Update(3);
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 10000"));
  const auto back = edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  EXPECT_EQ(back.status(), StatusCode::SUCCESS) << back.message();
}

TEST_F(Duels, WhoHasMoreOfTheOwnHealthLeftInTheEndHasWon) {
  MeetInYard();
  Invite(*edge, *rival);
  Accept(*rivalsEdge, Me());
  Room().Update(4);
  ASSERT_TRUE(Run().IsPlaying());
  for (auto [one, health, most] : {std::tuple(&Me(), 50, 100), {rival, 60, 1000}}) {
    TUnit& unit = *servers->rooms.FindPlayer(IDOf(*one))->Unit().record;
    unit.set_max_hp(most);
    unit.set_hp(health);
  }
  Run().TimeUp();
  EXPECT_EQ(StateOfGoal(Me(), 1), GoalState::COMPLETED);
  EXPECT_EQ(StateOfGoal(*rival, 1), GoalState::DOING);
}

TEST_F(Duels, LettersHaveTheirPriceAndDoNotReachWhoHasBlockedTheSender) {
  MeetInYard();
  Ask<BuyCashItem>("item_id: {} cnt: 2", TICKET_MAKGORA);
  EXPECT_EQ(std::pair(Count(TICKET_MAKGORA), Count(ItemIDs::RUBY)), std::pair(5L, 100L - 2 * 20));
  rival->Kept<TAcquaintances>().add_blocked(IDOf(Me()));
  EXPECT_EQ(Invite(*edge, *rival), StatusCode::TARGET_DISALLOWED_INVITE);
  EXPECT_EQ(Count(TICKET_MAKGORA), 5);
}

TEST_F(Duels, WhoChallengesMoreOftenThanPeopleDoIsNotHeard) {
  MeetInYard();
  auto challenge = [this] { return Invite(*edge, *rival); };
  int heard = 0;
  while (heard < 200 && challenge() == StatusCode::SUCCESS) heard++;
  EXPECT_LT(heard, 60);
  rivalsEdge.reset();
  MeetInYard();
  EXPECT_NE(challenge(), StatusCode::CANNOT_DO_NOW) << "new servers know nothing of that";
}

// --- The ladder. Without a file of the arena all its places are one, so both teams stand on the point at once.

struct RankedMatches : RunFixture {
  // Three against three, of whom those of the attacker hit harder.
  void Begin(const std::string& skills = "") {
    std::string characters;
    for (int i = 1; i <= 6; i++) {
      characters +=
          fmt::format(R"(<Item ID="{}" Type="AVATAR" UnitID="7"> <RankAddStat Key="ATTACK">{}</RankAddStat> </Item>)",
                      10 + i, i <= 3 ? 38 : 8);
    }
    StartWithMaps(R"(<Map ID="20" Mode="401" Type="RANK_HONOR" Timer="60" ScoreThreshold="40" ConquestRageTime="20"/>)",
                  {{"Skills", skills},
                   {"Buffs", R"(<Buff ID="3" Time="9"/>)"},
                   {"Units", R"(<Unit ID="7" ConquestSpeed="1"/>)"},
                   {"Items", characters + R"(<Item ID="-26"> <Rank Level="1" MaxScore="99"/> </Item>)"}});
    Account& rival = servers->accounts.Create("rival", 1);
    Team& defence = *rival.Player().mutable_private_()->add_rank_honor_presets();
    std::string offence;
    for (int i = 1; i <= 3; i++) {
      Give(Me(), 10 + i);
      Give(rival, 13 + i);
      offence += fmt::format("avatar_items {{ id: {} }}", RecordOf(Me(), 10 + i).id());
      defence.add_avatar_item_ids(RecordOf(rival, 13 + i).id());
    }
    Me().Kept<TLadder>().set_offered_player_id(rival.Player().id());
    ASSERT_EQ(Play(20, fmt::format("opponent_player_id: {} my_preset_detail {{ {} }}", rival.Player().id(), offence)),
              StatusCode::SUCCESS);
  }

  // They come in after the player who watches.
  std::vector<EdgeUnit*> Fighters(uint32_t team) {
    std::vector<EdgeUnit*> found;
    for (int i = 1; i <= 6; i++) {
      EdgeUnit* unit = Room().Find(Player().Unit().ID() + i);
      if (unit->record->team_tag() == team) found.push_back(unit);
    }
    return found;
  }
  void DefeatTeam(uint32_t team, uint32_t by) {
    for (EdgeUnit* unit : Fighters(team)) StrikeDown(Room(), *Fighters(by)[0], *unit);
  }
};

TEST_F(RankedMatches, ATeamThatIsAloneOnThePointPullsTwiceAsFastInTheRage) {
  Begin();
  StrikeDown(Room(), *Fighters(TEAM_AWAY)[0], *Fighters(TEAM_HOME)[0]);
  Room().Update(1);
  EXPECT_EQ(Run().Variables().score(), 0) << "two still hold it against three";
  DefeatTeam(TEAM_HOME, TEAM_AWAY);
  for (auto [second, score] : {std::pair(10, 9), {50, 27}}) {
    StopClock(wednesday + second);
    Room().Update(1);
    EXPECT_NEAR(Run().Variables().score(), score, 1);
  }
  Room().Update(1);
  EXPECT_EQ(Room().record->winner_team_tag(), TEAM_AWAY);
}

TEST_F(RankedMatches, InTheEndTheLeadCountsThenTheDamageAndADrawIsTheDefenders) {
  const std::string blow = R"(<Skill ID="1001" AwareDistance="9" FixedCoolTime="9" Param1="100"/>)",
                    shortBlow = R"(<Skill ID="1001" AwareDistance="1" FixedCoolTime="9" Param1="100"/>)";
  for (auto& [skills, isHomeAlone, winner] :
       {std::tuple(shortBlow, false, TEAM_HOME), {blow, false, TEAM_AWAY}, {blow, true, TEAM_HOME}}) {
    Begin(skills);
    for (int i = 0; i < 30; i++) Room().Update(0.1);
    if (isHomeAlone) DefeatTeam(TEAM_AWAY, TEAM_HOME);
    Room().Update(1);
    Run().TimeUp();
    EXPECT_EQ(Room().record->winner_team_tag(), winner) << skills << isHomeAlone;
  }
  int64_t damage = 0;
  for (const TRoomStat& stat : Room().record->stats()) damage += stat.damage();
  EXPECT_NEAR(damage, 3 * (50 + 20) * 0.96, 25) << "each has struck once";
}

TEST_F(RankedMatches, WhatThePlayerUsesWorksOnTheOwnTeam) {
  constexpr int drums = 3;
  Begin();
  AddBuff(Room(), Player().Unit(), drums);
  Room().Update(0.1);
  for (auto [team, buffs] : {std::pair(TEAM_AWAY, 1), {TEAM_HOME, 0}}) {
    for (EdgeUnit* unit : Fighters(team)) EXPECT_EQ(unit->record->buffs().buffs_size(), buffs) << team;
  }
}

}  // namespace
