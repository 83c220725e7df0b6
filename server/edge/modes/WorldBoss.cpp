// The boss that is not meant to fall: the damage counts, for the week's grades and for the board.
#include "core/RankingIDs.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Scores.h"

namespace {

class WorldBoss final : public RoomRun {
  using RoomRun::RoomRun;

  void Settle(EdgePlayer& player) override {
    const int64_t damage = room.GameOf(player).damage();
    CountDeed(player.Me(), {Tag::ACH_RAID_GLOBAL_DAMAGE, map.id, damage});
    if (damage > 0) RaiseScore(player.Me(), RankingIDs::MODE_RAID_GLOBAL, damage);
  }
};

const ModeOf<WorldBoss> worldBoss{MapType::RAID_GLOBAL};

}  // namespace
