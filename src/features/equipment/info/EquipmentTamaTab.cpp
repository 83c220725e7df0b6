#include "core/ItemIDs.h"
#include "data/Localizer.h"
#include "engine/controls/DropDown.h"
#include "features/equipment/EquipmentRules.h"
#include "features/equipment/info/Popup_EquipmentInfo.h"
#include "items/cells/Cell_Cost.h"
#include "net/messages/items.pb.h"
#include "rules/GearUse.h"
#include "shell/Ask.h"

// Cuts the slot for a tama into a piece, sets one into it, and takes it out again.
class EquipmentTamaTab : public EquipmentTab {
  FIELDS(EquipmentTab, panelCreate, panelChoose, panelSelected, cellTama, goTamaLines, txtNoSelection, dropdownGrade,
         tableTamas, txtTamaMaterialTitle, materials, btnTama)
  ACTIONS(Refresh, OnTama)
 public:
  void Created() override;
  void Refresh() override;

 private:
  enum class Action { Register = 0, Create = GearUse::OPEN_TAMA_SLOT, Release = GearUse::FREE_TAMA };

  Action NextAction() const;
  void RefreshGrid();
  void RefreshAction();
  void OnTama();
  Routine Perform(Action action);
  Routine ShowEffect(Action action);

  Ref<Node> panelCreate, panelChoose, panelSelected, goTamaLines;
  Ref<Cell_Item> cellTama;
  Ref<DropDown> dropdownGrade;
  Ref<UITableView> tableTamas;
  Ref<Label> txtNoSelection, txtTamaMaterialTitle;
  Ref<CostRow> materials;
  Ref<AnimatedButton> btnTama;
  int64_t selectedTamaID = 0;
};
REGISTER(EquipmentTamaTab)

void EquipmentTamaTab::Created() {
  std::vector<DropDown::Option> grades;
  for (std::string& name : Localizer::Get().GetList("Grade", 0, GetHighestGrade(DecomposeType::TAMA))) {
    grades.push_back({std::move(name)});
  }
  dropdownGrade->SetOptions(std::move(grades));
}

void EquipmentTamaTab::Refresh() {
  const bool hasSlot = HasEnabledTamaSlot(*Screen().Item());
  panelCreate->SetActive(!hasSlot);
  panelChoose->SetActive(hasSlot);
  RefreshGrid();
  const ItemPtr& tama = MyPlayer::Get()->GetItem(selectedTamaID);
  cellTama->RefreshForTama(tama);
  Utility::RefreshTamaOptions(goTamaLines->Find("Line"), tama, false);
  txtNoSelection->node->SetActive(!tama);
  RefreshAction();
}

void EquipmentTamaTab::RefreshGrid() {
  const network::TItem* registered = GetRegisteredTama(*Screen().Item());
  const int64_t registeredID = registered ? registered->id() : 0;
  ItemList tamas = GetTamaCandidates(*Screen().Item(), dropdownGrade->Value());
  if (selectedTamaID == 0) selectedTamaID = registered || tamas.empty() ? registeredID : tamas[0]->id();
  tableTamas->Initialize(this, int(tamas.size()), [=, this](int row, Cell_Item& cell) {
    const int64_t id = At(tamas, row)->id();
    cell.RefreshForTama(At(tamas, row)).ShowSelected(id == selectedTamaID).ShowEquipped(id == registeredID);
    cell.bt->click.Set(this, [this, id] {
      if (std::exchange(selectedTamaID, id) != id) Refresh();
    });
  });
}

EquipmentTamaTab::Action EquipmentTamaTab::NextAction() const {
  const network::TItem* registered = GetRegisteredTama(*Screen().Item());
  if (registered && registered->id() == selectedTamaID) return Action::Release;
  return HasEnabledTamaSlot(*Screen().Item()) ? Action::Register : Action::Create;
}

void EquipmentTamaTab::RefreshAction() {
  const ResourceItem& row = Screen().Row();
  auto offer = [&](const std::string& text, const std::string& title, int rubies, int itemID, int count) {
    btnTama->node->Find<Label>("Label")->SetText(text);
    txtTamaMaterialTitle->SetText(title);
    return materials->Show({{ItemIDs::RUBY, rubies}, {itemID, itemID > 0 ? count : 0}});
  };
  const Action action = NextAction();
  const bool canPay =
      action == Action::Create    ? offer(L("Create"), L("Popup_EquipmentInfo_Tama_Materials_Create"),
                                          row.tamaUnlockCashPrice, row.tamaUnlockItemID, row.tamaUnlockCount)
      : action == Action::Release ? offer(L("Release"), L("Popup_EquipmentInfo_Tama_Materials_Release"),
                                          row.tamaReleaseCashPrice, row.tamaReleaseItemID, row.tamaReleaseCount)
                                  : offer(L("Register"), L("Popup_EquipmentInfo_Tama_Materials_Register"),
                                          row.tamaRegisterCashPrice, row.tamaRegisterItemID, row.tamaRegisterCount);
  const bool registers = action == Action::Register;
  btnTama->GetInteractor()
      .Update(canPay, "Popup_UpgradeEquipment_Alert_NOT_ENOUGH_MATERIAL")
      .Update(!registers || selectedTamaID != 0, "Popup_EquipmentInfo_Alret_HasNotSelectedTama")
      .Update(!registers || !IsTamaRegistered(*Screen().Item()), "Popup_EquipmentInfo_Alret_AlreadyTamaRegistered")
      .Apply();
}

void EquipmentTamaTab::OnTama() {
  const Action action = NextAction();
  auto perform = [this, action] {
    if (!Screen().overlay->IsBusy()) Run(Perform(action));
  };
  if (action == Action::Create) return perform();
  Confirm(this,
          action == Action::Register ? L("Popup_EquipmentInfo_Alret_RegisterTama")
                                     : L("Popup_EquipmentInfo_Alret_ReleaseTama"),
          perform);
}

Routine EquipmentTamaTab::Perform(Action action) {
  Popup_EquipmentInfo& screen = Screen();
  co_await screen.overlay->Enter({screen.stage->node, panelSelected});
  UIPopup::PlayFX("equipment_upgrade");
  network::UseCashItem request;
  request.set_item_id(action == Action::Register ? selectedTamaID : screen.Item()->id());
  request.set_target_item_id(screen.Item()->id());
  request.set_param1(int(action));
  if (action != Action::Register) request.set_param2(0);
  auto changed = Ask(this, request, {}, {.withLoading = false, .renewsField = true});
  co_await Until{changed};
  if (changed) {
    co_await ShowEffect(action);
    screen.stage->ShowResult(true);
  }
  screen.Refresh();
  co_await screen.overlay->Leave();
}

Routine EquipmentTamaTab::ShowEffect(Action action) {
  constexpr float seconds = 0.3f;
  Node* bead = Screen().stage->node->Find("Bead");
  if (action == Action::Create) {
    co_await Screen().stage->Strike();
  } else if (action == Action::Release) {
    co_await ScaleTo(bead, 0, seconds).SetEase(Ease::InBack);
    bead->SetScale(1);
  } else {
    Node* icon = cellTama->imgIcon->node;
    const Vec2 home = icon->Position();
    const Vec2 way =
        icon->Parent()->GlobalMatrix().Inverse().Direction(bead->GlobalPosition() - icon->GlobalPosition());
    co_await MoveBy(icon, way, seconds).SetEase(Ease::InBack);
    icon->SetPosition(home);
  }
}
