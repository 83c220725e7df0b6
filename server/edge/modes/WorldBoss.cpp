// The boss that comes at the hours of the tunable `EntryHours_MAPID`. It is not meant to fall: the damage counts, for
// the week's grades and for the board.
#include "core/RankingIDs.h"
#include "data/GameData.h"
#include "net/messages/rooms.pb.h"
#include "rules/Entry.h"
#include "rules/Modes.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Scores.h"
#include "server/world/travel/MapInfo.h"

namespace {

const std::vector<int>& HoursOf(const ResourceMap& map) {
  return GameData::Get().GetIntArray("EntryHours_" + std::to_string(map.id));
}

void TellHours(Account&, const ResourceMap& map, network::TMapStub& info) {
  if (map.type == MapType::RAID_GLOBAL) info.mutable_hours()->Add(HoursOf(map).begin(), HoursOf(map).end());
}

class WorldBoss final : public RoomRun {
  using RoomRun::RoomRun;

  void Admit(EdgePlayer& player) override {
    if (GetEntryTime(HoursOf(map), map.joinableUntil, ServerSeconds()) > ServerSeconds()) {
      throw notAtThisHour;
    }
    RoomRun::Admit(player);
  }

  void Settle(EdgePlayer& player) override {
    const int64_t damage = room.GameOf(player).damage();
    CountDeed(player.Me(), {Tag::ACH_RAID_GLOBAL_DAMAGE, map.id, damage});
    if (damage > 0) RaiseScore(player.Me(), RankingIDs::MODE_RAID_GLOBAL, damage);
  }
};

const ModeOf<WorldBoss> worldBoss{MapType::RAID_GLOBAL};
const MapInfoSource hours{TellHours};

}  // namespace
