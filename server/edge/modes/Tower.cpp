// The moonlight tower: one floor a run, and only the one above the highest that was cleared, which the key remembers.
#include "server/edge/modes/Tower.h"

#include "data/MapType.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Parameters.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "server/model/Maps.h"
#include "server/model/Scores.h"

namespace {

constexpr int monstersOnFloor = 5;

class Tower final : public RoomRun {
  using RoomRun::RoomRun;

  const ResourceMap::Wave& Floor() const {
    const ResourceMap::Wave* wave = Utility::TryGet(map.waves, record.init_wave() - 1);
    if (!wave) throw Refusal{StatusCode::BAD_REQUEST};
    return *wave;
  }

  Bill Price(Account&) override { return {{map.ticket, Floor().cost}}; }

  void Admit(EdgePlayer& player) override {
    if (Floor().floor != FloorsClimbed(RecordOf(player.Me(), map.ticket)) + 1) {
      throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_JoinMoonlightTower_NotPlayable"};
    }
    RoomRun::Admit(player);
  }

  void Begin() override {
    int level = map.fieldLevel + (Floor().floor - 1) * levelsAFloor;
    Floor().boss ? void(SpawnBoss(level)) : SpawnMonsters(monstersOnFloor, level);
  }

  void Cleared() override { Win(); }

  void Settle(Account& me, network::TPlayerGame&) override {
    if (!HasWon()) return;
    const int floor = Floor().floor;
    FloorsClimbed.Set(RecordOf(me, map.ticket), floor);
    if (const AddItemGroup* rewards = FindRewardGroup(map, floor)) Reward(me, Draw(me, rewards->addItems.Values()));
    if (map.rankingID > 0) RaiseScore(me, map.rankingID, floor);
    CountWins(me, map);
  }
};

const ModeOf<Tower> tower{MapType::MOONLIGHT};

}  // namespace
