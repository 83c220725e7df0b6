/*
 * Helpers for units on a field: sides, partial updates, what is drawn in a slot, and values that
 * each client must work out alike from the same record.
 */
#include "net/records/Units.h"

#include "core/Constants.h"
#include "core/Random.h"
#include "net/messages/units.pb.h"

// Team tags are bits, so one shared bit makes two units allies, and a unit without any has none.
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

static const network::TItem* ItemIn(const network::TUnitClothes& clothes, int slot) {
  // The list may be shorter than the slots there are, and GetSlotForSkin can give -1; both end as
  // null here.
  return slot >= 0 && slot < clothes.equipments_size() ? &clothes.equipments(slot) : nullptr;
}

int GetSlotForSkin(const network::TUnitClothes& clothes, int originSlot) {
  if (EquipSlot::IsSkinSlot(originSlot)) return -1;
  const int skinSlot = originSlot == EquipSlot::CAPE   ? EquipSlot::CAPE_SKIN
                       : originSlot == EquipSlot::GEAR ? EquipSlot::GEAR_SKIN
                                                       : originSlot;
  const network::TItem *item = ItemIn(clothes, originSlot), *skin = ItemIn(clothes, skinSlot);
  // A skin shows only over a piece that is really worn. If either is lacking, the slot keeps its
  // own item; slots other than cape and gear come back unchanged.
  return item && item->id() > 0 && skin && skin->data_id() > 0 ? skinSlot : originSlot;
}

const network::TItem* WornItem(const network::TUnitClothes& clothes, int slot) {
  return ItemIn(clothes, GetSlotForSkin(clothes, slot));
}

int64_t FishingServantID(int64_t unitID, int itemDataID) {
  // The product is meant to wrap at 32 bits and is then read as signed: rod 2 gives -2, so unit
  // 100 gets servant 98. Unsigned arithmetic keeps the overflow defined.
  auto offset = int32_t(uint32_t(itemDataID) * uint32_t(INT32_MAX));
  return int64_t(uint64_t(unitID) + uint64_t(offset));
}

size_t SceneFileOf(const network::TField& field, size_t fileCount) {
  // The same seed and the same `fileCount` give the same file. Without files it is 0, which is
  // then no valid index.
  return fileCount ? size_t(SeededRandom(field.seed()).Next()) % fileCount : 0;
}
