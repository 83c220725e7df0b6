// The tutorial's room, one for each player. The client directs: it calls those who belong to the map, and wakes the
// boss.
#include <cmath>

#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "net/AchIDs.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/edge/Habits.h"
#include "server/edge/RoomRun.h"
#include "server/edge/Triggers.h"
#include "server/edge/games.pb.h"
#include "server/model/Goals.h"

namespace {

constexpr int largestPack = 5;

// Minds its own business until somebody comes near or hurts it.
void Lurk(EdgeRoom& room, EdgeUnit& unit) {
  constexpr float notices = 5;
  auto isNear = [&](const EdgePlayer* one) { return Distance(one->unit->position, unit.position) < notices; };
  unit.preyID || std::ranges::any_of(room.Players(), isNear) ? Hunt(room, unit) : Wander(room, unit);
}

void Stay(EdgeRoom&, EdgeUnit&) {}

class Tutorial final : public RoomRun {
 public:
  explicit Tutorial(EdgeRoom& room) : RoomRun(room) {
    isGame = startsByItself = playsAgain = false;
    lendsWeapons = true;
  }

  void Admit(EdgePlayer& player) override {
    if (HasAchieved(player.Me(), AchIDs::TUTORIAL_ENDED)) throw Refusal{StatusCode::ALREADY_TUTORIAL_CLEARED};
  }
  void Entered(EdgePlayer&) override { record.set_is_private(true); }

  // Nobody falls here.
  void Damaged(EdgeUnit& target, EdgePlayer*, int64_t) override {
    if (target.player) target.record->set_hp(std::max(target.record->hp(), target.record->max_hp() / 4));
  }

  // Who leaves and comes back finds them again, for the lesson only.
  bool Pays(Account& me, const EdgeUnit& dead) override {
    network::TLesson& lesson = me.Kept<network::TLesson>();
    const bool isBoss = dead.record->data_id() == map.bossID;
    isBoss ? lesson.set_boss(lesson.boss() + 1) : lesson.set_pack(lesson.pack() + 1);
    return isBoss ? lesson.boss() <= 1 : lesson.pack() <= largestPack;
  }

  void Triggered(const network::UnitTriggered& trigger) override {
    if (trigger.variable_key() != "State" || trigger.variable_value() != 1) return;
    for (EdgeUnit* unit : room.Monsters()) {
      if (unit->record->data_id() == trigger.unit_data_id()) unit->nature.habit = Hunt;
    }
  }

  void Call(const network::GameEventTriggered& event) {
    const ResourceUnit* row = ResourceUnit::Get(event.unit_data_id());
    if (!row) return;
    const Vec2 place = room.place.Entrance(event.spawner());
    if (row->ContainsTag(Tag::NPC)) {
      RemovePerson();
      personID = room.Add({.dataID = row->id, .team = Constants::TeamTag::NEUTRAL, .habit = Stay}, place).ID();
    } else if (row->id == map.bossID && room.Monsters().empty()) {
      EdgeUnit& boss = Spawn(row->id, place);
      boss.nature.habit = Stay;
      room.LookAt(boss, room.place.entrance);
    } else if (row->id == map.monsterID.Get(1) && room.Monsters().empty()) {
      for (int i = 0; i < std::min(event.cnt(), largestPack); i++) {
        const float angle = 1.26f * float(i);
        Inhabitant& nature = Spawn(row->id, place + Vec2{std::cos(angle), std::sin(angle)} * 2.2f).nature;
        nature.habit = Lurk;
        nature.range = 1;
      }
    }
  }

  void RemovePerson() {
    if (EdgeUnit* person = room.Find(std::exchange(personID, 0))) room.Remove(*person);
  }

 private:
  int64_t personID = 0;
};

const ModeOf<Tutorial> tutorial{MapType::TUTORIAL};

void SpawnUnits(EdgePlayer& me, const network::GameEventTriggered& event) {
  if (auto* run = dynamic_cast<Tutorial*>(me.Room().run.get())) run->Call(event);
}

void ClearStage(EdgePlayer& me, const network::GameEventTriggered&) {
  auto* run = dynamic_cast<Tutorial*>(me.Room().run.get());
  if (!run) return;
  run->RemoveMonsters();
  run->RemovePerson();
}

const TriggerHandlers triggers{{GameEventTypes::TUTORIAL_SPAWN_UNITS, SpawnUnits},
                               {GameEventTypes::TUTORIAL_KILL_ALL_ENEMY_UNITS, ClearStage}};

}  // namespace
