/*
 * Shows a row of currencies with the player's amounts. The list comes from the layout, from the
 * game data under the window's name, or from a screen that calls RefreshGoods; it is kept in
 * goods, and each redraw on MY_PLAYER_UPDATED builds the cells from it again.
 */
#include "items/cells/GoodsStrip.h"

#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "items/cells/Cell_Item.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "shell/items/ItemScreens.h"
#include "shell/player/MyPlayer.h"
#include "ui/Nodes.h"
#include "ui/UIPopup.h"

REGISTER(GoodsStrip)

static std::string CountText(int dataID, bool inFull) {
  const MyPlayer* me = MyPlayer::Get();
  if (!me) return "0";
  // Coins take the text of MyPlayer even with inFull.
  return inFull && dataID != ItemIDs::COIN ? Utility::ToMoneyNum(me->GetItemCount(dataID))
                                           : me->GetItemCountText(dataID);
}

void GoodsStrip::Created() {
  auto* screen = node->GetInParents<UIPopup>();
  // A screen may have set its goods before this runs; wasTold keeps the entry of the game data
  // from replacing them.
  if (screen && !wasTold) RefreshGoods(screen->node->name);
}

bool GoodsStrip::RefreshGoods(std::string_view uiName) {
  auto& byName = GameData::Get().displayGoodsByUIName;
  auto found = byName.find(uiName);
  if (found != byName.end()) RefreshGoods(found->second);
  return found != byName.end();
}

void GoodsStrip::RefreshGoods(std::vector<int> goodsIDs) {
  goods = std::move(goodsIDs);
  wasTold = true;
  Refresh();
}

void GoodsStrip::Refresh() {
  std::vector<int> shown = goods;
  // Unknown IDs must go before the cells are made, since the loop dereferences each row. Only the
  // copy is trimmed; goods keeps them.
  std::erase_if(shown, [](int id) { return !ResourceItem::Get(id); });
  for (auto& [one, index, id] : Utility::GetRecycleChildren(cell.Get(), shown)) {
    const ResourceItem& item = *ResourceItem::Get(id);
    bool leadsOn = !item.PopupName().empty();
    one->Find<Image>("Icon")->SetPicture(GetIcon(item));
    one->Find<Label>("Text_GoodsCount")->SetText(CountText(id, inFull));
    one->Find("Pad")->SetActive(leadsOn);
    // The icon has a button of its own, so it explains the item even where the cell around it
    // leads nowhere and is not interactable.
    one->Find<Button>("Icon")->SetOnClick(this, [id = id] { Popup_ItemTooltip::Show(id); });
    one->Get<Button>()->transition = leadsOn;
    one->Get<Button>()->SetInteractable(leadsOn);
    // Holds the ID rather than the row, and looks it up at the tap.
    one->Get<Button>()->SetOnClick(this, [id = id] {
      if (const ResourceItem* now = ResourceItem::Get(id)) ::ShowPopup(*now);
    });
  }
}
