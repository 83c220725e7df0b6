// Asks before a whole slot of the bag is thrown away.
#include "data/ResourceItem.h"
#include "features/inventory/OwnedItemScreen.h"
#include "net/messages/items/using.pb.h"
#include "shell/GameManager.h"

class Popup_ItemDump : public OwnedItemScreen {
  FIELDS(OwnedItemScreen)
 public:
  void OnOK() override {
    network::RemoveInventoryItem request;
    request.set_slot(Item()->slot());
    request.set_inventory_index(Row().inventoryIndex);
    SendPacket(request);
    if (Ref<UIPopup> item = GameManager::Get().GetPopup("Popup_Item")) item->Hide();
    Hide();
  }
};
REGISTER(Popup_ItemDump)
