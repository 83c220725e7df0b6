#include "server/edge/EdgeRoom.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/Clock.h"
#include "core/RoomMode.h"
#include "engine/base/Guard.h"
#include "net/Envelope.h"
#include "net/messages/field.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Units.h"
#include "rules/Dice.h"
#include "server/Accounts.h"
#include "server/Players.h"
#include "server/accounts.pb.h"
#include "server/edge/Buffs.h"
#include "server/edge/Demands.h"
#include "server/edge/Habits.h"
#include "server/edge/Pets.h"
#include "server/edge/RoomRun.h"
#include "server/edge/Stats.h"
#include "server/edge/Variants.h"
#include "server/edge/games.pb.h"

constexpr float step = 0.1f;
constexpr double repeatMoves = 0.25;   // seconds; clients guess on for half a second
constexpr double emptyFor = 60;        // seconds: who lost the connection finds the room as it was
constexpr size_t compressFrom = 1000;  // bytes

EdgeRoom::EdgeRoom(Place given, int64_t id, int64_t& lastUnitID)
    : place(std::move(given)),
      record(new network::TRoom),
      luck(Dice::Between(1, INT32_MAX)),
      lastUnitID(lastUnitID),
      news(new network::PackedUnitPackets) {
  record->set_id(id);
  record->set_mode(place.mode);
  record->set_map_id(place.mapID);
  record->set_max_players(place.maxPlayers);
  record->set_created_at(uint32_t(Utility::GetSystemTime()));
  run = RoomRun::For(*this);
  for (const Inhabitant& one : place.inhabitants) {
    if (one.team == Constants::TeamTag::ENEMY && !run->hasResidents) continue;
    for (int i = 0; i < one.count; i++) Add(one, one.home + Vec2{float(i), float(i % 2)});
  }
  KeepVariant(*this);
}

EdgeRoom::~EdgeRoom() = default;

bool EdgeRoom::HasPlayers() const { return std::ranges::any_of(players, &EdgePlayer::IsPlayed); }
bool EdgeRoom::IsFull() const {
  return std::ranges::count_if(run->participants, &Participant::IsPlayed) >= place.maxPlayers;
}
bool EdgeRoom::IsDeserted() const { return run->participants.empty() && !(run->outlastsPlayers && run->IsPlaying()); }

bool EdgeRoom::IsOver() const {
  if (!IsDeserted()) return false;
  return run->isGame || record->is_private() || time - leftAt > emptyFor;
}

// --- Players

network::TPlayerGame& EdgeRoom::GameOf(const EdgePlayer& player) { return GameOf(player.Me().Player().id()); }

network::TPlayerGame& EdgeRoom::GameOf(int64_t playerID) {
  auto& game = games[playerID];
  if (!game) game = std::make_unique<network::TPlayerGame>();
  return *game;
}

void EdgeRoom::ClearGame(int64_t playerID) {
  network::TPlayerGame fresh;
  if (GameOf(playerID).has_team()) fresh.set_team(GameOf(playerID).team());
  GameOf(playerID) = fresh;
}

network::TPlayer EdgeRoom::Shown(const EdgePlayer& player) {
  const network::TPlayer& all = player.Me().Player();
  network::TPlayer shown;
  shown.set_id(all.id());
  *shown.mutable_public_() = all.public_();
  *shown.mutable_game() = all.game();
  shown.mutable_game()->set_power(PowerOf(player.Me()));
  shown.mutable_game()->MergeFrom(GameOf(player));
  *shown.mutable_clothes() = all.clothes();
  return shown;
}

// With the boss that has felled him. Who comes much stronger from elsewhere tries again: some need it for their way on.
// Who has only lost the line goes on as before: he may be asleep, and without tickets one more fall would end his hunt.
static void KeepPeace(Account& one, EdgeUnit& unit, int mapID, bool wasHere) {
  constexpr float grown = 1.25f;
  auto& defeat = one.Kept<network::TDefeat>();
  if (defeat.map_id() != mapID) return;
  if (!wasHere && PowerOf(one) >= grown * defeat.power()) return defeat.Clear();
  unit.record->set_team_tag(Constants::TeamTag::PLAYER | truce);
}

void EdgeRoom::Enter(EdgePlayer& player, Vec2 position) {
  network::TPlayer& account = player.Me().Player();
  const bool wasHere = account.public_().current_map_id() == place.mapID;
  account.mutable_public_()->set_current_map_id(place.mapID);

  const bool isBack = run->IsAway(account.id());
  if (!isBack && player.IsPlayed()) run->MakeRoom();
  EdgeUnit& unit = isBack ? *run->CharacterOf(*run->Find(account.id())) : Add(BesideOthers(position, player));
  KeepPeace(player.Me(), unit, place.mapID, wasHere);
  unit.Become(player.Me());
  player.Me().Record().set_pos_x(unit.position.x);  // killed servers know no later place
  player.Me().Record().set_pos_y(unit.position.y);
  if (!isBack) {
    unit.Heal();
    games.erase(account.id());
  }
  unit.player = &player;
  player.unit = &unit;
  player.room = this;
  player.introducedTo.clear();
  player.isWelcomed = false;
  if (!run->isGame) {
    for (auto [buffID, until] : std::exchange(player.Me().buffs, {})) {
      const double left = until - Utility::GetSystemTime();
      if (left > 0) AddBuff(*this, unit, buffID, left);
    }
  }
  Guard("room", "an arrival", [&] { isBack ? run->HandleReturned(player) : run->HandleEntered(player); });

  network::UnitJoined unitJoined;
  *unitJoined.mutable_unit() = unit.Whole();
  Tell(unitJoined);
  network::PlayerJoined playerJoined;
  *playerJoined.mutable_player() = Shown(player);
  player.shown = playerJoined.player().SerializeAsString();
  Tell(playerJoined);
  players.push_back(&player);
  ChooseMaster();
}

network::JoinRoom_Result EdgeRoom::Introduce(EdgePlayer& player) {
  network::JoinRoom_Result result;
  result.set_status(0);
  *result.mutable_room() = Whole();
  player.introducedTo = result.room().SerializeAsString();
  if (run->Find(player.Me().Player().id())->seesEnd) result.mutable_room()->set_state(RoomState::WILL_ENDED);
  *result.mutable_me() = Shown(player);
  return result;
}

void EdgeRoom::Welcome(EdgePlayer& player) {
  if (player.introducedTo.empty())
    player.Send(Introduce(player));
  else if (Whole().SerializeAsString() != player.introducedTo)  // others have come or gone in the same turn
    ShowState(player, record->state());
  player.isWelcomed = true;
  network::WelcomeField welcome;
  welcome.mutable_field()->set_id(record->id());
  welcome.mutable_field()->set_data_id(place.mapID);
  welcome.mutable_field()->set_seed(int32_t(record->id()));
  *welcome.mutable_me() = player.unit->Whole();
  for (const EdgeUnit& unit : units) {
    if (&unit != player.unit && !unit.isGone) *welcome.add_units() = unit.Whole();
  }
  player.Send(welcome);
}

void EdgeRoom::Leave(EdgePlayer& player) { Go(player, false); }
void EdgeRoom::Lose(EdgePlayer& player) {
  const bool mayComeBack = player.Me().Record().has_login();  // the account is not deleted
  if (!run->holdsPlaces && run->IsPlaying()) player.Me().missed = "SentOut_TimeIsLeft";
  if (!run->isGame && player.unit->record->dead()) player.Me().missed = "SentOut_Fell";
  Go(player, mayComeBack && run->HoldsPlaces());
}

void EdgeRoom::Go(EdgePlayer& player, bool keepsPlace) {
  network::TAccount& account = player.Me().Record();
  account.set_pos_x(player.unit->position.x);
  account.set_pos_y(player.unit->position.y);
  if (player.unit->record->dead()) account.clear_pos_x();  // then the next login leads to town
  for (const auto& buff : player.unit->record->buffs().buffs()) {
    if (!run->isGame) player.Me().buffs.emplace_back(buff.data_id(), buff.until_at());
  }
  keepsPlace ? Keep(*player.unit) : Remove(*player.unit);
  std::erase(players, &player);
  player.unit = nullptr;
  player.room = nullptr;
  leftAt = time;

  network::PlayerLeft left;
  left.set_player_id(account.player().id());
  Tell(left);
  Guard("room", "a departure", [&] { keepsPlace ? run->HandleLost(player) : run->HandleLeft(left.player_id()); });
  ChooseMaster();
}

void EdgeRoom::ChooseMaster() {
  if (record->master_player_id() == run->MasterID()) return;
  record->set_master_player_id(run->MasterID());
  UpdateRoom();
}

void EdgeRoom::Keep(EdgeUnit& unit) {
  unit.player = nullptr;
  unit.nature.team = Constants::TeamTag::NEUTRAL;  // no monster, and it stays where it falls
  unit.nature.getsUp = true;
  unit.velocity = {};
  unit.goal = unit.position;
  unit.record->set_state(0);
}

void EdgeRoom::Refresh(EdgePlayer& player) {
  EdgeUnit& unit = *player.unit;
  std::string before = unit.record->SerializeAsString();
  unit.Become(player.Me());
  if (unit.record->SerializeAsString() != before) UpdateUnit(unit);

  network::RoomPlayerUpdated update;
  *update.mutable_player() = Shown(player);
  std::string shown = update.player().SerializeAsString();
  if (std::exchange(player.shown, shown) != shown) Tell(update);
}

// --- Units

// Nobody appears on somebody else's feet or name.
Vec2 EdgeRoom::BesideOthers(Vec2 wanted, const EdgePlayer& who) const {
  constexpr Vec2 ownRoom{4.5f, 2.6f};  // with pets to both sides
  constexpr float turn = 2.4f;
  constexpr int mostTries = 40;
  Vec2 free = wanted;
  auto isTaken = [&](const EdgePlayer* one) {
    if (one == &who) return false;
    const Vec2 way = one->unit->position - free;
    return Vec2{way.x / ownRoom.x, way.y / ownRoom.y}.Length() < 0.9f;
  };
  for (int i = 1; std::ranges::any_of(players, isTaken) || (i > 1 && !place.IsFree(free)); i++) {
    if (i == mostTries) return wanted;
    free = wanted + ownRoom * Vec2{std::cos(turn * float(i)), std::sin(turn * float(i))} * std::sqrt(float(i));
  }
  return free;
}

EdgeUnit& EdgeRoom::Add(Vec2 position) {
  EdgeUnit& unit = units.emplace_back(++lastUnitID);
  unit.position = place.Ground(position);
  return unit;
}

EdgeUnit& EdgeRoom::Add(const Inhabitant& one, Vec2 position) {
  EdgeUnit& unit = Add(position);
  unit.Become(one);
  Strengthen(unit, run->map);
  unit.Heal();
  unit.restUntil = time + Utility::GetRandomRange(luck, 0, one.rest);
  network::UnitJoined joined;
  *joined.mutable_unit() = unit.Whole();
  Tell(joined);
  return unit;
}

void EdgeRoom::Remove(EdgeUnit& unit) {
  unit.isGone = true;
  network::UnitLeft left;
  left.set_unit_id(unit.ID());
  Tell(left);
}

EdgeUnit* EdgeRoom::Find(int64_t unitID) {
  auto found = std::ranges::find_if(units, [&](auto& unit) { return unit.ID() == unitID && !unit.isGone; });
  return found == units.end() ? nullptr : &*found;
}

std::vector<EdgeUnit*> EdgeRoom::Alive(bool (EdgeUnit::*isOne)() const) {
  std::vector<EdgeUnit*> alive;
  for (EdgeUnit& unit : units) {
    if ((unit.*isOne)() && !unit.isGone && !unit.record->dead()) alive.push_back(&unit);
  }
  return alive;
}

std::vector<EdgeUnit*> EdgeRoom::Monsters() { return Alive(&EdgeUnit::IsMonster); }
std::vector<EdgeUnit*> EdgeRoom::Guarded() { return Alive(&EdgeUnit::IsGuarded); }

void EdgeRoom::LookAt(EdgeUnit& unit, Vec2 point) {
  Vec2 facing = (point - unit.position).Normalized();
  if (facing == Vec2() || facing == unit.facing) return;
  unit.facing = facing;
  unit.hasMoved = true;
}

void EdgeRoom::WalkTo(EdgeUnit& unit, Vec2 goal) {
  unit.goal = place.Inside(goal);
  if (unit.goal == unit.position) return;
  unit.velocity = (unit.goal - unit.position).Normalized() * unit.record->move_speed();
  unit.record->set_state(UnitState::RUNNING);
  unit.hasMoved = true;
  LookAt(unit, unit.goal);
}

// Around what stands in the way, as long as that brings it nearer; else it stays there.
void EdgeRoom::Steer(EdgeUnit& unit) {
  constexpr float ahead = 0.5f;
  constexpr float turns[] = {0, 0.5f, -0.5f, 1, -1};  // radians
  if (unit.velocity == Vec2() || unit.nature.flies || !place.IsFree(unit.position)) return;
  Vec2 way = (unit.goal - unit.position).Normalized(), before = unit.velocity;
  unit.velocity = {};
  for (float turn : turns) {
    Vec2 turned{way.x * std::cos(turn) - way.y * std::sin(turn), way.x * std::sin(turn) + way.y * std::cos(turn)};
    if (!place.IsFree(unit.position + turned * ahead)) continue;
    unit.velocity = turned * unit.record->move_speed();
    break;
  }
  if (unit.velocity == Vec2()) unit.record->set_state(0);
  unit.hasMoved |= Distance(unit.velocity, before) > 0.01f;
}

void EdgeRoom::Move(EdgeUnit& unit) {
  Steer(unit);
  if (Distance(unit.position, unit.goal) > unit.velocity.Length() * step) {
    unit.position += unit.velocity * step;
  } else if (unit.velocity != Vec2()) {
    unit.position = unit.goal;
    unit.velocity = {};
    unit.record->set_state(0);
    unit.hasMoved = true;
  }
  bool isDue = unit.velocity != Vec2() && time - unit.toldAt >= repeatMoves;
  if (!unit.hasMoved && !isDue) return;
  unit.hasMoved = false;
  unit.toldAt = time;
  *news->add_unit_moves() = unit.Movement();
}

// --- What players hear

void EdgeRoom::Tell(const google::protobuf::Message& message, const EdgePlayer* except) {
  if (players.empty()) return;
  Guard("room", "what it tells", [&] {
    const std::string frame = MakeFrame(Utility::MakePacket(message));
    for (EdgePlayer* player : players) {
      if (player != except && player->isWelcomed) player->SendFrame(frame);
    }
  });
}

void EdgeRoom::UpdateUnit(const EdgeUnit& unit, bool fixPosition) {
  auto& update = *news->add_unit_updates();
  *update.mutable_unit() = unit.Whole();
  update.set_fix_position(fixPosition);
}

network::TRoom EdgeRoom::Whole() {
  network::TRoom whole = *record;
  for (EdgePlayer* player : players) *whole.add_players() = Shown(*player);
  return whole;
}

void EdgeRoom::UpdateRoom() {
  network::RoomUpdated update;
  *update.mutable_room() = Whole();
  Tell(update);
}

void EdgeRoom::ShowState(EdgePlayer& player, int state) {
  network::RoomUpdated update;
  *update.mutable_room() = Whole();
  update.mutable_room()->set_state(state);
  player.Send(update);
}

void EdgeRoom::SendNews() {
  std::string bytes = news->SerializeAsString();
  if (bytes.size() >= compressFrom) {
    network::CompressedPackedUnitPackets packed;
    packed.set_packet(Utility::Compress(bytes, 1));
    Tell(packed);
  } else if (!bytes.empty()) {
    Tell(*news);
  }
  news->Clear();
}

// --- Time

void EdgeRoom::After(double seconds, std::function<void()> call) {
  timers.push_back({time + seconds, std::move(call)});
}

void EdgeRoom::RunTimers() {
  for (Timer& timer : std::exchange(timers, {})) {
    if (timer.due > time)
      timers.push_back(std::move(timer));
    else
      Guard("room", "a timer", timer.call);
  }
}

void EdgeRoom::Update(double seconds) {
  Guard("room", "places that are held", [&] { run->GiveUpPlaces(); });
  if (run->StandsStill()) return;
  time += seconds;
  RunTimers();
  for (untilStep -= seconds; untilStep <= 0; untilStep += step) {
    if (!IsDeserted()) Guard("room", "its run", [&] { run->Update(); });
    for (EdgeUnit& unit : units) {
      if (unit.record->dead() || unit.isGone) continue;
      if (unit.player) Guard("room", "a player's rest", [&] { Recover(*this, unit); });
      if (unit.player) Guard("room", "a player's pets", [&] { CallPets(*this, unit); });
      if (!unit.nature.habit) continue;
      Guard("room", "a habit", [&] { unit.nature.habit(*this, unit); });
      Move(unit);
    }
  }
}

void EdgeRoom::EndTurn() {
  SendNews();
  for (EdgePlayer* player : players) {
    if (!player->isWelcomed) Welcome(*player);
  }
  units.remove_if([](EdgeUnit& unit) { return unit.isGone; });
}
