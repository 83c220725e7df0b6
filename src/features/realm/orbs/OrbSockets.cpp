// Setting an orb into a piece of equipment, and taking it out again. Requests name a socket by its line of options.
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/GameData.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/controls/CustomDropdown.h"
#include "features/equipment/parts/Parts.h"
#include "features/realm/orbs/OrbRules.h"
#include "items/ItemScreen.h"
#include "items/cells/Cell_Cost.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items/using.pb.h"
#include "rules/GearUse.h"
#include "shell/Ask.h"
#include "shell/items/ItemTexts.h"
#include "ui/Nodes.h"
#include "ui/lists/UITableView.h"
#include "ui/popups/Popup_Alert.h"
#include "ui/texts/GameTexts.h"

// The iterator advances with the cells and is not checked against the end; asking for exactly as
// many cells as there are lines keeps the two in step.
static void ShowDescriptions(Node& cellDesc, std::string_view key) {
  const std::vector<std::string> lines = Localizer::Get().GetList(key);
  auto line = lines.begin();
  for (Node* cell : Utility::GetRecycleChildren(&cellDesc, int(lines.size())))
    cell->Find<Label>("Text")->SetText(*line++);
}

// Captures nothing of the popup, so it can handle a reply after the popup has closed. Both popups
// pass it to Ask.
static void TellField(const network::UseCashItem::Result&) { LoginEdgeQuick(); }

// Popup_ManageOrb:EQUIPMENT_ID
class Popup_ManageOrb : public ItemScreen {
  FIELDS(ItemScreen, stage, cellDesc, cellOption)
 public:
  void Started() override {
    ItemScreen::Started();
    // Left out when the popup is no longer open after the base class has started.
    if (IsOpen()) ShowDescriptions(*cellDesc, "Popup_ManageOrb_Desc");
  }

 private:
  void Draw() override {
    stage->Show(Item());
    // The sprite that stands in a line's text for a socket without an orb.
    const std::string& emptyOrb = FindOrNone(GameData::Get().spritesByKey, "EmptyOrb");
    const auto lines = ToOrbOptionStats(*Item());
    int index = 0;
    for (Node* row : Utility::GetRecycleChildren(cellOption.Get(), int(lines.size()))) {
      auto& [orb, line] = At(lines, index);
      row->Find<Label>("Text")->SetText(ByFormat("OrbOptionFormat_Management", line.optionName, line.valueString,
                                                 line.valueRangeString, GetSpriteString(orb, emptyOrb)));
      // An empty socket has a null orb and offers nothing to take out.
      row->Find("Buttons")->SetActive(orb);
      // The lambdas copy `index` as it is in this pass, before the increment below. It is the
      // socket's line, which the request later names, so the rows must keep the order of
      // ToOrbOptionStats.
      row->Find<Button>("Btn_Extract")->SetOnClick(this, [=, this] { OnExtract(index); });
      row->Find<Button>("Btn_Remove")->SetOnClick(this, [=, this] {
        ConfirmTakingOut("Popup_ManageOrb_Alert_Remove", GearUse::DESTROY_ORB, index);
      });
      index++;
    }
  }

  // The key is the stem of two texts, ending in "_Desc" and "_Title". The alert is returned so
  // that OnExtract can add a price; removing shows none.
  Ref<Popup_Alert> ConfirmTakingOut(const std::string& key, int action, int index) {
    auto alert = Confirm(this, L(key + "_Desc"), [=, this] { TakeOut(action, index); });
    alert->SetTitle(L(key + "_Title"));
    return alert;
  }

  void OnExtract(int index) {
    Popup_Alert& alert =
        ConfirmTakingOut("Popup_ManageOrb_Alert_Extract", GearUse::EXTRACT_ORB, index)->SetBuyText(L("Extract"));
    // A price in items goes before a price in cash. With neither, the alert shows no price at all.
    if (const int currency = Row().orbReleaseItemID; currency >= 1) {
      const int64_t owned = MyPlayer::Get()->GetItemCount(currency), needed = Row().orbReleaseCount;
      // The figure owned is coloured by how it compares with the figure needed; too few does not
      // keep the alert from opening.
      const Color color = Utility::GetFigureColor(double(owned), double(needed));
      alert.SetBuyInfo(currency, Row().orbReleaseCount)
          .SetPriceText(Utility::SFormat("{0}/{1}", Utility::ColorText(Utility::ToUnitString(owned), color), needed));
    } else if (Row().orbReleaseCashPrice > 0) {
      alert.SetCashBuyInfo(Row().orbReleaseCashPrice);
    }
  }

  // The equipment is the item here and param2 names the socket; OnRegister below fills the request
  // the other way round.
  void TakeOut(int action, int index) {
    network::UseCashItem request;
    request.set_item_id(itemID);
    request.set_param1(action);
    request.set_param2(index);
    Ask(this, request, TellField, {.withLoading = false, .outlives = true});
  }

  Ref<GearStage> stage;
  Ref<Node> cellDesc, cellOption;
};
REGISTER(Popup_ManageOrb)

// Popup_RegisterOrb:EQUIPMENT_ID:SOCKET, or Popup_RegisterOrb:ORB_ID:VIEW_ONLY
class Popup_RegisterOrb : public ItemScreen {
  // Works in two modes. Normally it lists the player's orbs and sets the chosen one into a socket
  // of the equipment; in view-only mode it shows a single orb and never builds the list.
  FIELDS(ItemScreen, cellSelectedOrb, cellDesc, txtOrbName, txtAddableOptions, btnSpecialBonus, dropdownGrade,
         dropdownType, table, viewModeDisableObjects)
  ACTIONS(Refresh, OnAddableOptions, OnSpecialBonus, OnRegister)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    if (Utility::GetSafe(tokens, 1) != "VIEW_ONLY") {
      // A missing or unreadable socket becomes -1, which OnRegister refuses.
      targetIndex = Utility::TryParse<int>(Utility::GetSafe(tokens, 1)).value_or(-1);
      return ItemScreen::InitializeUsingToken(tokens);
    }
    // In this mode the first token is an orb, so the base class does not get to read it as
    // equipment. The mode holds only if the player has that orb and its data is found; otherwise
    // NeedsItem still asks for equipment.
    orbID = Utility::TryParse<int64_t>(tokens[0]).value_or(0);
    isViewOnly = Orb() && GetData(*Orb());
  }

  void Started() override {
    int highest = 0;
    // The list of grades reaches as far as the best orb in the game's data, whatever the player
    // owns.
    for (auto* orb : ResourceManager::Get().GetItemsByTag(Tag::ORB)) highest = std::max(highest, orb->grade);
    dropdownGrade->SetOptions(Localizer::Get().GetList("Grade", 0, highest));
    dropdownType->SetOptions(Localizer::Get().GetList("OrbType", 0));
    ShowDescriptions(*cellDesc, "Popup_RegisterOrb");
    ItemScreen::Started();
  }

 private:
  const ItemPtr& Orb() const { return MyPlayer::Get()->GetItem(orbID); }
  bool NeedsItem() const override { return !isViewOnly; }

  void Draw() override {
    for (auto& part : viewModeDisableObjects) part->SetActive(!isViewOnly);
    // Comes before the orb is read, because it may choose another one.
    if (!isViewOnly) RefreshTable();
    const ResourceItem* orb = Orb() ? GetData(*Orb()) : nullptr;
    cellSelectedOrb->RefreshForOrb(Orb());
    btnSpecialBonus->node->SetActive(orb && orb->isSpecial);
    txtOrbName->SetText(orb ? GetNameByGrade(*orb) : "");
    txtAddableOptions->SetText(orb ? L(OptionsKey()) : "--");
  }

  void RefreshTable() {
    // The values of both lists go straight into the filter, where 0 lets anything through.
    orbs = GetSettableOrbs(dropdownGrade->Value(), dropdownType->Value());
    // Falls back to the best orb listed when the chosen one is gone or used up, or to 0 when the
    // list is empty. A choice that still exists is kept, even if the filter now hides it.
    if (!Orb() || GetItemCount(*Orb()) < 1) orbID = orbs.empty() ? 0 : orbs[0]->id();
    table->Initialize(
        this, int(orbs.size()),
        [this](int row, Cell_Item& cell) {
          // Rows are read from the member `orbs`, so it may be replaced only together with a new
          // Initialize of the table.
          cell.RefreshForOrb(At(orbs, row)).ShowSelected(At(orbs, row)->id() == orbID);
        },
        [this](int row) {
          orbID = At(orbs, row)->id();
          Refresh();
        });
  }

  // Dereferences the orb, so callers check first that there is one.
  std::string OptionsKey() const {
    return IsExtracted(*Orb()) ? "Popup_RegisterOrb_AddedOptions" : "Popup_RegisterOrb_AddableOptions";
  }

  void OnAddableOptions() {
    if (Orb()) Popup_ItemTooltip::Show(L(OptionsKey() + "_Title"), ToOptionString(*Orb()));
  }

  void OnSpecialBonus() {
    Popup_ItemTooltip::Show(L("Popup_RegisterOrb_SpecialBonus_Title"), L("Popup_RegisterOrb_SpecialBonus_Desc"));
  }

  void OnRegister() {
    // View-only mode stops here as well, since it leaves targetIndex at -1.
    if (targetIndex < 0 || !HasItem() || !Orb()) return;
    network::UseCashItem request;
    // The orb is the item used and the equipment its target, with the socket in param1.
    request.set_item_id(orbID);
    request.set_target_item_id(itemID);
    request.set_param1(targetIndex);
    Ask(this, request, TellField, {.withLoading = false, .outlives = true});
    // Closes without waiting for the reply, which TellField handles without the popup.
    Hide();
  }

  Ref<Cell_Item> cellSelectedOrb;
  Ref<Node> cellDesc;
  Ref<Label> txtOrbName, txtAddableOptions;
  Ref<AnimatedButton> btnSpecialBonus;
  Ref<CustomDropdown> dropdownGrade, dropdownType;
  Ref<UITableView> table;
  std::vector<Ref<Node>> viewModeDisableObjects;

  bool isViewOnly = false;
  int targetIndex = -1;
  // 0 while none is chosen. An id is kept and not a pointer, so Orb() looks the item up afresh
  // each time.
  int64_t orbID = 0;  // the chosen one
  ItemList orbs;
};
REGISTER(Popup_RegisterOrb)
