// The yard for duels. Whoever is there may challenge another by a letter, which is used up when the two begin. The
// others watch. Who falls, leaves or has less of the own health left at the end has lost. Somebody who is alone there
// gets company.
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/ResourceMap.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/edge/Buffs.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/Answers.h"
#include "server/edge/residents/Locals.h"
#include "server/edge/residents/Talk.h"
#include "server/model/Maps.h"
#include "server/model/Pace.h"
#include "server/world/items/Requests.h"
#include "server/world/social/Social.h"

using namespace Constants::TeamTag;

namespace {

constexpr int longBreath = 2400001;  // a buff; without it the first throws would decide

const Bill theLetter{{ItemIDs::TICKET_MAKGORA, 1}};

// A bit of its own for each of the two: over the members of a team itself stand the names of their figures.
constexpr uint32_t SideOf(uint32_t team) { return team << 4; }

int64_t IDOf(Account& account) { return account.Player().id(); }
const std::string& NameOf(Account& account) { return account.Player().public_().name(); }

class Duel final : public RoomRun {
 public:
  explicit Duel(EdgeRoom& room) : RoomRun(room) {
    admitsLate = playsAgain = goesOnAlone = true;  // or a broken line would save who is about to lose
    startsByItself = hasMaster = isWorthHalfway = false;
    admitsResidents = true;
    SeeToCompany();
  }

  void Challenge(EdgePlayer& challenger, int64_t rivalID) {
    constexpr double holdsFor = 15;  // seconds
    const int64_t id = IDOf(challenger.Me());
    Account& rival = OtherPlayer(challenger.Me(), rivalID);
    Present(rivalID);
    if (!rival.Player().public_().allow_invite() || HasBlocked(rival, id)) {
      throw Refusal{StatusCode::TARGET_DISALLOWED_INVITE};
    }
    Demand(MayPay(challenger.Me(), theLetter));
    std::erase_if(letters, [=](const Letter& one) { return one.from == id && one.to == rivalID; });
    letters.push_back({id, rivalID, room.time + holdsFor});
    room.After(holdsFor,
               [this] { Drop([this](const Letter& one) { return one.until <= room.time; }, "Duel_NoAnswer"); });

    network::InviteMakgora letter;
    letter.set_player_id(id);
    letter.set_player_name(NameOf(challenger.Me()));
    Find(rivalID)->player->Send(letter);
    Announce(challenger.Me(), "Duel_Challenged", NameOf(rival));
    if (!Find(rivalID)->IsPlayed()) room.After(2, [this, rivalID, id] { AnswerAsResident(rivalID, id); });
  }

  void Answer(EdgePlayer& rival, int64_t from, bool accepts) {
    const int64_t id = IDOf(rival.Me());
    const auto isIt = [=](const Letter& one) { return one.from == from && one.to == id; };
    if (std::ranges::none_of(letters, isIt)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Duel_TooLate"};
    if (!accepts) return Drop(isIt, "Duel_Declined");
    Present(from);
    std::erase_if(letters, [=](const Letter& one) { return isIt(one) || (one.from == id && one.to == from); });
    challengerID = from;
    for (const Participant& one : participants) {
      room.GameOf(one.ID()).set_team(one.ID() == from ? TEAM_AWAY : one.ID() == id ? TEAM_HOME : NEUTRAL);
    }
    Start();
    if (record.state() != RoomState::FINAL_READY) return;
    for (const Participant& one : participants) Announce(one.account, "Duel_GetReady");
    Drop([](const Letter&) { return true; }, "Duel_OthersFaster");
  }

 private:
  struct Letter {
    int64_t from, to;
    double until;  // as EdgeRoom::time
  };

  bool IsIn(const Participant& one) override { return IsFighter(room.GameOf(one.ID()).team()); }

  Account& Present(int64_t playerID) {
    const Participant* one = Find(playerID);
    if (!one || !one->player) throw Refusal{StatusCode::TARGET_NOT_IN_SAME_ROOM};
    if (record.state() != RoomState::IDLE) throw Refusal{StatusCode::GAME_ALREADY_STARTED, "System_AlreadyStarted"};
    return one->account;
  }

  // Letters that come to nothing: who has sent them hears why, and keeps them.
  void Drop(const std::function<bool(const Letter&)>& isIt, const char* why) {
    for (const Letter& letter : std::vector(letters)) {
      const Participant *from = Find(letter.from), *to = Find(letter.to);
      if (isIt(letter) && from) Announce(from->account, why, to ? NameOf(to->account) : "");
    }
    std::erase_if(letters, isIt);
  }

  Bill Price(Account& me) override { return IDOf(me) == challengerID ? theLetter : Bill(); }

  Obstacle MayBegin() override {
    const Participant *home = FighterOf(TEAM_HOME), *away = FighterOf(TEAM_AWAY);
    if (home && away && home->player && away->player) return {};
    const Participant* left = home && home->player ? home : away;
    return {&left->account, "Duel_RivalGone"};
  }

  void Defeated(EdgeUnit& dead, EdgePlayer*) override {
    End(OtherThan(room.GameOf(dead.record->player_id()).team()));
  }

  // Null when that one has left
  Participant* FighterOf(uint32_t team) {
    auto found = std::ranges::find(participants, team, [&](auto& one) { return room.GameOf(one.ID()).team(); });
    return found == participants.end() ? nullptr : &*found;
  }

  // The two go to their marks, and the others out of the ring.
  void Begin() override {
    for (const Participant& one : participants) {
      if (one.player) continue;
      CharacterOf(one)->record->set_team_tag(NEUTRAL);  // or whoever hits one that has lost the line ends the duel
      room.UpdateUnit(*CharacterOf(one));
    }
    int watchers = 0;
    for (EdgePlayer* player : room.Players()) {
      EdgeUnit& unit = player->Unit();
      const uint32_t team = room.GameOf(*player).team();
      if (IsFighter(team)) {
        unit.record->set_team_tag(SideOf(team));
        AddBuff(room, unit, longBreath);
      }
      unit.Heal();
      unit.position = unit.goal =
          IsFighter(team) ? room.place.Entrance(team == TEAM_HOME ? "Home" : "Away") : Seat(watchers++);
      room.UpdateUnit(unit, true);
    }
  }

  // In rows of five from the middle to both sides
  Vec2 Seat(int number) const {
    constexpr int inRow = 5;
    constexpr Vec2 apart{1.6f, -1.4f};
    const int place = number % inRow, side = place % 2 == 0 ? 1 : -1;
    return room.place.Entrance("Watchers") + apart * Vec2{float(side * ((place + 1) / 2)), float(number / inRow)};
  }

  void Step() override {
    for (const auto& resident : locals->all) {
      const uint32_t team = room.GameOf(*resident).team();
      const Participant* foe = IsFighter(team) ? FighterOf(OtherThan(team)) : nullptr;
      if (foe) resident->Fight(*CharacterOf(*foe));
    }
  }

  static bool IsFighter(uint32_t team) { return team == TEAM_HOME || team == TEAM_AWAY; }
  static uint32_t OtherThan(uint32_t team) { return team == TEAM_HOME ? TEAM_AWAY : TEAM_HOME; }

  void Left(Account& me) override {
    const int64_t id = IDOf(me);
    Drop([id](const Letter& one) { return one.from == id || one.to == id; }, "Duel_NoAnswer");
    if (id == challengerID) challengerID = 0;  // who comes back has nothing to pay
    if (IsPlaying()) EndWithoutTwo();
  }

  void EndWithoutTwo() {
    const bool hasHome = FighterOf(TEAM_HOME), hasAway = FighterOf(TEAM_AWAY);
    if (!hasHome || !hasAway) End(hasHome ? TEAM_HOME : hasAway ? TEAM_AWAY : NONE);
  }

  void TimeUp() override {
    auto healthOf = [&](uint32_t team) {
      const network::TUnit& unit = *CharacterOf(*FighterOf(team))->record;
      return Ratio(double(unit.hp()), double(unit.max_hp()));
    };
    const double lead = healthOf(TEAM_HOME) - healthOf(TEAM_AWAY);
    End(lead > 0 ? TEAM_HOME : lead < 0 ? TEAM_AWAY : NONE);
  }

  void Decided() override {
    const Participant* winner = HasWon() ? FighterOf(record.winner_team_tag()) : nullptr;
    for (const Participant& one : participants) {
      Announce(one.account, winner ? "Duel_Won" : "Duel_Draw", winner ? NameOf(winner->account) : "");
      EdgeUnit& unit = *CharacterOf(one);
      unit.record->set_team_tag(PLAYER);
      unit.record->mutable_buffs()->Clear();
      unit.TakeStats();
      room.UpdateUnit(unit);
    }
  }

  void Settle(Account& me, network::TPlayerGame& game) override {
    if (HasWon() && game.team() == record.winner_team_tag()) CountWins(me, map);
  }

  // --- Company

  void SeeToCompany() {
    constexpr double pause = 5;  // seconds
    room.After(pause, [this] { SeeToCompany(); });
    if (record.state() != RoomState::IDLE) return;
    if (std::ranges::count_if(room.Players(), &EdgePlayer::IsPlayed) > 1) locals->Reduce(locals->CountAsked());
    if (room.Players().size() != 1 || !room.HasPlayers()) return;  // who has lost the line is none
    EdgePlayer& guest = *room.Players()[0];
    const auto equals = WhoWouldCome(guest.servers, room, guest.Me().Player().public_().level());
    if (equals.empty()) return;
    locals->Receive(guest.servers, *equals[0], guest.Unit().position + Vec2{1.8f, 1});
    Announce(guest.Me(), "Duel_Company", NameOf(*equals[0]));
  }

  // Against somebody far stronger nobody fights for fun.
  void AnswerAsResident(int64_t residentID, int64_t challengerID) {
    constexpr int tooStrong = 15;  // levels
    auto isIt = [=](const Letter& one) { return one.from == challengerID && one.to == residentID; };
    const Participant *one = Find(residentID), *challenger = Find(challengerID);
    if (std::ranges::none_of(letters, isIt) || record.state() != RoomState::IDLE || !one || !challenger) return;
    auto levelOf = [](const Participant* who) { return who->account.Player().public_().level(); };
    const bool accepts = levelOf(challenger) < levelOf(one) + tooStrong;
    SayLineTo(one->player->servers, one->account, challenger->account, accepts ? "Duels" : "WillNotDuel");
    Answer(*one->player, challengerID, accepts);
  }

  std::vector<Letter> letters;
  int64_t challengerID = 0;  // of the duel that is on
};

const ModeOf<Duel> duel{RoomMode::MAKGORA};

// --- Requests

Duel& DuelOf(EdgePlayer& me) {
  auto* yard = dynamic_cast<Duel*>(me.Room().run.get());
  if (!yard) throw Refusal{StatusCode::CANNOT_DO_NOW};
  return *yard;
}

network::InviteMakgora::Result Invite(EdgePlayer& me, const network::InviteMakgora& request) {
  KeepPace(me.Me());
  DuelOf(me).Challenge(me, request.player_id());
  return {};
}

network::AcceptInviteMakgora::Result Accept(EdgePlayer& me, const network::AcceptInviteMakgora& request) {
  DuelOf(me).Answer(me, request.player_id(), request.accept());
  return {};
}

// Each challenge is bought, however many tickets the player has.
void SellTicket(Buying& purchase) {
  Pay(purchase.me, PriceOf(purchase.row), purchase.request.cnt());
  DeliverPurchase(purchase);
}

const Handlers handlers{Invite, Accept};
const RulesByKind rules{{ItemIDs::TICKET_MAKGORA, SellTicket}};

}  // namespace
