#include "net/records/Units.h"

#include "core/Constants.h"
#include "core/Random.h"
#include "net/messages/units.pb.h"

bool AreAllies(const network::TUnit& a, const network::TUnit& b) { return a.team_tag() & b.team_tag(); }

void ApplyPart(network::TUnit& unit, const network::TUnit& part) {
  unit.set_hp(part.hp());
  unit.set_extra_hp(part.extra_hp());
  unit.set_mp(part.mp());
  unit.set_shield(part.shield());
  unit.set_sp(part.sp());
  if (part.has_buffs()) *unit.mutable_buffs() = part.buffs();
  if (part.has_move_speed()) unit.set_move_speed(part.move_speed());
}

const network::TItem* WornItem(const network::TUnitClothes& clothes, int slot) {
  auto at = [&](int place) { return place < clothes.equipments_size() ? &clothes.equipments(place) : nullptr; };
  if (slot < 0 || EquipSlot::IsSkinSlot(slot)) return nullptr;
  const network::TItem* item = at(slot);
  if (slot == EquipSlot::CAPE || slot == EquipSlot::GEAR) {
    const network::TItem* skin = at(slot == EquipSlot::CAPE ? EquipSlot::CAPE_SKIN : EquipSlot::GEAR_SKIN);
    if (item && item->id() > 0 && skin && skin->data_id() > 0) return skin;
  }
  return item;
}

int64_t FishingServantID(int64_t unitID, int itemDataID) {
  auto offset = int32_t(uint32_t(itemDataID) * uint32_t(INT32_MAX));
  return int64_t(uint64_t(unitID) + uint64_t(offset));
}

size_t SceneFileOf(const network::TField& field, size_t fileCount) {
  return fileCount ? size_t(SeededRandom(field.seed()).Next()) % fileCount : 0;
}
