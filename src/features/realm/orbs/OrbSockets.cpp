// Setting an orb into a piece of equipment, and taking it out again.
//
// Requests name a socket by its line of options. That is the socket's own number only while every orb has one stat:
// with an orb of two, the server would take out the wrong one.
#include "core/Parse.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "features/equipment/parts/Parts.h"
#include "features/realm/RealmScreen.h"
#include "features/realm/orbs/OrbRules.h"
#include "items/cells/Cell_Cost.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/items/ItemTexts.h"
#include "ui/lists/UITableView.h"
#include "ui/popups/Popup_Alert.h"
#include "ui/texts/GameTexts.h"

namespace {

void ShowDescriptions(Node& cellDesc, std::string_view key) {
  const std::vector<std::string> lines = Localizer::Get().GetList(key);
  auto line = lines.begin();
  for (Node* cell : Utility::GetRecycleChildren(&cellDesc, int(lines.size())))
    cell->Find<Label>("Text")->SetText(*line++);
}

}  // namespace

// Popup_ManageOrb:EQUIPMENT_ID
class Popup_ManageOrb : public ItemScreen {
  FIELDS(ItemScreen, stage, cellDesc, cellOption)
 public:
  void Started() override {
    ItemScreen::Started();
    if (IsOpen()) ShowDescriptions(*cellDesc, "Popup_ManageOrb_Desc");
  }
  void Refresh() override;

 private:
  static constexpr int extract = 4, remove = 7;

  Ref<Popup_Alert> Confirm(const std::string& key, int action, int index);
  void OnExtract(int index);
  void TakeOut(int action, int index);

  Ref<GearStage> stage;
  Ref<Node> cellDesc, cellOption;
};
REGISTER(Popup_ManageOrb)

void Popup_ManageOrb::Refresh() {
  stage->Show(titem);
  auto& sprites = GameData::Get().spritesByKey;
  const std::string emptyOrb = sprites.contains("EmptyOrb") ? sprites.at("EmptyOrb") : "";
  const auto lines = ToOrbOptionStats(*titem);
  int index = 0;
  for (Node* row : Utility::GetRecycleChildren(cellOption.Get(), int(lines.size()))) {
    auto& [orb, line] = At(lines, index);
    row->Find<Label>("Text")->SetText(ByFormat("OrbOptionFormat_Management", line.optionName, line.valueString,
                                               line.valueRangeString, GetSpriteString(orb, emptyOrb)));
    row->Find("Buttons")->SetActive(orb);
    row->Find<Button>("Btn_Extract")->click.Set(this, [=, this] { OnExtract(index); });
    row->Find<Button>("Btn_Remove")->click.Set(this, [=, this] {
      Confirm("Popup_ManageOrb_Alert_Remove", remove, index);
    });
    index++;
  }
}

Ref<Popup_Alert> Popup_ManageOrb::Confirm(const std::string& key, int action, int index) {
  auto alert = GameManager::Get().ShowAlert(this, AlertType::YES_NO, L(key + "_Desc"), [=, this](int answer) {
    if (answer == OK && Alive()) TakeOut(action, index);
  });
  alert->SetTitle(L(key + "_Title"));
  return alert;
}

void Popup_ManageOrb::OnExtract(int index) {
  Popup_Alert& alert = Confirm("Popup_ManageOrb_Alert_Extract", extract, index)->SetBuyText(L("Extract"));
  if (const int currency = resItem->orbReleaseItemID; currency >= 1) {
    alert.SetBuyInfo(currency, resItem->orbReleaseCount)
        .SetPriceText(ToHaveNeedText(MyPlayer::Get()->GetItemCount(currency), resItem->orbReleaseCount));
  } else if (resItem->orbReleaseCashPrice > 0) {
    alert.SetCashBuyInfo(resItem->orbReleaseCashPrice);
  }
}

void Popup_ManageOrb::TakeOut(int action, int index) {
  network::UseCashItem request;
  request.set_item_id(titem->id());
  request.set_param1(action);
  request.set_param2(index);
  Change(this, request, [=, this](Outcome outcome) {
    if (!outcome.hasWorked) return;
    stage->ShowResult(action == extract);
    Reread();
    Refresh();
  });
}

// Popup_RegisterOrb:EQUIPMENT_ID:SOCKET, or Popup_RegisterOrb:ORB_ID:VIEW_ONLY
class Popup_RegisterOrb : public ItemScreen {
  FIELDS(ItemScreen, cellSelectedOrb, cellDesc, txtOrbName, txtOrbOptions, txtAddableOptions, btnRegister,
         btnSpecialBonus, dropdownGrade, dropdownType, table, viewModeDisableObjects)
  ACTIONS(Refresh, OnAddableOptions, OnSpecialBonus, OnRegister)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void Started() override;
  void Refresh() override;

 private:
  void RefreshTable();
  std::string OptionsKey() const;
  void OnAddableOptions();
  void OnSpecialBonus();
  void OnRegister();

  Ref<Cell_Item> cellSelectedOrb;
  Ref<Node> cellDesc;
  Ref<Label> txtOrbName, txtOrbOptions, txtAddableOptions;
  Ref<AnimatedButton> btnRegister, btnSpecialBonus;
  Ref<DropDown> dropdownGrade, dropdownType;
  Ref<UITableView> table;
  std::vector<Ref<Node>> viewModeDisableObjects;

  bool isViewOnly = false;
  int targetIndex = -1;
  ItemPtr selectedOrb;
  ItemList orbs;
};
REGISTER(Popup_RegisterOrb)

void Popup_RegisterOrb::InitializeUsingToken(const std::vector<std::string>& tokens) {
  if (Utility::GetSafe(tokens, 1) != "VIEW_ONLY") {
    targetIndex = Utility::TryParse<int>(Utility::GetSafe(tokens, 1)).value_or(-1);
    return ItemScreen::InitializeUsingToken(tokens);
  }
  selectedOrb = MyPlayer::Get()->GetItem(Utility::TryParse<int64_t>(tokens[0]).value_or(0));
  isViewOnly = selectedOrb && GetData(*selectedOrb);
  needsItem = !isViewOnly;
}

void Popup_RegisterOrb::Started() {
  int highest = 0;
  for (auto* orb : ResourceManager::Get().GetItemsByTag(Tag::ORB)) highest = std::max(highest, orb->grade);
  FillDropDown(*dropdownGrade, Localizer::Get().GetList("Grade", 0, highest));
  FillDropDown(*dropdownType, Localizer::Get().GetList("OrbType", 0));
  ShowDescriptions(*cellDesc, "Popup_RegisterOrb");
  ItemScreen::Started();
}

void Popup_RegisterOrb::Refresh() {
  for (auto& part : viewModeDisableObjects) part->SetActive(!isViewOnly);
  if (!isViewOnly) RefreshTable();
  const ResourceItem* orb = selectedOrb ? GetData(*selectedOrb) : nullptr;
  cellSelectedOrb->RefreshForOrb(selectedOrb).node->SetActive(true);
  btnSpecialBonus->node->SetActive(orb && orb->isSpecial);
  txtOrbName->SetText(orb ? GetNameByGrade(*orb) : "");
  txtOrbOptions->SetText(orb ? ToOptionString(*selectedOrb) : "");
  txtAddableOptions->SetText(orb ? L(OptionsKey()) : "--");
  btnRegister->GetInteractor().Update(orb, "Popup_RegisterOrb_NoOrbs").Apply();
}

void Popup_RegisterOrb::RefreshTable() {
  orbs = GetSettableOrbs(dropdownGrade->Value(), dropdownType->Value());
  if (!selectedOrb && !orbs.empty()) selectedOrb = orbs[0];
  table->Initialize(
      this, int(orbs.size()),
      [this](int row, Cell_Item& cell) {
        cell.RefreshForOrb(At(orbs, row)).ShowSelected(At(orbs, row)->id() == selectedOrb->id());
      },
      [this](int row) {
        selectedOrb = At(orbs, row);
        Refresh();
      });
}

std::string Popup_RegisterOrb::OptionsKey() const {
  return IsExtracted(*selectedOrb) ? "Popup_RegisterOrb_AddedOptions" : "Popup_RegisterOrb_AddableOptions";
}

void Popup_RegisterOrb::OnAddableOptions() {
  if (selectedOrb) Popup_ItemTooltip::Show(L(OptionsKey() + "_Title"), ToOptionString(*selectedOrb));
}

void Popup_RegisterOrb::OnSpecialBonus() {
  Popup_ItemTooltip::Show(L("Popup_RegisterOrb_SpecialBonus_Title"), L("Popup_RegisterOrb_SpecialBonus_Desc"));
}

void Popup_RegisterOrb::OnRegister() {
  if (targetIndex < 0 || !titem || !selectedOrb) return;
  network::UseCashItem request;
  request.set_item_id(selectedOrb->id());
  request.set_target_item_id(titem->id());
  request.set_param1(targetIndex);
  Change(this, request, [](Outcome) {});
  Hide();
}
