// Crafting a skin and promoting one: both show what it takes and what it gives, and ask once.
#include <fmt/format.h>

#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "features/closet/ClosetParts.h"
#include "features/closet/skins/PromotionResult.h"
#include "items/cells/Cell_Cost.h"
#include "items/cells/Cell_Skin.h"
#include "items/received/Received.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "rules/Skins.h"
#include "shell/Ask.h"
#include "ui/Nodes.h"
#include "ui/OpenScreen.h"
#include "ui/Refused.h"
#include "ui/lists/UITabBar_Old.h"

// What crafting and promotion have in common: the current skin, its stat lines, the materials and
// the price. The derived screens decide which skin is shown and fill these parts in their own
// Refresh.
class SkinMakingScreen : public UIPopup {
  FIELDS(UIPopup, txtName, cellCurrent, figureCurrent, goMaterial, goStat, btOK, txtPrice)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 protected:
  // Rows are reused and their number follows the list. A material without a table row leaves its
  // name blank, which also clears the name a reused row had before.
  void ShowCosts(const std::vector<MaterialItem>& materials, int cashPrice) {
    for (size_t i = 0; Node * row : Utility::GetRecycleChildren(goMaterial.Get(), int(materials.size()))) {
      const Utility::MaterialInfo cost(materials[i++]);
      const ResourceItem* material = cost.resMaterial;
      row->Find<Cell_Skin>("Cell_Skin")->Initialize(material);
      row->Find<Label>("MaterialName")->SetText(material ? material->name : "");
      row->Find<Label>("Amounts")->SetText(ToHaveNeedText(cost.Count(), cost.requiredCount));
    }
    txtPrice->SetText(Utility::ToMoneyNum(cashPrice));
  }

  Ref<Label> txtName;
  Ref<Cell_Skin> cellCurrent;
  Ref<UnitFigure> figureCurrent;
  Ref<Node> goMaterial, goStat;
  Ref<AnimatedButton> btOK;
  Ref<Label> txtPrice;  // in rubies
};

// --- Crafting

class Popup_CraftSkin : public SkinMakingScreen {
  FIELDS(SkinMakingScreen)
  ACTIONS(OnCraft)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    resItem = RowOfLink(tokens, ItemType::AVATAR);
  }

  void Refresh() override {
    const ResourceItem* recipe = resItem ? ResourceItem::Get(resItem->recipeID) : nullptr;
    // Closes without a skin, without a recipe, or once the skin is owned. The last also happens
    // when the player update brings the new skin while the screen is open.
    if (!recipe || GetOwnedLook(resItem->id)) return Hide();
    txtName->SetText(resItem->name);
    cellCurrent->Initialize(resItem);
    figureCurrent->Show(resItem);
    ShowSkinLines(*goStat, GetSkinLines(*resItem));
    // Materials and price belong to the recipe's row, not to the skin's.
    ShowCosts(recipe->materialItems, recipe->cashPrice);
  }

 private:
  void OnCraft() {
    if (IsRefused(MayCraftSkin(*MyPlayer::Get(), *resItem))) return;
    network::CreateItem request;
    // The server is asked for the recipe, whose id differs from the id of the skin it yields.
    request.set_item_data_id(resItem->recipeID);
    // The reply may come after the screen has closed, so the recipe id is copied and the screen
    // itself is touched only behind Alive().
    auto crafted = [this, recipeID = int(resItem->recipeID)](const network::CreateItem::Result& result) {
      ShowReceived(result.add_items(), {.source = recipeID, .title = L("Popup_GotItems")});
      if (Alive()) Hide();  // unless the skin came before the reply
    };
    Ask(this, request, crafted, {.outlives = true, .renewsField = true});
  }

  const ResourceItem* resItem = nullptr;
};
REGISTER(Popup_CraftSkin)

// --- Promotion

ENUM(PromotionPage, MATERIALS, STATS)

class Popup_PromoteSkin : public SkinMakingScreen {
  FIELDS(SkinMakingScreen, goArrow, goNext, cellNext, figureNext, tab)
  ACTIONS(OnPromote)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // The link carries the id of an owned item, not of a table row. A missing or unreadable token
    // becomes 0.
    titem = MyPlayer::Get()->GetItem(Utility::TryParse<int64_t>(Utility::GetSafe(tokens, 0)).value_or(0));
  }

  // It goes on with the tier that the player has now, also when the reply was lost.
  void Refresh() override {
    const ResourceItem* row = titem ? GetData(*titem) : nullptr;
    // After a promotion titem still points to the old tier, which the player no longer owns. Say A
    // became B: the row moves from A to B, B is owned, and titem follows. Only one step is tried,
    // otherwise the screen closes.
    if (row && row->type == ItemType::AVATAR && !GetOwnedLook(row->id))
      row = ResourceItem::Get(row->gradeUpResultItemID);
    if (!row || row->type != ItemType::AVATAR || !GetOwnedLook(row->id)) return Hide();
    titem = GetOwnedLook(row->id);
    const ResourceItem* next = ResourceItem::Get(row->gradeUpResultItemID);
    txtName->SetText(row->name);
    cellCurrent->Initialize(row);
    figureCurrent->Show(row);
    cellNext->Initialize(next);
    figureNext->Show(next);
    // The highest tier has no next row, so the arrow, the next figure and the button disappear
    // together.
    for (Node* ofNext : {goArrow.Get(), goNext.Get(), btOK->node}) ofNext->SetActive(next);
    // Without a next tier there are no materials to show, so the stats page is opened.
    if (!next) tab->SetSelected(PromotionPage::STATS);
    ShowSkinLines(*goStat, GetPromotionLines(*titem));
    ShowCosts(row->gradeUpMaterialItems, row->gradeUpCashPrice);
  }

 private:
  void OnPromote() {
    if (IsRefused(MayPromoteSkin(*MyPlayer::Get(), *GetData(*titem)))) return;
    network::GradeUpItem request;
    request.set_target_item_id(titem->id());
    // Keeps the old item itself, because a Refresh before the reply may already have moved titem
    // to the new tier.
    auto promoted = [this, before = titem](auto&) {
      Hide();
      const ItemPtr after = GetOwnedLook(GetData(*before)->gradeUpResultItemID);
      if (!after) return;
      // The screen of the new tier is opened before the result, so that closing the result leads
      // back to it.
      OpenScreen(fmt::format("Popup_PromoteSkin:{}", after->id()));
      ShowPromotion(before, after);
    };
    Ask(this, request, promoted, {.renewsField = true});
  }

  Ref<Node> goArrow, goNext;
  Ref<Cell_Skin> cellNext;
  Ref<UnitFigure> figureNext;
  Ref<UITabBar_Old> tab;
  ItemPtr titem;
};
REGISTER(Popup_PromoteSkin)
