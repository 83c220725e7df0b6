#include "server/world/items/Requests.h"

namespace {

// One that is in another slot changes places with what was in this one.
void PutIntoSlot(Using& use) {
  auto& slots = *use.me.Player().mutable_game()->mutable_equip_items();
  const int index = use.request.param1();
  if (index < 0 || index >= slots.size()) throw Refusal{StatusCode::BAD_REQUEST};
  auto before = std::ranges::find(slots, use.Owned().id(), &network::TItem::id);
  if (before != slots.end()) *before = slots[index];
  slots[index] = use.Owned();
}

const RulesByKind rules{{ItemType::WEAPON, PutIntoSlot}};

}  // namespace
