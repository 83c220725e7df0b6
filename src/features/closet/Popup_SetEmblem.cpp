// The emblem of the player, or that of a clan.
#include "core/Parse.h"
#include "data/ResourceManager.h"
#include "features/clan/Clan.h"
#include "features/closet/Closet.h"
#include "features/closet/SkinRules.h"
#include "items/cells/Cell_Item.h"
#include "shell/Ask.h"
#include "ui/lists/UITableView.h"

// Initialize collects the visible emblems of one type and picks the first selection. From then on
// a click only moves selectedItem and redraws, and nothing is sent or reported until OnOK.
class Popup_SetEmblem : public UIPopup {
  FIELDS(UIPopup, imgIcon, txtName, txtDesc, table, btOK)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void Initialize(ItemType ofType, int equipped, OwnedCall<int> chosen) {
    type = ofType;
    equippedDataID = equipped;
    callback = std::move(chosen);
    for (const ResourceItem* emblem : ResourceManager::Get().GetItemsByType(type)) {
      if (!emblem->visible) continue;
      items.push_back(emblem);
      // The first visible emblem is the fallback, and the equipped one replaces it when the loop
      // reaches it. With 5, 7 and 9 listed and 7 equipped, the selection goes from 5 to 7, and 9
      // leaves it alone.
      if (!selectedItem || emblem->id == equippedDataID) selectedItem = emblem;
    }
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    Initialize(Utility::GetSafe(tokens, 0) == "CLAN_EMBLEM" ? ItemType::CLAN_EMBLEM : ItemType::EMBLEM,
               Utility::TryParse<int>(Utility::GetSafe(tokens, 1)).value_or(0), {});
  }

  void Refresh() override {
    // Without a visible emblem of this type nothing is selected, and the lines below need a
    // selection.
    if (!selectedItem) return Hide();
    imgIcon->SetPicture(GetIcon(*selectedItem));
    txtName->SetText(selectedItem->name);
    txtDesc->SetText(selectedItem->desc);
    btOK->SetInteractable(IsAvailable(*selectedItem));
    table->Initialize(this, int(items.size()), [this](int row, Cell_Item& cell) {
      const ResourceItem* emblem = At(items, row);
      cell.Refresh(emblem).ShowSelected(emblem == selectedItem).ShowEquipped(emblem->id == equippedDataID);
      cell.node->Find("Tile")->grey = IsAvailable(*emblem) ? 0 : 1;
      cell.bt->SetOnClick(this, [this, emblem] {
        selectedItem = emblem;
        Refresh();
      });
    });
  }

  // The request goes first: the profile asks for the player anew when this screen closes.
  void OnOK() override {
    if (!IsOpen()) return;
    const int id = selectedItem->id;
    // The caller hears of a clan emblem only after the reply, and after the event that announces
    // the changed clan. Without a clan there is nothing to change, so the else branch just hands
    // over the chosen id.
    if (type == ItemType::CLAN_EMBLEM && MyPlayer::Get()->TClan()) {
      // The callback is copied into the reply handler, because this screen is left before the
      // reply comes and its own member cannot be relied on then.
      Clan::ChangeEmblem(id, {nullptr, [chosen = callback](int changed) {
                                gameEvents.DispatchEvent(GameEventType::UPDATE_MY_CLAN);
                                chosen(changed);
                              }});
    } else {
      if (type == ItemType::EMBLEM) UseCashItemByDataID(this, id);
      callback(id);
    }
    UIPopup::OnOK();
  }

 private:
  bool IsAvailable(const ResourceItem& emblem) const {
    // Clan emblems need no ownership; the others need a record with a count above zero.
    return type == ItemType::CLAN_EMBLEM || GetOwnedLook(emblem.id);
  }

  Ref<Image> imgIcon;
  Ref<Label> txtName, txtDesc;
  Ref<UITableView> table;
  Ref<AnimatedButton> btOK;

  ItemType type = ItemType::EMBLEM;
  int equippedDataID = 0;
  OwnedCall<int> callback;
  ItemRows items;
  const ResourceItem* selectedItem = nullptr;
};
REGISTER(Popup_SetEmblem)

void ShowEmblemChooser(ItemType type, int equippedDataID, OwnedCall<int> chosen) {
  // Initialize has to run before the first Refresh, which hides the screen as long as nothing is
  // selected.
  GameManager::Get().ShowPopup<Popup_SetEmblem>()->Initialize(type, equippedDataID, std::move(chosen));
}
