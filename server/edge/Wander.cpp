#include <algorithm>
#include <cmath>

#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Habits.h"

using Utility::GetRandomRange;

constexpr float near = 2.5f;

static const EdgeUnit* NearestPlayer(const EdgeRoom& room, const EdgeUnit& unit) {
  const EdgeUnit* nearest = nullptr;
  float distance = near;
  for (const EdgePlayer* player : room.Players()) {
    float one = Distance(player->unit->position, unit.position);
    if (one >= distance) continue;
    nearest = player->unit;
    distance = one;
  }
  return nearest;
}

void Wander(EdgeRoom& room, EdgeUnit& unit) {
  if (unit.velocity != Vec2()) {
    unit.restUntil = room.time + unit.nature.rest * GetRandomRange(room.luck, 0.4f, 1.6f);
  } else if (const EdgeUnit* player = NearestPlayer(room, unit)) {
    if ((player->position.x < unit.position.x) != (unit.facing.x < 0)) room.LookAt(unit, player->position);
  } else if (room.time >= unit.restUntil) {
    float angle = GetRandomRange(room.luck, 0, 2 * std::numbers::pi_v<float>);
    float way = GetRandomRange(room.luck, 0.3f, 1) * unit.nature.range;
    room.WalkTo(unit, unit.nature.home + Vec2{std::cos(angle), std::sin(angle)} * way);
  }
}

void LiveInNest(EdgeRoom& room, EdgeUnit& unit) {
  constexpr double apart = 7, together = 6;
  constexpr float ring = 1.1f;
  const Vec2 home = unit.nature.home;
  const double moment = std::fmod(room.time + std::abs(home.x * 3 + home.y), apart + together);  // each nest its own
  std::vector<EdgeUnit*> mates = room.Monsters();
  std::erase_if(mates, [home](const EdgeUnit* one) { return one->nature.home != home || one->preyID; });
  if (moment < apart || mates.size() < 2) return Wander(room, unit);
  if (unit.velocity != Vec2()) return;
  const float place = float(std::ranges::find(mates, &unit) - mates.begin()) / float(mates.size());
  const float angle = 2 * std::numbers::pi_v<float> * place;
  const Vec2 seat = home + Vec2{std::cos(angle), std::sin(angle)} * ring;
  Distance(unit.position, seat) > ring / 2 ? room.WalkTo(unit, seat) : room.LookAt(unit, home);
}
