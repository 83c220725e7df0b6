/*
 * Lets the player gather pieces to be taken apart and sends them off together. The selection lives
 * in the inventory and not here: the popup reads it at each refresh, and both the bulk choice and
 * the deselect buttons change it there. The grade popup only hands a number back through its
 * callback. Decomposing goes from the press over a confirmation to the request, and a result with
 * items closes the popup.
 */
#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "engine/controls/CustomDropdown.h"
#include "features/equipment/Equipment.h"
#include "features/equipment/EquipmentRules.h"
#include "features/inventory/Inventory.h"
#include "items/cells/Cell_Equipment.h"
#include "items/received/Received.h"
#include "net/messages/items/making.pb.h"
#include "shell/Ask.h"
#include "ui/GlobalData.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/GameTexts.h"

// Asks up to which grade everything is to be picked.
class Popup_DecomposeEquipmentBulkSelect : public UIPopup {
  FIELDS(UIPopup, dropdown, txtDesc)
 public:
  // Has to be called before OK can be pressed, because OnOK invokes the callback that is stored
  // here.
  void Initialize(OwnedCall<int> chosen, DecomposeType type) {
    callback = std::move(chosen);
    txtDesc->SetText(type == DecomposeType::TAMA ? L("Popup_DecomposeEquipmentBulkSelect_DescTama")
                                                 : L("Popup_DecomposeEquipmentBulkSelect_Desc"));
    std::vector<CustomDropdown::Option> grades;
    for (int grade = 1; grade <= std::min(GetHighestGrade(type), lastEntry); grade++) {
      grades.push_back({L("Popup_DecomposeEquipmentBulkSelect_Dropdown", Utility::ToGradeText(grade, WithoutColor)),
                        GlobalData::Get().GetGradeSprite(grade)});
    }
    dropdown->SetOptions(std::move(grades));
  }

  void OnOK() override {
    // The dropdown counts from 0 and grades from 1, so the third entry gives 3. The seventh has
    // the value 6, becomes 7 and is sent on as 8, to take in the grade above.
    int grade = dropdown->Value() + 1;
    callback(grade == lastEntry ? grade + 1 : grade);
    UIPopup::OnOK();
  }

 private:
  static constexpr int lastEntry = 7;  // which stands for the grade above it too

  Ref<CustomDropdown> dropdown;
  Ref<Label> txtDesc;
  OwnedCall<int> callback;
};
REGISTER(Popup_DecomposeEquipmentBulkSelect)

// Lies over the upper part of the bag, and shows what is picked there to be taken apart and what that gives.
class Popup_DecomposeEquipment : public UIPopup {
  FIELDS(UIPopup, table, tableTama, tableResult, btDecompose)
  ACTIONS(OnBulkSelect, OnDecompose)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // With no token, or one that names no type, the popup works on equipment.
    type = ParseEnum<DecomposeType>(tokens.empty() ? "" : tokens[0]).value_or(DecomposeType::EQUIPMENT);
  }

  void Refresh() override {
    // Without the open inventory there is no selection to show.
    if (!Inventory::IsOpen()) return Hide();
    const ItemList items = Inventory::SelectedItems();
    const bool isTama = type == DecomposeType::TAMA;
    table->node->SetActive(!isTama);
    tableTama->node->SetActive(isTama);
    (isTama ? tableTama : table)->Initialize(this, int(items.size()), [=, this](int row, Cell_Item& cell) {
      const ItemPtr& item = At(items, row);
      if (isTama) {
        cell.RefreshForTama(item);
      } else {
        cell.Refresh(item).bt->SetOnClick(this,
                                          [item] { ShowEquipmentInfo(item, EquipmentMode::VIEW_ONLY_WITH_OPTIONS); });
      }
      // The handler copies the item pointer, so it stays bound to this piece even after the list
      // has been rebuilt.
      cell.node->Find<Button>("Deselect")->SetOnClick(this, [item] {
        Inventory::SelectOrDeselectEquipmentToDecompose(item);
      });
    });

    ItemAmounts yield = GetDecomposeYield(items);
    // Materials without a resource row are dropped first, because the row callback below
    // dereferences the lookup.
    std::erase_if(yield, [](auto& sum) { return !ResourceItem::Get(sum.first); });
    tableResult->Initialize(this, int(yield.size()), [yield](int row, Node& line) {
      const ResourceItem& material = *ResourceItem::Get(At(yield, row).first);
      line.Find<Image>("Image")->SetPicture(GetIcon(material));
      line.Find<Label>("Name")->SetText(material.name);
      line.Find<Label>("Value")->SetText(Utility::ToMoneyNum(At(yield, row).second));
    });
    btDecompose->node->Find<Label>("Label")->SetText(L("Popup_DecomposeEquipment_Decompose_F", items.size()));
  }

 private:
  void OnBulkSelect() {
    auto chosen = [this](int grade) {
      if (Alive()) PickUpTo(grade);
    };
    GameManager::Get().ShowPopup<Popup_DecomposeEquipmentBulkSelect>()->Initialize({this, chosen}, type);
  }

  void PickUpTo(int grade) {
    // The call toggles, so the old selection has to be emptied first. With A and B selected and B
    // and C to be picked, this ends at B and C; without this line B would be switched off and A
    // would stay.
    for (const ItemPtr& item : Inventory::SelectedItems()) Inventory::SelectOrDeselectEquipmentToDecompose(item);
    for (const ItemPtr& item : PickForDecomposition(type, grade)) Inventory::SelectOrDeselectEquipmentToDecompose(item);
  }

  void OnDecompose() {
    if (Inventory::SelectedItems().empty()) return;
    Confirm(this, GetDecomposeQuestion(Inventory::SelectedItems()), [this] { Decompose(); });
  }

  void Decompose() {
    network::DecomposeItem request;
    // The ids come from the selection as it stands after the confirmation.
    for (const ItemPtr& item : Inventory::SelectedItems()) request.add_item_ids(item->id());
    auto decomposed = [this](const network::DecomposeItem::Result& result) {
      // A result that brings no items leaves the popup open and plays no sound.
      if (result.add_items().empty()) return;
      PlayFX("getReward");
      ShowReceived(result.add_items());
      Hide();
    };
    Ask(this, request, decomposed);
  }

  Ref<UITableView> table, tableTama, tableResult;
  Ref<AnimatedButton> btDecompose;
  DecomposeType type = DecomposeType::EQUIPMENT;
};
REGISTER(Popup_DecomposeEquipment)
