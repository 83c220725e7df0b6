// The training ground: three slots with monsters of the player's choice, which come back and give nothing.
#include "core/RoomMode.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"

namespace {

constexpr double comesBackAfter = 3;  // seconds

class Gym final : public RoomRun {
 public:
  explicit Gym(EdgeRoom& room) : RoomRun(room) {
    getReady = 0;
    lendsWeapons = true;  // they are here to be tried
    for (int slot = 0; slot < int(slots.size()); slot++) SetModeVariable(KeyOf(slot), 0);
  }

 private:
  struct Slot {
    const ResourceUnit* kind = nullptr;
    int64_t unitID = 0;
    double dueAt = 0;
  };

  static std::string KeyOf(int slot) { return "Spawn" + std::to_string(slot + 1); }

  void Begin() override {}

  void SetVariable(EdgePlayer& player, const std::string& key, int value) override {
    if (key == "Despawn" && value >= 1 && value <= int(slots.size())) return Fill(value - 1, nullptr);
    for (int slot = 0; slot < int(slots.size()); slot++) {
      if (key == KeyOf(slot)) return Fill(slot, value == 0 ? nullptr : &Testable(player, value));
    }
    if (key != "Immortal" && key != "MPRegen") throw Refusal{StatusCode::BAD_REQUEST};
    (key == "Immortal" ? isImmortal : regeneratesMana) = value == 1;
    SetModeVariable(key, value == 1);
  }

  static const ResourceUnit& Testable(EdgePlayer& player, int id) {
    const ResourceUnit* kind = ResourceUnit::Get(id);
    if (!kind || !kind->testable) throw Refusal{StatusCode::BAD_REQUEST};
    if (kind->testableAchievementID != 0 && !HasAchieved(player.Me(), kind->testableAchievementID)) {
      throw Refusal{StatusCode::CANNOT_DO_NOW};
    }
    return *kind;
  }

  void Fill(int slot, const ResourceUnit* kind) {
    if (EdgeUnit* before = room.Find(At(slots, slot).unitID)) room.Remove(*before);
    At(slots, slot) = {kind};
    SetModeVariable(KeyOf(slot), kind ? kind->id : 0);
  }

  void Step() override {
    Vec2 place = room.place.Entrance("Boss") + Vec2{-8, 2};
    for (Slot& slot : slots) {
      place.x += 4;
      if (!slot.kind || slot.unitID || room.time < slot.dueAt) continue;
      const ResourceMap* home = ResourceMap::Get(slot.kind->spawnMainMapID);
      slot.unitID = Spawn(slot.kind->id, place, home ? home->fieldLevel : 0).ID();
    }
    for (EdgePlayer* player : room.Players()) {
      network::TUnit& unit = *player->Unit().record;
      if (!regeneratesMana || unit.mp() >= unit.max_mp()) continue;
      unit.set_mp(unit.max_mp());
      *room.News().add_unit_part_updates()->mutable_unit() = player->Unit().Vitals();
    }
  }

  void Damaged(EdgeUnit& target, EdgePlayer*, int64_t) override {
    if (target.player && isImmortal) target.record->set_hp(target.record->max_hp());
  }

  void Defeated(EdgeUnit& dead, EdgePlayer*) override {
    for (Slot& slot : slots) {
      if (slot.unitID == dead.ID()) slot = {slot.kind, 0, room.time + comesBackAfter};
    }
  }

  std::array<Slot, 3> slots;
  bool isImmortal = false, regeneratesMana = false;
};

const ModeOf<Gym> gym{RoomMode::GYM};

}  // namespace
