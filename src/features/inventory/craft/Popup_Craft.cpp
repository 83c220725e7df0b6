// Crafts one recipe: "Popup_Craft:ID".
#include <fmt/format.h>
#include <fmt/ranges.h>

#include "core/Constants.h"
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/ResourceManager.h"
#include "features/inventory/craft/Pickers.h"
#include "features/inventory/craft/RecipeRules.h"
#include "items/Price.h"
#include "items/cells/Cell_Item.h"
#include "items/received/Received.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items/making.pb.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/Nodes.h"
#include "ui/controls/Stepper.h"
#include "ui/lists/UITableView.h"

// The inherited piece is registered under this key instead of a table row number, which lets
// FillMaterial, OnMaterial and Pick serve both.
constexpr int inheritRow = CraftOrder::REGISTER_INHERIT_OPTION;

// The first number is red while it is too small.
static std::string ToHaveText(int64_t have, int64_t need) {
  // Having exactly enough counts as enough: 3 of 5 is red, 5 of 5 is green.
  return Utility::SFormat("<color={0}>{1}</color>", have < need ? "red" : "#72FF00", Utility::ToMoneyNum(have));
}

static std::string GetPieceName(const ResourceItem& kind, int level) {
  return Utility::SFormat("{0} +{1}", kind.name, level);
}

// "" for what is no equipment
static std::string GetEquipmentInfo(const CraftOrder& order) {
  const ResourceItem* result = order.result;
  if (!result || EquipSlot::GetSlot(int(result->type)) < 0) return "";
  std::vector<std::string> stats;
  for (auto& stat : result->addStats.Stats()) stats.push_back(L("UnitStat_" + std::to_string(int(stat.key))));
  int least = result->optionInitMinCount, most = result->optionInitMaxCount;
  std::string text = L("Popup_Craft_MainOption_F", fmt::to_string(fmt::join(stats, ", "))) + "\n";
  // Equal bounds are written as one number, so 2 and 2 give "2" while 1 and 3 give a range.
  text += least == most ? L("Popup_Craft_SubOption_F", least) : L("Popup_Craft_SubOptionRange_F", least, most);
  return order.Inherits() ? text + "\n<color=#FF2E1F>" + L("Popup_Craft_InheritOption") + "</color>" : text;
}

// The order holds the recipe, the number of crafts and the ids registered for each row; the popup
// draws from it and keeps no copy. Picking or clearing a material changes registeredItemIDs and
// draws again, and the stepper goes through SetCount. OnCraft checks the order, sends it as a
// request and clears the registered ids once the result arrives.
class Popup_Craft : public UIPopup {
  FIELDS(UIPopup, cell, txtName, txtDesc, txtEquipmentInfo, panelInherit, cellInherit, goCandidate, tableRecipe,
         craftCount, btCraftSetMax, btCraft)
  ACTIONS(OnSetMax, OnCraft)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // A missing or unreadable token becomes id 0. If no item has the id, the popup hides and
    // `order` stays empty.
    const ResourceItem* recipe = ResourceItem::Get(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0));
    if (!recipe) return Hide();
    order.emplace(*recipe);
  }

  void Created() override {
    UIPopup::Created();
    craftCount->onValueChanged.Set(this, [this](int count) {
      // SetCount may drop registered ids that a smaller number no longer needs, so it has to run
      // before the redraw.
      order->SetCount(count);
      Redraw();
    });
  }

  // --- Drawing

  void Refresh() override {
    if (!order) return Hide();
    // Comes before any drawing: the player's items may have changed since the last time, and the
    // rows and the craft button below count the registered ids.
    order->ForgetUsedUp();
    cell->Refresh(&order->recipe);
    txtName->SetText(order->recipe.name);
    txtDesc->SetText(order->recipe.desc);
    txtEquipmentInfo->SetText(GetEquipmentInfo(*order));
    RefreshInherit();
    tableRecipe->Initialize(this, int(order->rows.size()),
                            [this](int row, Cell_Item& line) { FillMaterial(row, At(order->rows, row), line); });
    const bool isSingle = order->result && order->result->ContainsTag(Tag::CAN_NOT_MULTIPLE_CREATE);
    craftCount->SetInteractable(!isSingle);
    btCraftSetMax->SetInteractable(!isSingle);
    RefreshPrice();
  }

 private:
  void RefreshInherit() {
    panelInherit->SetActive(order->inherit.has_value());
    if (!order->inherit) return;
    const MaterialItem& material = *order->inherit;
    FillMaterial(inheritRow, material, *cellInherit);
    Recipes candidates;  // one of each name
    for (const ResourceItem* kind : ResourceManager::Get().GetItemsByParent(material.id)) {
      // Kinds that share a name are listed once, represented by the first one found.
      if (std::ranges::none_of(candidates, [&](auto* other) { return other->name == kind->name; }))
        candidates.push_back(kind);
    }
    // A sole candidate is shown in the inherit cell itself, and the list is emptied. This follows
    // FillMaterial so that the name set here replaces the one written there.
    if (candidates.size() == 1) {
      cellInherit->Refresh(candidates[0]).txtDesc->SetText("");
      cellInherit->txtName->SetText(GetPieceName(*candidates[0], material.level));
      candidates.clear();
    }
    auto next = candidates.begin();
    // `next` advances once per child, so the number of children asked for must equal the number of
    // candidates.
    for (Node* one :
         Utility::GetRecycleChildren(goCandidate.Get(), candidates.size() > 1 ? int(candidates.size()) : 0)) {
      const ResourceItem& kind = **next++;
      one->Get<Cell_Item>()->Refresh(&kind).bt->SetOnClick(
          this, [name = GetPieceName(kind, material.level)] { Popup_ItemTooltip::Show(name, ""); });
    }
  }

  void FillMaterial(int row, const MaterialItem& material, Cell_Item& line) {
    const ResourceItem* kind = ResourceItem::Get(material.id);
    // A piece is one specific item and a weapon is picked by copies; both are registered by hand.
    // Other materials are simply counted in the bag.
    const bool isPiece = row == inheritRow || IsPickedPiece(material), isWeapon = !isPiece && IsPickedWeapon(material),
               isPicked = isPiece || isWeapon;
    // For picked rows this is what was registered, not what is owned: with 8 copies in the bag and
    // 2 registered, it is 2.
    const int64_t have = isPicked ? order->Registered(row) : MyPlayer::Get()->GetItemCount(material.id),
                  need = order->Required(row);
    line.Refresh(kind).txtDesc->SetText("");
    if (isPiece && kind) line.txtName->SetText(GetPieceName(*kind, material.level));
    if (isWeapon && kind)
      line.txtName->SetText(
          Utility::SFormat("{0} ({1}/{2})", kind->name, ToHaveText(have, need), Utility::ToMoneyNum(need)));
    line.node->Find<Label>("Value")->SetText(isPicked ? ""
                                                      : ToHaveText(have, need) + " / " + Utility::ToMoneyNum(need));
    // The two conditions are opposites, so a picked row shows exactly one of the buttons and an
    // ordinary material shows neither.
    for (auto [name, isShown] : {std::pair("Select", have < 1), std::pair("Clear", have > 0)}) {
      auto button = line.node->Find<Button>(name);
      button->node->SetActive(isPicked && isShown);
      // Row and material are captured by value because the click comes long after this call has
      // ended.
      button->SetOnClick(this, [this, row, material] { OnMaterial(row, material); });
    }
    line.node->Get<Button>()->SetOnClick(this, [this, row, material, isPicked] {
      isPicked ? OnMaterial(row, material) : void(Popup_ItemTooltip::Show(material.id));
    });
  }

  void RefreshPrice() {
    const ResourceItem& recipe = order->recipe;
    int64_t rubies = int64_t(recipe.cashPrice) * order->Count();
    // Multiplied in 128 bits and then capped: a price of 10^18 for 20 crafts would be 2*10^19,
    // beyond the 64-bit limit of about 9.2*10^18.
    int64_t coins = int64_t(std::min<__int128>(__int128(recipe.price) * order->Count(), INT64_MAX));
    // Rubies take precedence when a recipe has both prices, and "Free" appears when neither is
    // above zero.
    btCraft->node->Find<Label>("Amount")->SetText(rubies > 0  ? Utility::ToMoneyNum(rubies)
                                                  : coins > 0 ? Utility::ToUnitString(coins)
                                                              : L("Free"));
    btCraft->node->Find<Image>("Coin")->SetPicture(rubies > 0 ? GlobalData::Get().spriteRuby
                                                              : GlobalData::Get().spriteCoin);
    // Any reason that blocks crafting marks the button, not just a lack of money.
    ShowMissing(*btCraft->node, order->Check() != BlockCraftReason::NONE);
  }

  // --- Picking and crafting

  void OnMaterial(int row, const MaterialItem& material) {
    // A row that already holds something is emptied by the tap; choosing again takes a second tap.
    if (order->Registered(row) > 0) {
      order->registeredItemIDs.erase(row);
      return Refresh();
    }
    if (row != inheritRow) return Pick(row, material);
    bool isSpecial = order->recipe.ContainsTag(Tag::INHERIT_SPECIAL_OPTION);
    // Inheriting needs the player's consent first, so the picker opens from the confirmation.
    Confirm(this, L(isSpecial ? "Popup_Craft_AlertInheritSpecialOption" : "Popup_Craft_AlertInheritOption"),
            [this, material] { Pick(inheritRow, material); });
  }

  void Pick(int row, const MaterialItem& material) {
    auto picked = [this, row](const std::vector<int64_t>& ids) {
      order->registeredItemIDs[row] = ids;
      Redraw();
    };
    // A piece row takes one item. Everything registered in other rows is excluded, so the same
    // piece cannot fill two of them.
    if (!IsPickedWeapon(material))
      return PickEquipment(material.id, material.level, 1, order->AllRegistered(), {this, picked});
    PickWeapons(material.id, order->Required(row), {this, [picked](const std::vector<int64_t>* ids) {
                                                      // Null means the player cancelled, which leaves the
                                                      // row as it was; an empty list would overwrite it.
                                                      if (ids) picked(*ids);
                                                    }});
  }

  void OnSetMax() { craftCount->Set(GetMaxCraftCount(order->recipe)); }

  void OnCraft() {
    const BlockCraftReason reason = order->Check();
    // The button still reacts when crafting is blocked, so that the player is told the reason.
    if (reason != BlockCraftReason::NONE) return Utility::ToToast("Popup_Craft_Alert_" + std::string(NameOf(reason)));
    auto crafted = [this, id = int(order->recipe.id)](const network::CreateItem::Result& result) {
      ShowReceived(result.add_items(), {.source = id, .title = L("Popup_GotItems")});
      // The registered pieces belonged to the finished craft and must not carry over into the next
      // request.
      order->registeredItemIDs.clear();
      PlatformManager::LogEvent("Craft", {{"Item_Id", std::to_string(id)}});
    };
    Ask(this, order->ToRequest(), crafted, {.skipRefreshEdge = true});
  }

  Ref<Cell_Item> cell, cellInherit;
  Ref<Label> txtName, txtDesc, txtEquipmentInfo;
  Ref<Node> panelInherit, goCandidate;
  Ref<UITableView> tableRecipe;
  Ref<Stepper> craftCount;
  Ref<AnimatedButton> btCraftSetMax, btCraft;

  // Empty until a token has named a known recipe; Refresh hides the popup in that case.
  std::optional<CraftOrder> order;
};
REGISTER(Popup_Craft)
