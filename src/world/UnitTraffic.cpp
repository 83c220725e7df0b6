// What this client and the edge server tell each other about units. Hits and skills of this client go out together, so
// that a crowded field costs no more messages than an empty one.
#include "engine/base/Guard.h"
#include "engine/frame/Time.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "world/GameContainer.h"
#include "world/UnitWatcher.h"

// --- going out. What has been sent is used again for the next ones.

void GameContainer::SendUnitPackets() {
  constexpr float period = 0.1f;
  network::PackedUnitPackets& packets = *packedUnitPackets;
  if (packets.unit_attacks().empty() && packets.unit_shot_skills().empty()) return;
  packedUnitPacketsTimer += Time().delta;
  if (packedUnitPacketsTimer * Time().scale <= period) return;
  packedUnitPacketsTimer = 0;
  EdgeClient::Get().SendPacket(packets);
  packets.Clear();
}

// --- coming in, in the order that all clients keep: moves, hits, part updates, updates, skills, knockbacks

void GameContainer::ProcessUnitPackets() {
  UnitPackets arrived = EdgeClient::Get().TakeUnitPackets();
  auto tell = [this](const auto& messages, auto idOf, auto take) {
    for (const auto& message : messages) {
      MovableUnit* unit = GetUnitByID(idOf(message));
      if (unit) Guard(unit->TypeName(), "a message about it", [&] { take(*unit, message); });
    }
  };
  auto unitID = [](const auto& message) { return message.unit_id(); };
  auto recordID = [](const auto& message) { return message.unit().id(); };
  for (const network::PackedUnitPackets& batch : arrived.batches) {
    Guard("UnitWatcher", "news of units", [&] {  // the units hear theirs all the same
      for (const auto& attack : batch.unit_attacks()) unitWatcher.attacked(attack);
      for (const auto& part : batch.unit_part_updates()) unitWatcher.partUpdated(part);
    });
    tell(batch.unit_moves(), unitID, [](MovableUnit& unit, auto& move) { unit.HandleUnitMove(move); });
    tell(
        batch.unit_attacks(), [](const auto& attack) { return attack.target_id(); },
        [](MovableUnit& unit, auto& attack) { unit.HandleAttacked(attack); });
    tell(batch.unit_part_updates(), recordID, [](MovableUnit& unit, auto& part) { unit.HandleTUnitPart(part); });
    tell(batch.unit_updates(), recordID,
         [](MovableUnit& unit, auto& update) { unit.HandleTUnit(update.unit(), update.fix_position()); });
    tell(batch.unit_shot_skills(), unitID, [](MovableUnit& unit, auto& use) { unit.HandleShotSkill(use); });
  }
  tell(arrived.knockbacks, unitID, [](MovableUnit& unit, auto& push) { unit.HandleKnockbacked(push); });
}
