// Mission rooms: the map's monsters, then its boss if it has one. The mission's goals count the defeats by themselves.
#include "server/edge/RoomRun.h"

namespace {

constexpr int monsters = 6;

class Mission final : public RoomRun {
  using RoomRun::RoomRun;

  // The ticket of a world is for its opening, which the fields ask for.
  Bill Price() override { return map.world > 0 ? Bill() : RoomRun::Price(); }

  void Begin() override { map.monsterID.Has() ? SpawnMonsters(monsters) : Cleared(); }

  void Cleared() override {
    if (!SpawnBoss()) Win();
  }
};

const ModeOf<Mission> mission{MapType::MISSION, MapType::MISSION_WITH_SCENE};

}  // namespace
