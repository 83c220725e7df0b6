#include "server/edge/RoomRun.h"

#include <fmt/format.h>

#include <cmath>
#include <numbers>

#include "core/Renew.h"
#include "core/RoomMode.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "data/ResourceUnit.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Rooms.h"
#include "rules/RoomKinds.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/edge/Habits.h"
#include "server/edge/Nests.h"
#include "server/edge/Respawn.h"
#include "server/edge/Stats.h"
#include "server/edge/residents/Locals.h"
#include "server/edge/residents/Visits.h"
#include "server/model/Maps.h"
#include "server/world/social/Social.h"

namespace {

// --- Which rules hold where

struct Mode {
  MapKind kind;
  std::unique_ptr<RoomRun> (*make)(EdgeRoom&);
};

std::vector<Mode>& Modes() {
  static std::vector<Mode> all;
  return all;
}

bool Fits(const MapKind& kind, const ResourceMap& map) {
  if (auto* type = std::get_if<MapType>(&kind)) return map.type == *type;
  if (auto* mode = std::get_if<int>(&kind)) return map.mode == *mode;
  return std::get<0>(kind)(map);
}

// Towns and hunting fields, and whatever has no rules of its own
class OpenPlace final : public RoomRun {
 public:
  explicit OpenPlace(EdgeRoom& room) : RoomRun(room) {
    isGame = startsByItself = playsAgain = false;
    admitsLate = hasResidents = wakesInTown = admitsResidents = true;
    if (map.IsHuntable()) KeepNests(room);
  }
  void Admit(EdgePlayer& player) override {
    for (const ResourceMap* one : {&map.GetMainMap(), &map}) {
      Demand(HasPowerFor(PowerOf(player.Me()), *one));
      Demand(MayEnter(player.Me(), *one));
    }
    Demand(IsWorldOpen(player.Me(), map));
  }
  Bill Price(Account&) override { return {}; }
  void Begin() override {}
  void Entered(EdgePlayer& player) override { visits.Receive(player); }
  std::unique_ptr<Resident> Welcome(LocalServers& servers, Account& one, Vec2 place) override {
    return MakeVisitor(servers, room, one, place);
  }

 private:
  Visits visits{room};
};

}  // namespace

const ResourceMap& MapOf(const EdgeRoom& room) {
  static const ResourceMap withoutTables;
  const ResourceMap* map = ResourceMap::Get(room.place.mapID);
  return map ? *map : withoutTables;
}

void AddMode(MapKind kind, std::unique_ptr<RoomRun> (*make)(EdgeRoom&)) {
  if (std::ranges::find(Modes(), kind, &Mode::kind) != Modes().end()) StopForTwo("modes for a kind of map", 0);
  Modes().push_back({kind, make});
  std::ranges::stable_sort(Modes(), {}, [](const Mode& mode) { return mode.kind.index(); });
}

// Without rules it would be a town, and nobody would be told.
void CheckModes() {
  for (const ResourceMap* map : ResourceManager::Get().Maps()) {
    const std::string_view kind = NameOf(map->type);
    if (std::ranges::find(RoomKinds(), map->type, &RoomKind::type) == RoomKinds().end())
      throw std::runtime_error(fmt::format("src/rules/RoomKinds.cpp has no line for {}, as map {} is", kind, map->id));
    const bool isEntered = !map->fileNames.empty();
    if (!isEntered || RoomKindOf(*map).isPlace) continue;
    if (std::ranges::none_of(Modes(), [map](const Mode& mode) { return Fits(mode.kind, *map); }))
      throw std::runtime_error(
          fmt::format("Map {} is a game of the kind {}, mode {}, for which no ModeOf in server/edge/modes has rules",
                      map->id, kind, map->mode));
  }
}

std::unique_ptr<RoomRun> RoomRun::For(EdgeRoom& room) {
  auto found = std::ranges::find_if(Modes(), [&](const Mode& mode) { return Fits(mode.kind, MapOf(room)); });
  return found != Modes().end() ? found->make(room) : std::make_unique<OpenPlace>(room);
}

RoomRun::RoomRun(EdgeRoom& room)
    : room(room),
      map(MapOf(room)),
      record(*room.record),
      locals(std::make_unique<Locals>(room)),
      startsByItself(map.maxPlayers == 1 && !map.scenes.Find(RoomState::IDLE)),
      playsAgain(map.maxPlayers > 1) {}

RoomRun::~RoomRun() = default;

std::unique_ptr<Resident> RoomRun::Welcome(LocalServers& servers, Account& one, Vec2 place) {
  return std::make_unique<Resident>(servers, room, one, place);
}

// --- From the start to the play

bool RoomRun::IsOpen() const {
  return !isGame || record.state() == RoomState::IDLE || (admitsLate && record.state() <= RoomState::PLAYING);
}

void RoomRun::Start() {
  if (record.state() != RoomState::IDLE && (isGame || record.state() != RoomState::ENDED)) return;
  if (!MayAllBegin()) return;
  Enter(RoomState::FINAL_READY);
  room.After(getReady, [this] { Play(); });
}

// Somebody may have left or spent the ticket since the start.
void RoomRun::Play() {
  if (!MayAllBegin()) return Enter(RoomState::IDLE);
  for (Participant& one : participants) {
    if (one.player) IsIn(one) ? TakeIn(one) : LetWatch(one);
  }
  beganAt = Utility::GetSystemTime();
  bossDamage = 0;
  bossShare = 0;
  hasAllFallen = false;
  record.set_state(RoomState::PLAYING);
  record.set_winner_team_tag(Constants::TeamTag::NONE);
  SetTimer(map.timer);
  Begin();
  if (IsPlaying()) Enter(RoomState::PLAYING);
}

void RoomRun::Enter(int state) {
  record.set_state(state);
  toldRecord.clear();
  TellChanges();
}

// --- The play

bool RoomRun::IsPlaying() const { return record.state() == RoomState::PLAYING; }
bool RoomRun::HasWon() const { return record.winner_team_tag() != Constants::TeamTag::NONE; }
network::TRoomModeVariables& RoomRun::Variables() { return *record.mutable_mode_variables(); }

void RoomRun::SetTimer(double seconds) {
  record.set_timer(float(seconds));
  record.set_timer_until_at(seconds > 0 ? Utility::GetSystemTime() + seconds : 0);
  record.clear_timer_paused_at();
}

void RoomRun::SetVariable(EdgePlayer&, const std::string&, int) { throw Refusal{StatusCode::CANNOT_DO_NOW}; }

void RoomRun::SetModeVariable(const std::string& key, int value) {
  auto& all = *Variables().mutable_variables();
  auto known = std::ranges::find(all, key, &network::TRoomModeVariable::key);
  network::TRoomModeVariable& variable = known != all.end() ? *known : *all.Add();
  variable.set_key(key);
  variable.set_value(value);
}

void RoomRun::AddScore(EdgePlayer& player, int more) {
  room.GameOf(player).set_score(room.GameOf(player).score() + more);
  Variables().set_score(Variables().score() + more);
  record.set_score_sum(record.score_sum() + more);
}

EdgeUnit& RoomRun::Spawn(int unitID, Vec2 position, int level) {
  const ResourceUnit* row = ResourceUnit::Get(unitID);
  return room.Add({.dataID = unitID,
                   .level = std::max(level > 0 ? level : map.fieldLevel, 1),
                   .home = position,
                   .habit = row && row->ContainsTag(Tag::BOSS) ? HuntAloud : Hunt,
                   .speed = 1.8f,
                   .rest = 1,
                   .isCalled = true},
                  position);
}

void RoomRun::SpawnMonsters(int count, int level) {
  constexpr float radius = 4;
  const Vec2 middle = room.place.Entrance("Boss");
  for (int i = 0; i < count && map.monsterID.Has(); i++) {
    float angle = 2 * std::numbers::pi_v<float> * float(i) / float(count);
    const Vec2 place = room.place.Ground(middle + Vec2{std::cos(angle), std::sin(angle)} * radius);
    Spawn(map.monsterID.Get(i % map.monsterID.Count() + 1), place, level);
  }
}

EdgeUnit* RoomRun::SpawnBoss(int level) {
  if (map.bossID == 0) return nullptr;
  EdgeUnit& boss = Spawn(map.bossID, room.place.Entrance("Boss"), level);
  bossID = boss.ID();
  bossDamage = 0;
  bossShare = 0;
  bossStrength = 1;
  record.set_boss_max_hp(boss.record->max_hp());
  MatchBoss();
  return &boss;
}

void RoomRun::MatchBoss() {
  EdgeUnit* boss = room.Find(bossID);
  auto isFighter = [](const Participant& one) { return one.player && one.hasPaid && one.IsPlayed(); };
  const auto fighters = int(std::ranges::count_if(participants, isFighter));
  const float forEach = GameData::Get().GetFloat("PartyBossHealthPercent", 100) / 100;
  const float strength = std::max(1.0f, forEach * float(std::max(fighters, leastFighters)));
  if (!boss || boss->record->dead() || strength == bossStrength) return;
  const double left = double(boss->record->hp()) / double(boss->record->max_hp());
  boss->stats[size_t(UnitStat::HP)] *= strength / std::exchange(bossStrength, strength);
  boss->TakeStats();
  boss->record->set_hp(std::max<int64_t>(1, std::llround(left * double(boss->record->max_hp()))));
  room.UpdateUnit(*boss);
  record.set_boss_max_hp(boss->record->max_hp());
}

void RoomRun::RemoveMonsters() {
  for (EdgeUnit* monster : room.Monsters()) room.Remove(*monster);
}

EdgePlayer* RoomRun::PlayerBehind(const EdgeUnit& unit) const {
  for (EdgePlayer* player : room.Players()) {
    if (player == unit.player || player->Me().Player().id() == unit.nature.ownerID) return player;
  }
  return nullptr;
}

// In a fight against a boss only what it loses counts, so that the shares add up to its health.
void RoomRun::HandleHit(EdgeUnit& attacker, EdgeUnit& target, int64_t damage) {
  if (!isGame || !IsPlaying()) return;
  EdgePlayer* by = PlayerBehind(attacker);
  if (target.ID() == bossID) {
    bossDamage += damage;
    bossShare += Ratio(double(damage), double(record.boss_max_hp()));
  }
  if (by && (bossID == 0 || target.ID() == bossID)) room.GameOf(*by).set_damage(room.GameOf(*by).damage() + damage);
  Damaged(target, by, damage);
}

void RoomRun::HandleDeath(EdgeUnit& attacker, EdgeUnit& dead) {
  if (dead.player) Fell(*dead.player);
  if (!isGame || !IsPlaying() || dead.nature.ownerID) return;
  if (dead.IsGuarded()) return room.Guarded().empty() ? Lose() : void();
  EdgePlayer* by = PlayerBehind(attacker);
  if (by) room.GameOf(*by).set_kills(room.GameOf(*by).kills() + 1);
  if (dead.IsMonster()) Variables().set_kill(Variables().kill() + 1);
  Defeated(dead, by);
  if (IsPlaying() && dead.IsMonster() && room.Monsters().empty()) Cleared();
}

void RoomRun::Defeated(EdgeUnit& dead, EdgePlayer*) {
  if (dead.ID() == bossID) Win();
}

void RoomRun::Fell(EdgePlayer& player) {
  if (wakesInTown) return AwaitRespawn(player);
  if (!player.IsPlayed()) return StayDown(player);  // and costs the others no revival
  Variables().set_dead(Variables().dead() + 1);
  if (Variables().respawn() >= map.respawnCnt.Get(int(participants.size()))) return StayDown(player);
  Variables().set_respawn(Variables().respawn() + 1);
  AwaitRespawnHere(player, playerGetsUpAfter);
}

// Lines often break for a moment only.
bool RoomRun::ComesBackSoon(const Participant& one) {
  constexpr double soon = 15;  // seconds
  return !CharacterOf(one)->record->dead() && Utility::GetSystemTime() - one.awaySince < soon;
}

void RoomRun::Update() {
  if (!isGame) return;
  SendStrangersAway();
  HandOnStick();
  bool isTimed = record.timer() > 0 && record.timer_paused_at() == 0;
  if (IsPlaying() && isTimed && Utility::GetSystemTime() >= record.timer_until_at()) TimeUp();
  auto isUp = [this](const Participant& one) {
    return one.hasPaid && one.IsPlayed() && (one.player ? !IsDownForGood(one.player) : ComesBackSoon(one));
  };
  bool areAllDown = room.HasPlayers() && std::ranges::none_of(participants, isUp);
  if (!std::exchange(hasAllFallen, areAllDown) && areAllDown && IsPlaying()) AllFell();
  if (IsPlaying()) Step();
  TellChanges();
}

// Damage changes with every hit, and is told with whatever comes next.
void RoomRun::TellChanges() {
  network::TRoom plain = record;
  plain.clear_mode_variables();
  bool isRoomNew = Utility::Renew(toldRecord, plain.SerializeAsString());
  bool areVariablesNew = Utility::Renew(toldVariables, record.mode_variables().SerializeAsString());
  if (isRoomNew) {
    room.UpdateRoom();
  } else if (areVariablesNew) {
    network::ModeVariablesUpdated update;
    *update.mutable_mode_variables() = record.mode_variables();
    room.Tell(update);
  }
  for (EdgePlayer* player : room.Players()) {
    network::TPlayerGame game = room.GameOf(*player);
    game.clear_damage();
    std::string& told = toldPlayers[player->Me().Player().id()];
    if (Utility::Renew(told, game.SerializeAsString()) && !isRoomNew) room.Refresh(*player);
  }
}

// --- The end

void RoomRun::End(uint32_t winnerTeam) {
  if (!IsPlaying()) return;
  record.set_state(RoomState::WILL_ENDED);
  record.set_winner_team_tag(winnerTeam);
  record.set_elapsed_time(float(Utility::GetSystemTime() - beganAt));
  record.set_timer_paused_at(Utility::GetSystemTime());
  CountDamageOfOthers();
  Guard("room", "its result", [&] { Decided(); });
  for (Participant& one : participants) {
    if (one.hasPaid) Guard("room", "a result", [&] { SettleAtEnd(one); });
  }
  if (isGame) RemoveMonsters();
  ShowEnd();
}

void RoomRun::ShowEnd() {
  Enter(RoomState::WILL_ENDED);
  room.After(comeToRest, [this] {
    Enter(RoomState::ENDED);
    endShownAt = Utility::GetSystemTime();
    if (!playsAgain) return;
    room.After(readsResult, [this, end = endShownAt] {
      if (record.state() == RoomState::ENDED && endShownAt == end) Reset();
    });
  });
}

int RoomRun::Result() {
  switch (UnitOf(map)) {
    case Best::WIN:
      return HasWon();
    case Best::PERCENT:
      return HasWon() ? 100 : int(std::min(100 * bossShare, 99.0));
    default:
      return std::max(record.wave() - 1, 0);
  }
}

void RoomRun::Settle(Account& me, network::TPlayerGame&) {
  KeepBestResult(me, map, Result());
  Reward(me, DrawMapRewards(me, map, Result()));
  if (HasWon()) CountWins(me, map);
}

// What each has done and got stays for those who are still reading the result.
void RoomRun::Reset() {
  bossID = 0;
  record.set_wave(record.init_wave());
  record.clear_mode_variables();
  record.clear_score_sum();
  SetTimer(0);
  for (EdgePlayer* player : room.Players()) ReviveAtEntrance(*player);
  Enter(RoomState::IDLE);
}
