// Raids: the boss against the clock. On a map with `MaxWave` its monsters come first, each wave stronger than the last.
#include "core/TownMap.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "net/messages/progress.pb.h"
#include "net/messages/rooms.pb.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/edge/Buffs.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/RaidCompany.h"
#include "server/model/Scores.h"

namespace {

constexpr int monstersInWave = 4;

class Raid : public RoomRun {
 public:
  explicit Raid(EdgeRoom& room) : RoomRun(room) {
    leastFighters = map.maxPlayers;
    admitsResidents = map.maxPlayers > 1;
  }

 private:
  void Entered(EdgePlayer& player) override {
    if (admitsResidents) company.Receive(player);
  }
  std::unique_ptr<Resident> Welcome(LocalServers& servers, Account& one, Vec2) override {
    return company.MakeMate(servers, one);
  }

  void Begin() override {
    company.Begin();
    record.set_wave(1);
    CallWave();
  }

  void CallWave() {
    int level = map.fieldLevel + record.wave() - 1;
    record.wave() < map.maxWave ? SpawnMonsters(monstersInWave, level) : void(SpawnBoss(level));
    const ResourceMap::Wave* wave = Utility::TryGet(map.waves, record.wave() - 1);
    if (!wave || wave->buffID == 0) return;
    for (EdgeUnit* monster : room.Monsters()) AddBuff(room, *monster, wave->buffID);
  }

  void Damaged(EdgeUnit& target, EdgePlayer* by, int64_t damage) override { company.HandleHit(target, by, damage); }
  void Defeated(EdgeUnit&, EdgePlayer*) override {}

  void Cleared() override {
    record.set_wave(record.wave() + 1);
    bossID ? Win() : CallWave();
  }

  // On the board the quicker is the better: the score is the seconds that were left.
  void Settle(Account& me, network::TPlayerGame& game) override {
    RoomRun::Settle(me, game);
    if (!ShowsResult() && game.rewards().empty()) Announce(me, "RaidResult_RewardsFailed");
    if (HasWon() && map.rankingID > 0) RaiseScore(me, map.rankingID, int64_t(float(map.timer) - record.elapsed_time()));
  }

  // Without one the map leads to town, where there is time to read what was won.
  bool ShowsResult() const { return map.type != MapType::ONI_ROOM; }

  void Left(Account& me) override {
    network::ShowGotItems won;
    *won.mutable_items() = room.GameOf(me.Player().id()).rewards();
    auto* player = static_cast<WorldPlayer*>(me.client);
    if (ShowsResult() || IsPlaying() || won.items().empty() || !player) return;
    EdgeRooms& rooms = player->servers.rooms;
    rooms.For(MapIDs::LOBBY).After(0, [&rooms, id = me.Player().id(), won] {
      if (EdgePlayer* winner = rooms.FindPlayer(id)) winner->Send(won);
    });
  }

  RaidCompany company{room};
};

// At an event each monster brings points.
class EventWaves final : public Raid {
  using Raid::Raid;

  void Defeated(EdgeUnit& dead, EdgePlayer* by) override {
    if (by) AddScore(*by, dead.ID() == bossID ? 10 : 1);
  }
};

const ModeOf<Raid> raid{MapType::RAID_GOD, MapType::ONI_ROOM};
const ModeOf<EventWaves> eventWaves{MapType::EVENT_WAVE};

}  // namespace
