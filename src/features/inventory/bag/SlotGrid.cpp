#include "features/inventory/bag/SlotGrid.h"

#include "features/inventory/InventoryRules.h"
#include "net/messages/items.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"

REGISTER(SlotGrid)

void SlotGrid::Created() {
  if (!dragDropParent) return;
  dragDropParent->scroll = table.Get();
  dragDropParent->onSwapIndex.Set(this, [this](int target, int dragged) {
    network::SwapInventoryItem request;
    request.set_slot1(target);
    request.set_slot2(dragged);
    request.set_inventory_index(page);
    WorldClient::Get().SendPacket(request);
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
