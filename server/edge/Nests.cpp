#include "server/edge/Nests.h"

#include <algorithm>

#include "core/Clock.h"
#include "data/GameData.h"
#include "engine/base/Guard.h"
#include "net/messages/units.pb.h"
#include "server/Accounts.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"

using Utility::GetRandomRange;

namespace {

constexpr double untilNext = 0.4;       // seconds until the next one comes for a hunter
constexpr int enough = 14;              // around one,
constexpr int least = 3;                // and in sight
constexpr Vec2 middleOfSight{0, 2.5f};  // seen from a hunter, whose thumbs hide what is below
constexpr float around = 12, sight = 7.5f;
constexpr float reach = 8, tooNear = 4;  // what a hunter throws goes no farther

int CountAround(const std::vector<EdgeUnit*>& monsters, Vec2 place, float distance) {
  return int(std::ranges::count_if(monsters, [&](auto* one) { return Distance(one->position, place) < distance; }));
}

bool IsAwayFromAll(const EdgeRoom& room, Vec2 nest, float distance) {
  return std::ranges::none_of(room.Players(), [&](const auto* one) {
    return one->IsPlayed() && Distance(one->unit->position, nest) < distance;
  });
}

// Among those near the hunter, one where the fewest are.
const Inhabitant* ChooseNest(EdgeRoom& room, const std::vector<EdgeUnit*>& monsters, Vec2 middle, float farthest,
                             float nearest) {
  constexpr float ownRoom = 2.5f;
  const Inhabitant* best = nullptr;
  float fewest = INFINITY;
  for (const Inhabitant& nest : room.place.inhabitants) {
    if (!nest.isOfNest || Distance(nest.home, middle) > farthest || !IsAwayFromAll(room, nest.home, nearest)) continue;
    const float there = float(CountAround(monsters, nest.home, ownRoom)) + GetRandomRange(room.luck, 0, 1);
    if (there >= fewest) continue;
    fewest = there;
    best = &nest;
  }
  return best;
}

// Beyond the least they come where the hunter does not reach them yet, so that the hunt goes on from nest to nest.
const Inhabitant* NextFor(EdgeRoom& room, const std::vector<EdgeUnit*>& monsters, Vec2 hunter) {
  const Vec2 middle = hunter + middleOfSight;
  if (CountAround(monsters, middle, sight) < least) {
    const Inhabitant* near = ChooseNest(room, monsters, middle, sight, tooNear);
    if (near || !monsters.empty()) return near;
    return ChooseNest(room, monsters, middle, INFINITY, tooNear);  // else Auto would stand there for good
  }
  return CountAround(monsters, middle, around) < enough ? ChooseNest(room, monsters, middle, around, reach) : nullptr;
}

Vec2 Beside(EdgeRoom& room, Vec2 nest) {
  constexpr float most = 2;
  const Vec2 place = nest + Vec2{GetRandomRange(room.luck, -most, most), GetRandomRange(room.luck, -most, most)};
  return room.place.IsFree(place) ? place : nest;
}

void Fill(EdgeRoom& room) {
  std::vector<EdgeUnit*> monsters = room.Monsters();
  std::erase_if(monsters, [](const EdgeUnit* one) { return !one->nature.isOfNest; });
  for (const EdgePlayer* player : room.Players()) {
    const bool isHunter = player->IsPlayed() && !player->unit->record->dead();  // residents take what is left over
    if (const Inhabitant* nest = isHunter ? NextFor(room, monsters, player->unit->position) : nullptr) {
      monsters.push_back(&room.Add(*nest, Beside(room, nest->home)));
    }
  }
}

struct Pace {
  float rewards = 24, force = 0.5f;
};

Pace PaceOf(const EdgeRoom& room) {
  const std::vector<float>& own = GameData::Get().GetFloatArray("Hunting_" + std::to_string(room.place.mapID));
  return own.size() == 2 ? Pace{own[0], own[1]} : Pace();
}

}  // namespace

void KeepNests(EdgeRoom& room) {
  Guard("room", "its nests", [&] { Fill(room); });
  room.After(untilNext, [&room] { KeepNests(room); });
}

// It is the player's and not the character's: else who leaves and comes back would always find all of it.
float ShareOfReward(const EdgeRoom& room, Account& hunter, float part) {
  constexpr float most = 6, plenty = 2;
  const double now = Utility::GetSystemTime(),
               grown = (now - std::exchange(hunter.rewardedAt, now)) * PaceOf(room).rewards / 60;
  hunter.rewardsLeft = std::clamp(hunter.rewardsLeft + float(grown), 0.0f, most);
  const float share = std::min(hunter.rewardsLeft / plenty, 1.0f) * part;
  hunter.rewardsLeft -= share;
  return share;
}

float ForceOfEach(const EdgeRoom& room) { return PaceOf(room).force; }
