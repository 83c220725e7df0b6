// Who takes part in what is played in a room: who comes, pays, is lost and comes back, and what each gets in the end.
#include <algorithm>

#include "core/Clock.h"
#include "core/Format.h"
#include "core/RoomMode.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "engine/base/Guard.h"
#include "engine/text/Markup.h"
#include "net/messages/notices.pb.h"
#include "net/messages/rooms.pb.h"
#include "server/Players.h"
#include "server/Words.h"
#include "server/edge/Respawn.h"
#include "server/edge/RoomRun.h"
#include "server/edge/Stats.h"
#include "server/edge/games.pb.h"
#include "server/edge/residents/Locals.h"
#include "server/model/Goals.h"
#include "server/model/Mail.h"
#include "server/model/Maps.h"
#include "server/model/Periods.h"
#include "server/model/Seasons.h"
#include "server/world/clan/Clans.h"
#include "server/world/social/Social.h"

using namespace Constants::TeamTag;

constexpr double arriveIn = 1.5;  // seconds
// For how long a place is held: the first where others wait for the next game, and else the second
constexpr double othersWaitFor = 120, holdsFor = 600;
constexpr double lineIsMissed = 65;  // who had put the phone away seemed to be here for 60, and has not seen the end

static const std::string& NameOf(Account& account) { return account.Player().public_().name(); }

static void SetTeam(EdgeRoom& room, EdgeUnit& unit, uint32_t team) {
  if (unit.record->team_tag() == team) return;
  unit.record->set_team_tag(team);
  room.UpdateUnit(unit);
}

int64_t Participant::ID() const { return account.Player().id(); }
bool Participant::IsPlayed() const { return !player || player->IsPlayed(); }

Participant* RoomRun::Find(int64_t playerID) {
  auto found = std::ranges::find(participants, playerID, &Participant::ID);
  return found == participants.end() ? nullptr : &*found;
}

EdgeUnit* RoomRun::CharacterOf(const Participant& one) { return room.Find(one.unitID); }

int64_t RoomRun::MasterID() const {
  auto first = std::ranges::find_if(participants, [](auto& one) { return one.player && one.IsPlayed(); });
  return isGame && hasMaster && first != participants.end() ? first->ID() : 0;
}

// Nobody keeps the others waiting who has put the phone down. Friends who have shut the door have all the time, and so
// has who has paid for the room.
void RoomRun::HandOnStick() {
  constexpr double patience = 45;  // seconds
  const int64_t masterID = MasterID();
  auto isReady = [&](const Participant& one) { return one.player && one.IsPlayed() && one.ID() != masterID; };
  const auto next = std::ranges::find_if(participants, isReady);
  const bool isAwaited = next != participants.end() && masterID != 0 && !startsByItself && map.clanTicket == 0 &&
                         !record.is_private() && record.state() == RoomState::IDLE;
  if (!isAwaited) waitedSince = room.time;
  if (room.time - waitedSince < patience) return;
  waitedSince = room.time;
  participants.splice(participants.begin(), participants, next);
  room.ChooseMaster();
  for (const Participant& one : participants) Announce(one.account, "Room_NewMaster_F", NameOf(next->account));
}

// --- Coming and paying

void RoomRun::Admit(EdgePlayer& player) {
  Demand(HasPowerFor(PowerOf(player.Me()), map));
  Demand(MayEnter(player.Me(), map, bool(MayPay(player.Me(), Price(player.Me())))));
  Demand(IsOn(map.GetMainMap().id, ServerDate()));
  Demand(IsOpenNow(map));
}

Bill RoomRun::Price(Account&) { return {{map.ticket, map.requiredTicketCnt}}; }

void RoomRun::HandleEntered(EdgePlayer& player) {
  participants.push_back({player.Me(), player.Me().use, player.Unit().ID(), &player});
  emptySince = 0;
  Entered(player);
  if (isGame && IsPlaying()) JoinLate(participants.back());
  StartSoon();
}

// Nobody is called away from a duel.
void RoomRun::MakeRoom() {
  const auto mayGo = [this] { return record.state() == RoomState::IDLE && !locals->all.empty(); };
  while (std::ssize(participants) >= room.place.maxPlayers && mayGo()) locals->Reduce(int(locals->all.size()) - 1);
}

void RoomRun::StartSoon() {
  if (startsByItself) room.After(arriveIn, [this] { Start(); });
}

Obstacle RoomRun::FindObstacle() {
  const bool isAnotherGame = record.elapsed_time() > 0;  // who has come in time plays the first one
  if (isAnotherGame && !IsOn(map.GetMainMap().id, ServerDate()))
    return {&participants.front().account, "Event_NotRunning"};
  if (Obstacle one = MayBegin(); one.who) return one;
  for (const Participant& one : participants) {
    const bool pays = one.player && one.IsPlayed() && IsIn(one);
    if (pays && !MayPay(one.account, Price(one.account))) return {&one.account, "Room_CannotPay_F"};
  }
  return {};
}

// All conditions are asked before anybody pays. A room that starts by itself goes on with the others, since nobody
// could try again.
bool RoomRun::MayAllBegin() {
  if (std::ranges::none_of(participants, [this](const Participant& one) { return one.player && IsIn(one); }))
    return false;
  const Obstacle obstacle = FindObstacle();
  if (!obstacle.who) return true;
  if (startsByItself) {
    SendToTown(*Find(obstacle.who->Player().id())->player, "SentOut_NoTicket");
    return MayAllBegin();
  }
  for (EdgePlayer* player : room.Players()) Announce(player->Me(), obstacle.textKey, NameOf(*obstacle.who));
  return false;
}

void RoomRun::TakeIn(Participant& one) {
  const Bill price = one.IsPlayed() ? Price(one.account) : Bill();
  Pay(one.account, price);
  one.hasPaid = true;
  one.hasEnded = false;
  network::TStake& stake = one.account.Kept<network::TStake>();
  stake.Clear();
  for (auto [dataID, count] : price) {
    if (dataID != 0 && count > 0) *stake.add_paid() = GiftOf(dataID, count);
  }
  if (record.elapsed_time() > 0) room.ClearGame(one.ID());
  if (room.GameOf(one.ID()).team() == NEUTRAL) room.GameOf(one.ID()).clear_team();
  SetTeam(room, one.player->Unit(), PLAYER);
}

// What the last game has brought stays, for who still reads about it.
void RoomRun::LetWatch(Participant& one) {
  network::TPlayerGame& game = room.GameOf(one.ID());
  game.set_team(NEUTRAL);
  game.clear_damage();
  game.clear_score();
  game.clear_kills();
  SetTeam(room, one.player->Unit(), NEUTRAL);
}

void RoomRun::JoinLate(Participant& one) {
  if (!IsIn(one) || !IsFor(*one.player)) return LetWatch(one);
  if (!MayPay(one.account, Price(one.account))) {
    LetWatch(one);
    one.account.missed = "SentOut_NoTicket";
    return;
  }
  TakeIn(one);
  MatchBoss();
}

// As after leaving the clan whose room it is. Who has paid fights on.
void RoomRun::SendStrangersAway() {
  if (record.state() > RoomState::PLAYING) return;
  for (EdgePlayer* player : std::vector(room.Players())) {
    if (!Find(player->Me().Player().id())->hasPaid && !IsFor(*player)) SendToTown(*player, "SentOut_LeftClan");
  }
}

// --- A broken line

bool RoomRun::HoldsPlaces() const {
  const bool isPast =
      record.state() == RoomState::ENDED && !playsAgain && Utility::GetSystemTime() > endShownAt + lineIsMissed;
  return isGame && holdsPlaces && !isPast;
}

bool RoomRun::IsAway(int64_t playerID) const {
  return std::ranges::any_of(participants, [=](auto& one) { return !one.player && one.ID() == playerID; });
}

void RoomRun::HandleLost(EdgePlayer& player) {
  Participant& one = *Find(player.Me().Player().id());
  one.player = nullptr;
  one.awaySince = Utility::GetSystemTime();
  if (!room.HasPlayers()) emptySince = one.awaySince;
  MatchBoss();
}

// While nobody was there the game stood still. On a ranked map the clock runs on, or a broken line would be a rest.
void RoomRun::HandleReturned(EdgePlayer& player) {
  const double stood = emptySince > 0 ? Utility::GetSystemTime() - std::exchange(emptySince, 0) : 0;
  const bool hasEnded = record.timer_paused_at() > 0;
  if (!goesOnAlone && !hasEnded && map.rankingID == 0) {
    beganAt += stood;
    if (record.timer_until_at() > 0) record.set_timer_until_at(record.timer_until_at() + stood);
  }
  Participant& one = *Find(player.Me().Player().id());
  one.player = &player;
  if (IsPlaying() && !one.hasPaid) JoinLate(one);
  if (hasEnded) CountDamageOfOthers();
  MatchBoss();
  GetUpAgain(player);
  Returned(player);
  StartSoon();  // it may have tried while nobody was there
  one.seesEnd = !IsPlaying() && one.hasEnded && one.awaySince < endShownAt + lineIsMissed;
  if (!one.seesEnd) return;
  one.account.missed.clear();  // the result tells it
  room.After(comeToRest, [this, id = one.ID()] { ShowEndAgain(id); });
}

// To this player alone: the others may be farther.
void RoomRun::ShowEndAgain(int64_t playerID) {
  Participant* one = Find(playerID);
  if (!one || !one->player || !std::exchange(one->seesEnd, false)) return;
  if (IsPlaying()) return;
  room.ShowState(*one->player, RoomState::ENDED);
  if (record.state() != RoomState::ENDED) room.ShowState(*one->player, record.state());
}

// Nobody could help up who was away.
void RoomRun::GetUpAgain(EdgePlayer& player) {
  if (!player.Unit().record->dead()) return;
  if (!IsPlaying()) return ReviveAtEntrance(player);
  if (!IsDownForGood(&player)) AwaitRespawnHere(player, playerGetsUpAfter);
}

bool RoomRun::HasLapsed(const Participant& one) const {
  if (one.player) return false;
  const bool isAlone = !room.HasPlayers();
  if (!isAlone && one.hasPaid) return false;  // the end will tell
  return Utility::GetSystemTime() - one.awaySince > (isAlone ? holdsFor : othersWaitFor);
}

void RoomRun::GiveUpPlaces() {
  const auto played = std::ranges::count_if(participants, &Participant::IsPlayed);
  if (played == 0) locals->all.clear();
  std::vector<Participant*> lapsed;
  for (Participant& one : participants) {
    if (HasLapsed(one)) lapsed.push_back(&one);
  }
  if (!lapsed.empty() && std::ssize(lapsed) == played) Lose();
  for (Participant* one : lapsed) {
    if (one->hasPaid && one->account.missed.empty()) one->account.missed = "SentOut_TooLate";
    if (EdgeUnit* unit = CharacterOf(*one)) room.Remove(*unit);
    HandleLeft(one->ID());
  }
}

// --- The end, for each

void RoomRun::HandleLeft(int64_t playerID) {
  const auto one = std::ranges::find(participants, playerID, &Participant::ID);
  Account& account = one->account;
  const std::shared_ptr<void> use = one->use;
  const bool givesUp = IsPlaying() && one->hasPaid && one->IsPlayed();
  if (isGame && IsPlaying()) {
    for (EdgePlayer* other : room.Players()) TellOf(account, other->Me(), "Room_Left_F");
  }
  if (one->player && !room.HasPlayers()) emptySince = Utility::GetSystemTime();
  participants.erase(one);
  if (givesUp) account.Kept<network::TStake>().Clear();
  if (givesUp) Guard("room", "what was reached", [&] { GiveUp(account, room.GameOf(playerID)); });
  Left(account);
  MatchBoss();
}

void RoomRun::SettleAtEnd(Participant& one) {
  network::TPlayerGame& game = room.GameOf(one.ID());
  if (one.IsPlayed()) Settle(one.account, game);
  one.hasPaid = false;
  one.hasEnded = true;
  one.account.Kept<network::TStake>().Clear();
  if (!one.player) one.account.missed = game.rewards().empty() ? "SentOut_TooLate" : "SentOut_Earned";
}

// As if all had lost the line for good, but that nobody pays for nothing. What is left as a stake comes back with the
// next sign-in: ReturnStake.
void RoomRun::HandleStop() {
  if (IsPlaying() && !isWorthHalfway) record.set_state(RoomState::IDLE);  // or a resident who goes would lose it
  locals->all.clear();
  if (!isGame || !IsPlaying()) return;
  std::map<int64_t, network::TStake> stakes;
  for (Participant& one : participants) {
    one.player = nullptr;
    if (one.hasPaid) stakes[one.ID()] = one.account.Kept<network::TStake>();
  }
  isCutShort = true;
  Lose();
  for (Participant& one : participants) {
    if (!stakes.contains(one.ID())) continue;
    network::TStake& stake = one.account.Kept<network::TStake>();
    if (room.GameOf(one.ID()).rewards().empty())
      stake = stakes[one.ID()];
    else
      stake.set_missed(one.account.missed);
  }
}

void ReturnStake(Account& account) {
  const network::TStake stake = std::exchange(account.Kept<network::TStake>(), {});
  if (stake.has_missed()) account.missed = stake.missed();
  if (stake.paid().empty() && stake.entries().empty()) return;
  for (int id : stake.entries()) {
    if (const ResourceAchievement* goal = ResourceAchievement::Get(id)) AdvanceGoal(account, *goal, TargetOf(*goal));
  }
  for (const network::TItem& paid : stake.paid()) {
    if (paid.count() > 0) Give(account, paid);
    const ResourceItem* row = GetData(paid);  // null when the tables have lost it since
    if (row && row->ContainsTag(Tag::CLAN_MASTER_ONLY) && ClanOf(account)) UncountRaid(MyClan(account));
  }
  account.missed = "SentOut_ServersStopped";
}

// A result lists who is here. What the others have done is the rest.
void RoomRun::CountDamageOfOthers() {
  int64_t others = bossDamage;
  for (const Participant& one : participants) others -= one.player ? room.GameOf(one.ID()).damage() : 0;
  record.set_invalid_damage(std::max<int64_t>(others, 0));
}

void RoomRun::Reward(Account& me, const Gifts& earned) {
  if (earned.empty()) return;
  Gifts& listed = *room.GameOf(me.Player().id()).mutable_rewards();
  const Participant* one = Find(me.Player().id());
  if (one && one->player) return listed.MergeFrom(Give(me, earned));
  SendMail(me, {.text = "Mail_RoomEarned", .gifts = {earned.begin(), earned.end()}});
  listed.MergeFrom(earned);
}

void RoomRun::SayStart(EdgePlayer& player) {
  if (MasterID() != player.Me().Player().id()) throw Refusal{StatusCode::MASTER_ONLY};
  if (isGame && playsAgain && record.state() == RoomState::ENDED) Reset();
  Start();
}

void RoomRun::Announce(Account& reader, const char* key, const std::string& name) {
  const Participant* one = Find(reader.Player().id());
  if (!one || !one->player) return;
  network::SendCenterLabel label;
  label.set_text(Utility::SFormat(WordsFor(&reader, key), EscapeTags(name)));
  one->player->Send(label);
}
