// The size and the order of the bag: the client asks, and sees it in the records.
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "net/messages/items/using.pb.h"
#include "net/records/Parameters.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/model/Bag.h"
#include "server/model/Kinds.h"

using network::TItem;

namespace {

void TellSize(Account& account) {
  TItem& bag = RecordOf(account, ItemIDs::INVENTORY);
  ItemSlots.Set(bag, SlotsOfTab(account, InventoryType::ITEM));
  GearSlots.Set(bag, SlotsOfTab(account, InventoryType::EQUIPMENT));
}

// A row below the bag's own is more room: `param1` slots for items, `param2` for equipment.
bool IsRoom(const ResourceItem& row) { return row.parentID == ItemIDs::INVENTORY; }

void AddRoom(Giving& giving) {
  constexpr int mostSlots = 10'000;
  auto grown = [&](int tab, float each) {
    return int(std::min<double>(SlotsOfTab(giving.me, tab) + double(each) * double(giving.count), mostSlots));
  };
  TItem& bag = RecordOf(giving.me, ItemIDs::INVENTORY);
  ItemSlots.Set(bag, grown(InventoryType::ITEM, giving.row.param1.Get(1)));
  GearSlots.Set(bag, grown(InventoryType::EQUIPMENT, giving.row.param2.Get(1)));
  *giving.given.Add() = giving.gift;
}

void CheckSlot(Account& account, int tab, int slot) {
  if (slot < 0 || slot >= SlotsOfTab(account, tab)) throw Refusal{StatusCode::BAD_REQUEST};
}

void Swap(WorldPlayer& player, const network::SwapInventoryItem& request) {
  const int tab = request.inventory_index();
  CheckSlot(player.Me(), tab, request.slot1());
  CheckSlot(player.Me(), tab, request.slot2());
  TItem *first = ItemIn(player.Me(), tab, request.slot1()), *second = ItemIn(player.Me(), tab, request.slot2());
  if (first) first->set_slot(request.slot2());
  if (second) second->set_slot(request.slot1());
}

void ThrowAway(WorldPlayer& player, const network::RemoveInventoryItem& request) {
  CheckSlot(player.Me(), request.inventory_index(), request.slot());
  TItem* item = ItemIn(player.Me(), request.inventory_index(), request.slot());
  if (item) Remove(player.Me(), *item, GetItemCount(*item));
}

network::SortInventoryItem::Result Sort(WorldPlayer& player, const network::SortInventoryItem& request) {
  std::vector<TItem*> items;
  for (TItem& item : *player.Me().Player().mutable_private_bag()->mutable_items()) {
    const ResourceItem* row = item.slot() >= 0 ? GetData(item) : nullptr;
    if (row && row->inventoryIndex == request.inventory_index()) items.push_back(&item);
  }
  std::ranges::sort(items, {}, [&](const TItem* item) {
    const ResourceItem& row = RowOf(item->data_id());
    return std::tuple(request.grade_desc() ? -row.grade : row.grade, row.type, item->data_id(), -item->level(),
                      item->id());
  });
  for (int slot = 0; TItem * item : items) item->set_slot(slot++);
  return {};
}

const RulesByKind rules{{IsRoom, AddRoom}};
const OnSignIn onSignIn{TellSize};
const Handlers handlers{Swap, ThrowAway, Sort};

}  // namespace
