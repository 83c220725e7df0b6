/*
 * Changes a room's list of players and works out its timer and its boss's health. Players are told
 * apart by id alone, and AddPlayer keeps each id from being added twice.
 */
#include "net/records/Rooms.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "engine/base/Math.h"
#include "net/messages/rooms.pb.h"

using network::TPlayer;
using network::TRoom;
using namespace std::chrono;

static auto Find(auto& players, int64_t id) { return std::ranges::find(players, id, &TPlayer::id); }

bool AddPlayer(TRoom& room, const TPlayer& player) {
  if (FindPlayer(room, player.id())) return false;
  *room.add_players() = player;
  return true;
}

bool IsLevelLocked(const TRoom& room) { return room.param1() == 1; }

bool UpdatePlayer(TRoom& room, const TPlayer& player) {
  auto found = Find(*room.mutable_players(), player.id());
  if (found == room.mutable_players()->end()) return false;
  *found = player;
  return true;
}

bool RemovePlayer(TRoom& room, int64_t playerID) {
  auto& players = *room.mutable_players();
  auto rest = std::remove_if(players.begin(), players.end(), [&](auto& one) { return one.id() == playerID; });
  // Has to be asked before the erase, after which `rest` no longer marks the players that were cut
  // off.
  bool wasThere = rest != players.end();
  players.erase(rest, players.end());
  return wasThere;
}

// Points into the room itself, so it holds only until the list of players changes.
const TPlayer* FindPlayer(const TRoom& room, int64_t playerID) {
  auto found = Find(room.players(), playerID);
  return found == room.players().end() ? nullptr : &*found;
}

double TimerLeft(const TRoom& room, double now) {
  // With an end at 100 and a pause since 70 this is 30, whatever `now` says.
  return room.timer_until_at() - (room.timer_paused_at() > 0 ? room.timer_paused_at() : now);
}

float BossHealthLeft(const TRoom& room) {
  // Of 1000 health, 100 invalid damage and players with 300 and 200 leave 400, a share of 0.4.
  // Damage beyond the health makes this negative, which the clamp turns into 0.
  double left = double(room.boss_max_hp()) - double(room.invalid_damage());
  for (auto& player : room.players()) left -= double(player.game().damage());
  return Clamp01(float(Ratio(left, double(room.boss_max_hp()))));
}
