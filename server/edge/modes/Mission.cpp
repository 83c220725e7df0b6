// Mission rooms: the map's monsters, then its boss if it has one. The mission's goals count the defeats by themselves.
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceMap.h"
#include "net/messages/field.pb.h"
#include "rules/Missions.h"
#include "server/Players.h"
#include "server/edge/Buffs.h"
#include "server/edge/RoomRun.h"
#include "server/edge/games.pb.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"

namespace {

constexpr int monsters = 6;

class Mission final : public RoomRun {
  using RoomRun::RoomRun;

  void Admit(EdgePlayer& player) override {
    Demand(IsMissionOn(player.Me(), map, ServerDate()));
    RoomRun::Admit(player);
  }

  // The ticket of a world is for its opening, which the fields ask for.
  Bill Price(Account& me) override { return map.world > 0 ? Bill() : RoomRun::Price(me); }

  void Begin() override {
    for (EdgePlayer* player : room.Players()) UseUpEntry(player->Me());
    map.monsterID.Has() ? SpawnMonsters(monsters) : Cleared();
  }

  // Goals that add up open it as often as they were reached.
  void UseUpEntry(Account& account) {
    for (int id : map.achievementIDs) {
      const ResourceAchievement* goal = ResourceAchievement::Get(id);
      if (!goal || !goal->ContainsTag(Tag::ACCUMULATE)) continue;
      UseUpGoal(account, *goal);
      account.Kept<network::TStake>().add_entries(id);
    }
  }

  // The map's scene makes a monster rage: State 2.
  void Triggered(const network::UnitTriggered& trigger) override {
    constexpr int rage = 3003;
    if (trigger.variable_key() != "State" || trigger.variable_value() != 2) return;
    for (EdgeUnit* unit : room.Monsters()) {
      if (unit->record->data_id() == trigger.unit_data_id()) AddBuff(room, *unit, rage);
    }
  }

  void Cleared() override {
    if (!SpawnBoss()) Win();
  }

  // Where the map's scene leads on, no result tells it.
  void Decided() override {
    if (map.type != MapType::MISSION_WITH_SCENE || HasWon()) return;
    for (const Participant& one : participants) Announce(one.account, "Result_Lose");
  }
};

const ModeOf<Mission> mission{MapType::MISSION, MapType::MISSION_WITH_SCENE};

}  // namespace
