// A box with the chances of what is in it.
#include "core/NumberTexts.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "features/inventory/InventoryRules.h"
#include "features/inventory/OwnedItemScreen.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/UITableView.h"

// Draw works out the chances, then hands the table one callback that fills a row and one that
// explains the tapped prize. Both look rows up in `chances` by index, so the table's row count has
// to come from that same vector.
class Popup_GachaItem : public OwnedItemScreen {
  FIELDS(OwnedItemScreen, imgBox, txtCount, btOpenAll, tableItems)
  ACTIONS(OnUse)
 private:
  void Draw() override {
    OwnedItemScreen::Draw();
    txtName->SetText(Row().name);
    imgBox->SetPicture(Row().spriteDetail.Get() ? Row().spriteDetail.Get() : GetIcon(Row()));
    txtCount->SetText("x" + Utility::ToMoneyNum(Item()->count()));
    // What one box gives may change what the next one can.
    auto isExclusive = [](const AddItem& line) { return !line.exclusiveItemIDs.empty(); };
    // One line with exclusive ids is enough to hide the button.
    btOpenAll->node->SetActive(std::ranges::none_of(Row().addItems.Values(), isExclusive));

    chances = GetBoxChances(Row());
    auto fill = [this](int row, Node& slot) {
      auto& [line, chance] = At(chances, row);
      Cell_Item& prize = slot.Find<Cell_Item>("Prize")->Refresh(ResourceItem::Get(line->id));
      // A single prize carries no number: a count of 1 gives "", a count of 3 gives "x3".
      prize.RefreshCountText(line->count < 2 ? "" : "x" + Utility::ToMoneyNum(line->count));
      slot.Find<Label>("Prob")->SetText(chance);
      slot.Find("Info")->SetActive(!prize.resItem->desc.empty());
    };
    auto explain = [this](int row) { Popup_ItemTooltip::Show(At(chances, row).line->id); };
    tableItems->Initialize(this, int(chances.size()), fill, explain);
  }

  // Opening all takes the stack size at the moment of the tap.
  void OnUse(bool all) { Use(all ? Item()->count() : 1); }

  Ref<Image> imgBox;
  Ref<Label> txtCount;
  Ref<AnimatedButton> btOpenAll;
  Ref<UITableView> tableItems;

  // A member because the tap callback still reads it after Draw has returned.
  std::vector<BoxChance> chances;
};
REGISTER(Popup_GachaItem)
