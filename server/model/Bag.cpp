/*
 * Finds and hands out slots in the tabs of a bag. Which slots are taken is read anew from the item
 * records each time, so there is no second list to keep in step. HasRoom and PutIntoBag both rest
 * on FreeSlot, which in turn asks SlotsOfTab for the size.
 */
#include "server/model/Bag.h"

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/Tag.h"
#include "net/records/Parameters.h"
#include "server/model/Items.h"

using network::TItem;

static bool LiesIn(const TItem& item, int tab) {
  const ResourceItem* row = item.slot() >= 0 ? GetData(item) : nullptr;
  return row && row->inventoryIndex == tab;
}

// -1 when there is none
static int FreeSlot(Account& account, int tab) {
  std::vector<bool> isTaken(size_t(SlotsOfTab(account, tab)));
  for (const TItem& item : account.Player().private_bag().items()) {
    // A slot beyond the tab's size has no place in the vector and is passed over.
    if (LiesIn(item, tab) && item.slot() < std::ssize(isTaken)) isTaken[size_t(item.slot())] = true;
  }
  auto free = std::find(isTaken.begin(), isTaken.end(), false);
  return free == isTaken.end() ? -1 : int(free - isTaken.begin());
}

int SlotsOfTab(Account& account, int tab) {
  constexpr int withoutRow = 100;
  const bool isEquipment = tab == InventoryType::EQUIPMENT;
  const ResourceItem* row = ResourceItem::Get(ItemIDs::INVENTORY);
  const TItem* bag = account.FindItemByDataID(ItemIDs::INVENTORY);
  const int atFirst = row ? int((isEquipment ? row->param2 : row->param1).Get(1)) : withoutRow;
  // The larger figure holds: 50 by the row and 60 by the record make 60. The 0 keeps a negative
  // size out of FreeSlot's vector.
  return std::max({atFirst, !bag ? 0 : isEquipment ? GearSlots(*bag) : ItemSlots(*bag), 0});
}

TItem* ItemIn(Account& account, int tab, int slot) {
  for (TItem& item : *account.Player().mutable_private_bag()->mutable_items()) {
    if (item.slot() == slot && LiesIn(item, tab)) return &item;
  }
  return nullptr;
}

bool HasRoom(Account& account, const ResourceItem& row) {
  if (IsPiece(row) && row.maxCount > 0 && CountOf(account, row.id) >= row.maxCount) return false;
  if (!row.ContainsTag(Tag::INVENTORY_ITEM)) return true;
  const TItem* stack = IsPiece(row) ? nullptr : account.FindItemByDataID(row.id);
  // A stack that already has a slot fits even into a full tab.
  return (stack && stack->slot() >= 0) || FreeSlot(account, row.inventoryIndex) >= 0;
}

void PutIntoBag(Account& account, TItem& item) {
  const ResourceItem* row = GetData(item);
  if (item.slot() >= 0 || !row || !row->ContainsTag(Tag::INVENTORY_ITEM)) return;
  // In a full tab this sets -1, which still means no slot.
  item.set_slot(FreeSlot(account, row->inventoryIndex));
}
