/*
 * Runs the tama page of the equipment popup: a grid of candidates filtered by grade, the details
 * of the selected one, and one button whose meaning changes. The state is selectedTamaID; together
 * with the piece it decides NextStep(), which sets the label, the price and the request. A click
 * goes through OnTama() to Perform(), which locks the screen with the overlay, asks the server,
 * plays the effect and refreshes.
 */
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/controls/CustomDropdown.h"
#include "features/equipment/EquipmentRules.h"
#include "features/equipment/info/Popup_EquipmentInfo.h"
#include "items/cells/Cell_Cost.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/using.pb.h"
#include "rules/Tamas.h"
#include "shell/Ask.h"
#include "ui/controls/CustomToggle_Old.h"
#include "ui/lists/UITableView.h"

// Cuts the slot for a tama into a piece, sets one into it, and takes it out again.
class EquipmentTamaTab : public EquipmentTab {
  FIELDS(EquipmentTab, toggleCreateTamaSlot, panelSelected, cellTama, goTamaLines, txtNoSelection, dropdownGrade,
         tableTamas, txtTamaMaterialTitle, materials, btnTama)
  ACTIONS(Refresh, OnTama)
 public:
  void Created() override {
    // Stays 0 when no item carries the tag, so the list is still built with a valid upper bound.
    int highest = 0;
    for (const ResourceItem* tama : ResourceManager::Get().GetItemsByTag(Tag::TAMA))
      highest = std::max(highest, tama->grade);
    dropdownGrade->SetOptions(Localizer::Get().GetList("Grade", 0, highest));
  }

  void Refresh() override {
    toggleCreateTamaSlot->Toggle(!HasEnabledTamaSlot(*Screen().Item()));
    // Has to run before the lookup below, because it picks the first selection when there is none.
    RefreshGrid();
    const ItemPtr& tama = MyPlayer::Get()->GetItem(selectedTamaID);
    cellTama->RefreshForTama(tama);
    goTamaLines->SetActive(bool(tama));
    Utility::RefreshTamaOptions(goTamaLines->Find("Line"), tama, false);
    txtNoSelection->node->SetActive(!tama);
    RefreshAction();
  }

 private:
  static constexpr int place = 0;

  TamaStep NextStep() const {
    const network::TItem* registered = GetRegisteredTama(*Screen().Item());
    // Tested first, so selecting the tama that is already set offers its release. With tama 7 set,
    // 7 gives FREE and 9 gives SET.
    if (registered && registered->id() == selectedTamaID) return TamaStep::FREE;
    return HasEnabledTamaSlot(*Screen().Item()) ? TamaStep::SET : TamaStep::OPEN;
  }

  void RefreshGrid() {
    const std::vector<int64_t> registered = GetRegisteredTamas(*Screen().Item());
    ItemList tamas = GetTamaCandidates(*Screen().Item(), dropdownGrade->Value());
    // The default is a tama already set, else the first candidate, else 0. A later change of grade
    // keeps the selection, even if the grid no longer lists it.
    if (selectedTamaID == 0) selectedTamaID = !registered.empty() ? registered[0] : tamas.empty() ? 0 : tamas[0]->id();
    // The lists are captured by copy, because the table may draw cells after this method has
    // returned.
    tableTamas->Initialize(this, int(tamas.size()), [=, this](int row, Cell_Item& cell) {
      const int64_t id = At(tamas, row)->id();
      cell.RefreshForTama(At(tamas, row))
          .ShowSelected(id == selectedTamaID)
          .ShowEquipped(std::ranges::count(registered, id) > 0);
      cell.bt->SetOnClick(this, [this, id] {
        // The exchange stores the new id and yields the old one, so a click on the selected cell
        // redraws nothing.
        if (std::exchange(selectedTamaID, id) != id) Refresh();
      });
    });
  }

  void RefreshAction() {
    const TamaStep step = NextStep();
    const char* name = step == TamaStep::OPEN ? "Create" : step == TamaStep::FREE ? "Release" : "Register";
    Bill bill = TamaBill(Screen().Row(), step);
    // Charges without an item or with a count below 1 would show up as empty cost cells.
    std::erase_if(bill, [](const Charge& charge) { return charge.dataID == 0 || charge.count < 1; });
    btnTama->node->Find<Label>("Label")->SetText(L(name));
    txtTamaMaterialTitle->SetText(L(std::string("Popup_EquipmentInfo_Tama_Materials_") + name));
    Utility::RefreshMaterialTable(*materials, {bill.begin(), bill.end()});
    const ItemPtr& tama = MyPlayer::Get()->GetItem(selectedTamaID);
    btnTama->GetInteractor().Update(MayChangeTama(*MyPlayer::Get(), *Screen().Item(), place, step, tama.get())).Apply();
  }

  void OnTama() {
    const TamaStep step = NextStep();
    auto perform = [this, step] {
      // Tested when the action starts and not on the click, since the overlay may have become busy
      // while the confirmation was open. Opening a slot skips the confirmation.
      if (!Screen().overlay->IsBusy()) Run(Perform(step));
    };
    if (step == TamaStep::OPEN) return perform();
    Confirm(this,
            step == TamaStep::SET ? L("Popup_EquipmentInfo_Alret_RegisterTama")
                                  : L("Popup_EquipmentInfo_Alret_ReleaseTama"),
            perform);
  }

  Routine Perform(TamaStep step) {
    Popup_EquipmentInfo& screen = Screen();
    co_await screen.overlay->Enter({screen.stage->node, panelSelected});
    UIPopup::PlayFX("equipment_upgrade");
    network::UseCashItem request;
    // When setting, the tama is the item used and the piece its target; for opening and releasing,
    // the piece is both.
    request.set_item_id(step == TamaStep::SET ? selectedTamaID : screen.Item()->id());
    request.set_target_item_id(screen.Item()->id());
    request.set_param1(int(step));
    if (step != TamaStep::SET) request.set_param2(place);
    auto changed =
        Ask(this, request, [](auto&) { LoginEdgeQuick(); }, {.withLoading = false, .outlives = step != TamaStep::OPEN});
    co_await Until{changed};
    // A failed request skips the effect, but the refresh and Leave() below still run, so the
    // screen does not stay locked.
    if (changed) {
      co_await ShowEffect(step);
      screen.stage->Sparkle(true);
    }
    screen.Refresh();
    co_await screen.overlay->Leave();
  }

  Routine ShowEffect(TamaStep step) {
    constexpr float seconds = 0.3f;
    Node* bead = Screen().stage->node->Find("Bead");
    if (step == TamaStep::OPEN) {
      co_await Screen().stage->Flash();
    } else if (step == TamaStep::FREE) {
      co_await ScaleTo(bead, 0, seconds).SetEase(Ease::InBack);
      // The bead belongs to the stage and is used again, so its size is restored after it has
      // shrunk to nothing.
      bead->SetScale(1);
    } else {
      Node* icon = cellTama->imgIcon->node;
      const Vec2 home = icon->Position();
      // MoveBy works in the parent's space, so the global gap is converted first: under a parent
      // scaled by 2, a gap of 100 becomes a move of 50.
      const Vec2 way =
          icon->Parent()->GlobalMatrix().Inverse().Direction(bead->GlobalPosition() - icon->GlobalPosition());
      co_await MoveBy(icon, way, seconds).SetEase(Ease::InBack);
      icon->SetPosition(home);
    }
  }

  Ref<CustomToggle_Old> toggleCreateTamaSlot;
  Ref<Node> panelSelected, goTamaLines;
  Ref<Cell_Item> cellTama;
  Ref<CustomDropdown> dropdownGrade;
  Ref<UITableView> tableTamas;
  Ref<Label> txtNoSelection, txtTamaMaterialTitle;
  Ref<CostRow> materials;
  Ref<AnimatedButton> btnTama;
  // 0 stands for no selection.
  int64_t selectedTamaID = 0;
};
REGISTER(EquipmentTamaTab)
