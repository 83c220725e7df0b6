// The yard for duels. Whoever is there may challenge another with a ticket; when that one accepts, the two fight and
// the others watch. Who falls, leaves or has less of the own health left at the end has lost. Somebody who is alone
// there gets company.
#include "core/Format.h"
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "engine/text/Markup.h"
#include "net/messages/notices.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Words.h"
#include "server/edge/Buffs.h"
#include "server/edge/RoomRun.h"
#include "server/edge/modes/SparringPartner.h"
#include "server/model/Goals.h"
#include "server/world/items/Requests.h"
#include "server/world/social/Social.h"

using namespace Constants::TeamTag;

namespace {

constexpr int longBreath = 2400001;  // a buff; without it the first throws would decide

int64_t IDOf(const EdgePlayer& player) { return player.Me().Player().id(); }
const std::string& NameOf(const EdgePlayer& player) { return player.Me().Player().public_().name(); }

// Over the middle of the screen, with a name in it
void Announce(EdgePlayer& player, const char* key, const std::string& name = "") {
  network::SendCenterLabel label;
  label.set_text(Utility::SFormat(WordsFor(&player.Me(), key), EscapeTags(name)));
  player.Send(label);
}

class Duel final : public RoomRun {
 public:
  explicit Duel(EdgeRoom& room) : RoomRun(room) {
    admitsLate = playsAgain = true;
    startsByItself = false;
    SeeToCompany();
  }

  void Challenge(EdgePlayer& challenger, int64_t rivalID);
  void Answer(EdgePlayer& rival, int64_t challengerID, bool accepts);

 private:
  Bill Price() override { return {}; }
  void Entered(EdgePlayer& player) override;
  void Begin() override;
  void Step() override;
  void Defeated(EdgeUnit& dead, EdgePlayer*) override { End(OtherThan(dead.record->team_tag())); }
  void TimeUp() override;
  void Left(EdgePlayer&) override;
  void Settle(EdgePlayer& player) override;

  static uint32_t OtherThan(uint32_t team) { return team == TEAM_HOME ? TEAM_AWAY : TEAM_HOME; }
  EdgePlayer& Present(int64_t playerID);
  EdgePlayer* FighterOf(uint32_t team);  // null when that one has left
  void EndWithoutTwo();
  Vec2 Seat(int number) const;

  void SeeToCompany();
  void AcceptForPartner(int64_t challengerID);

  std::map<std::pair<int64_t, int64_t>, double> challenges;  // who has challenged whom, and until when that holds
  std::unique_ptr<SparringPartner> partner;
};

const ModeOf<Duel> duel{RoomMode::MAKGORA};

// Nobody is master here, who could start a duel or end that of others.
void Duel::Entered(EdgePlayer& player) {
  if (IsPlaying()) player.Unit().record->set_team_tag(NEUTRAL);
  room.After(0, [this] { record.clear_master_player_id(); });
}

EdgePlayer& Duel::Present(int64_t playerID) {
  auto found = std::ranges::find(room.Players(), playerID, [](EdgePlayer* one) { return IDOf(*one); });
  if (found == room.Players().end()) throw Refusal{StatusCode::TARGET_NOT_IN_SAME_ROOM};
  if (record.state() != RoomState::IDLE) throw Refusal{StatusCode::GAME_ALREADY_STARTED, "System_AlreadyStarted"};
  return **found;
}

void Duel::Challenge(EdgePlayer& challenger, int64_t rivalID) {
  constexpr double holdsFor = 15;  // seconds
  Account& other = OtherPlayer(challenger.Me(), rivalID);
  EdgePlayer& rival = Present(rivalID);
  if (!other.Player().public_().allow_invite() || HasBlocked(other, IDOf(challenger))) {
    throw Refusal{StatusCode::TARGET_DISALLOWED_INVITE};
  }
  std::erase_if(challenges, [&](auto& one) { return one.second < room.time; });
  double& heldUntil = challenges[{IDOf(challenger), rivalID}];
  if (heldUntil == 0) Pay(challenger.Me(), ItemIDs::TICKET_MAKGORA, 1);  // asked again, it is the same letter
  heldUntil = room.time + holdsFor;
  network::InviteMakgora letter;
  letter.set_player_id(IDOf(challenger));
  letter.set_player_name(NameOf(challenger));
  rival.Send(letter);
  Announce(challenger, "Duel_Challenged", NameOf(rival));
  if (partner && &rival == &partner->player) {
    room.After(2, [this, id = IDOf(challenger)] { AcceptForPartner(id); });
  }
}

void Duel::Answer(EdgePlayer& rival, int64_t challengerID, bool accepts) {
  auto challenge = challenges.extract({challengerID, IDOf(rival)});
  if (!challenge || challenge.mapped() < room.time) throw Refusal{StatusCode::CANNOT_DO_NOW, "Duel_TooLate"};
  if (accepts && record.state() != RoomState::IDLE)
    Give(OtherPlayer(rival.Me(), challengerID), ItemIDs::TICKET_MAKGORA);  // others were faster
  EdgePlayer& challenger = Present(challengerID);
  if (!accepts) return Announce(challenger, "Duel_Declined", NameOf(rival));
  for (EdgePlayer* player : room.Players()) {
    room.GameOf(*player).set_team(player == &challenger ? TEAM_HOME : player == &rival ? TEAM_AWAY : NEUTRAL);
    Announce(*player, "Duel_GetReady");
  }
  Start();
}

EdgePlayer* Duel::FighterOf(uint32_t team) {
  auto found = std::ranges::find(room.Players(), team, [&](EdgePlayer* one) { return room.GameOf(*one).team(); });
  return found == room.Players().end() ? nullptr : *found;
}

// The two go to their marks, and the others out of the ring.
void Duel::Begin() {
  int watchers = 0;
  for (EdgePlayer* player : room.Players()) {
    EdgeUnit& unit = player->Unit();
    const uint32_t team = room.GameOf(*player).team();
    const bool fights = team == TEAM_HOME || team == TEAM_AWAY;
    unit.record->set_team_tag(fights ? team : NEUTRAL);
    if (fights) AddBuff(room, unit, longBreath);
    unit.Heal();
    unit.position = unit.goal = fights ? room.place.Entrance(team == TEAM_HOME ? "Home" : "Away") : Seat(watchers++);
    room.UpdateUnit(unit, true);
  }
  EndWithoutTwo();
}

// In rows of five from the middle to both sides
Vec2 Duel::Seat(int number) const {
  constexpr int inRow = 5;
  constexpr Vec2 apart{1.6f, -1.4f};
  const int place = number % inRow, side = place % 2 == 0 ? 1 : -1;
  return room.place.Entrance("Watchers") + apart * Vec2{float(side * ((place + 1) / 2)), float(number / inRow)};
}

void Duel::Step() {
  const uint32_t team = partner ? room.GameOf(partner->player).team() : NEUTRAL;
  EdgePlayer* foe = team == TEAM_HOME || team == TEAM_AWAY ? FighterOf(OtherThan(team)) : nullptr;
  if (foe) partner->Fight(foe->Unit());
}

void Duel::Left(EdgePlayer&) {
  EndWithoutTwo();
  if (partner && room.Players().size() == 1) partner.reset();
}

void Duel::EndWithoutTwo() {
  const bool hasHome = FighterOf(TEAM_HOME), hasAway = FighterOf(TEAM_AWAY);
  if (!hasHome || !hasAway) End(hasHome ? TEAM_HOME : hasAway ? TEAM_AWAY : NONE);
}

void Duel::TimeUp() {
  auto healthOf = [&](uint32_t team) {
    const network::TUnit& unit = *FighterOf(team)->Unit().record;
    return Ratio(double(unit.hp()), double(unit.max_hp()));
  };
  const double lead = healthOf(TEAM_HOME) - healthOf(TEAM_AWAY);
  End(lead > 0 ? TEAM_HOME : lead < 0 ? TEAM_AWAY : NONE);
}

void Duel::Settle(EdgePlayer& player) {
  const EdgePlayer* winner = HasWon() ? FighterOf(record.winner_team_tag()) : nullptr;
  winner ? Announce(player, "Duel_Won", NameOf(*winner)) : Announce(player, "Duel_Draw");
  if (winner == &player) CountDeed(player.Me(), {Tag::ACH_WIN, map.id});
  EdgeUnit& unit = player.Unit();
  unit.record->set_team_tag(PLAYER);
  unit.record->mutable_buffs()->Clear();
  unit.TakeStats();
  room.UpdateUnit(unit);
}

// --- Company

void Duel::SeeToCompany() {
  constexpr double pause = 5;  // seconds
  room.After(pause, [this] { SeeToCompany(); });
  if (record.state() != RoomState::IDLE) return;
  if (room.Players().size() > 2) partner.reset();
  if (room.Players().size() != 1) return;
  EdgePlayer& guest = *room.Players()[0];
  partner = std::make_unique<SparringPartner>(room, guest);
  Announce(guest, "Duel_Company", NameOf(partner->player));
}

void Duel::AcceptForPartner(int64_t challengerID) {
  const bool isHere = std::ranges::count(room.Players(), challengerID, [](EdgePlayer* one) { return IDOf(*one); });
  if (partner && isHere && record.state() == RoomState::IDLE) Answer(partner->player, challengerID, true);
}

// --- Requests

Duel& DuelOf(EdgePlayer& me) {
  auto* yard = dynamic_cast<Duel*>(me.Room().run.get());
  if (!yard) throw Refusal{StatusCode::CANNOT_DO_NOW};
  return *yard;
}

network::InviteMakgora::Result Invite(EdgePlayer& me, const network::InviteMakgora& request) {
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
