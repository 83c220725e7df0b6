#include "data/ResourceItem.h"
#include "server/accounts.pb.h"
#include "server/world/items/Requests.h"

constexpr int putIntoSlot = 1, takeFromSlot = 2;

// It takes effect on the edge server, which wants a proof that it was paid for.
static void Drink(Using& use) {
  const int count = use.request.cnt();
  Pay(use.me, use.row.id, count);
  use.Show(Give(use.me, use.row.addItems, count));
  if (!use.request.request_hash()) return;
  use.result.set_hash(MakeSecret());
  (*use.me.Record().mutable_used_items())[use.result.hash()] = use.row.id;
}

static void SetQuickSlot(Using& use) {
  auto& slots = *use.me.Player().mutable_private_()->mutable_equip_items();
  const int index = use.request.param2();
  if (index < 0 || index >= slots.size()) throw Refusal{StatusCode::BAD_REQUEST};
  slots[index] = use.request.param1() == putIntoSlot ? use.Owned() : network::TItem();
}

const RulesByKind rules{{ItemType::POTION, Drink},
                        {ItemType::BUFF, Drink},
                        {ItemType::POTION, SetQuickSlot, {putIntoSlot, takeFromSlot}},
                        {ItemType::BUFF, SetQuickSlot, {putIntoSlot, takeFromSlot}}};
