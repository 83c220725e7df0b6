// The boss that is not meant to fall: the damage counts, for the week's grades and for the board.
#include "core/RankingIDs.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Scores.h"

namespace {

class WorldBoss final : public RoomRun {
  using RoomRun::RoomRun;

  void Settle(Account& me, network::TPlayerGame& game) override {
    if (isCutShort) return;  // the price comes back
    CountDeed(me, {Tag::ACH_RAID_GLOBAL_DAMAGE, map.id, game.damage()});
    if (game.damage() > 0) RaiseScore(me, RankingIDs::MODE_RAID_GLOBAL, game.damage());
  }
};

const ModeOf<WorldBoss> worldBoss{MapType::RAID_GLOBAL};

}  // namespace
