#include "features/inventory/bag/SlotGrid.h"

#include "features/inventory/InventoryRules.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/using.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"

REGISTER(SlotGrid)

// At once: who throws an item away names only its slot, where on a slow line another one lies by then.
static void Exchange(int page, int one, int other) {
  ItemList moved;
  for (auto [from, to] : {std::pair(one, other), std::pair(other, one)}) {
    const ItemPtr& item = MyPlayer::Get()->GetItemByInventory(page, from);
    if (!item) continue;
    auto there = std::make_shared<network::TItem>(*item);
    there->set_slot(to);
    moved.push_back(there);
  }
  MyPlayer::Get()->HandleItemsUpdated(moved);
}

void SlotGrid::Created() {
  if (!dragDropParent) return;
  dragDropParent->scroll = table.Get();
  dragDropParent->onSwapIndex.Set(this, [this](int target, int dragged) {
    network::SwapInventoryItem request;
    request.set_slot1(target);
    request.set_slot2(dragged);
    request.set_inventory_index(page);
    WorldClient::Get().SendPacket(request);
    if (WorldClient::Get().IsConnected()) Exchange(page, target, dragged);
  });
}

void SlotGrid::Refresh() {
  auto fill = [this](int slot, Cell_Item& cell) {
    cell.Refresh(MyPlayer::Get()->GetItemByInventory(page, slot));
    if (auto* dragged = cell.node->Get<DragDropObject>()) {
      dragged->index = slot;
      dragged->dropOnly = !canDrag;
    }
    filled(cell);
  };
  table->Initialize(this, SlotsOfPage(page), fill, [this](int slot) {
    ItemPtr item = MyPlayer::Get()->GetItemByInventory(page, slot);
    if (item && !table->IsDragging() && !dragDropParent->floatingObject) tapped(item);
  });
}

void SlotGrid::Sort() {
  network::SortInventoryItem request;
  request.set_inventory_index(page);
  request.set_grade_desc(true);
  Ask(this, request, {}, {.notice = GameManager::Notice::None});
}

std::string SlotGrid::SpaceText() const {
  return GetSpaceText(int(MyPlayer::Get()->GetItemsByInventory(page).size()), SlotsOfPage(page));
}
