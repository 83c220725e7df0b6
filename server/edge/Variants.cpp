#include "server/edge/Variants.h"

#include <algorithm>

#include "core/Clock.h"
#include "data/ResourceMap.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "rules/Dice.h"
#include "server/edge/Buffs.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/RoomRun.h"

namespace {

const ResourceMap::Prefix* VariantOf(const EdgeRoom& room) {
  return room.record->prefix() > 0 ? room.run->map.prefixes.Find(room.record->prefix()) : nullptr;
}

void Choose(EdgeRoom& room) {
  constexpr double lasts = 300;  // seconds
  const int before = room.record->prefix();
  room.record->clear_prefix();
  for (const ResourceMap::Prefix& variant : room.run->map.prefixes) {
    if (room.record->prefix() == 0 && Dice::Chance(variant.probPercent)) room.record->set_prefix(variant.id);
  }
  if (room.record->prefix() != before) room.UpdateRoom();
  if (!room.run->isGame) room.After(lasts, [&room] { Choose(room); });
}

bool IsUnder(const EdgeUnit& unit, int buffID, double until) {
  return std::ranges::any_of(unit.record->buffs().buffs(),
                             [=](auto& buff) { return buff.data_id() == buffID && buff.until_at() > until; });
}

// Buffs end, and others come out of their nests.
void Dress(EdgeRoom& room) {
  constexpr double pause = 1;
  if (const ResourceMap::Prefix* variant = VariantOf(room)) {
    for (EdgeUnit* monster : room.Monsters()) {
      if (!IsUnder(*monster, variant->enemyBuffID, Utility::GetSystemTime() + 2 * pause))
        AddBuff(room, *monster, variant->enemyBuffID);
    }
  }
  room.After(pause, [&room] { Dress(room); });
}

}  // namespace

void KeepVariant(EdgeRoom& room) {
  if (room.run->map.prefixes.empty()) return;
  Choose(room);
  Dress(room);
}

std::vector<AddItem> LootOfVariant(const EdgeRoom& room) {
  const ResourceMap::Prefix* variant = VariantOf(room);
  return variant ? variant->addItems.Values() : std::vector<AddItem>();
}
