/*
 * Keeps a list of chosen materials with their counts and previews what they would do to the
 * piece's durability. Presses on either table end in the same method, which corrects the count and
 * redraws, so tables, slider and labels follow one list. After a confirmation the list is copied
 * into the request and emptied here.
 */
#include "core/NumberTexts.h"
#include "features/equipment/EquipmentRules.h"
#include "features/equipment/GearRequests.h"
#include "features/equipment/parts/Parts.h"
#include "items/ItemScreen.h"
#include "net/messages/items.pb.h"
#include "rules/EquipmentGrowth.h"
#include "shell/Ask.h"
#include "ui/controls/WhileHeld.h"
#include "ui/lists/UITableView.h"

// Mends a piece with several materials at once. A material that is held down is counted up, a chosen one down.
class Popup_RepairEquipment : public ItemScreen {
  FIELDS(ItemScreen, stage, txtAddDurability, sliderDurability, txtDurability, tableSelectedMaterials, tableMaterials,
         btRepair)
  ACTIONS(OnRepair)
 private:
  void Draw() override {
    auto ofMost = [this](int durability) {
      return Utility::ToMoneyNum(durability) + "/" + Utility::ToMoneyNum(Row().maxDurability);
    };
    stage->Show(Item());
    stage->cell->node->Find("Wear")->Find<Label>("Label")->SetText(ofMost(Item()->option().durability()));
    sliderDurability->Set(Ratio(float(NextDurability()), float(Row().maxDurability)));
    txtDurability->SetText(ofMost(NextDurability()));
    txtAddDurability->SetText("<color=#AEFB36>+" + Utility::ToMoneyNum(AddedDurability()) + "</color>");

    // The rows read a copy, because Choose changes and shortens the list itself.
    auto fillChosen = [this, chosen = selectedMaterials](int row, Cell_Item& cell) {
      const auto [dataID, count] = At(chosen, row);
      cell.Refresh(ResourceItem::Get(dataID)).RefreshCountText(Utility::ToMoneyNum(count));
      cell.node->Find<Button>("Remove")->SetOnClick(this, [this, dataID] { Choose(dataID, 0); });
      RunWhileHeld(this, *cell.bt, loop, [this, dataID] { return Count(dataID, -1); });
    };
    tableSelectedMaterials->Initialize(this, int(selectedMaterials.size()), fillChosen);

    ItemList owned = GetRepairMaterials();
    std::erase_if(owned, [](const ItemPtr& item) { return GetItemCount(*item) < 1; });
    tableMaterials->Initialize(this, int(owned.size()), [this, owned](int row, Node& line) {
      const int dataID = At(owned, row)->data_id();
      Cell_Item& cell = *line.Find<Cell_Item>("Material");
      cell.Refresh(ResourceItem::Get(dataID))
          .RefreshCountText(Utility::ToMoneyNum(GetItemCount(*At(owned, row))))
          .ShowSelected(selectedMaterials.CountOf(dataID) > 0);
      line.Find<AnimatedButton>("Max")->SetOnClick(this, [this, dataID] { Choose(dataID, INT_MAX); });
      RunWhileHeld(this, *cell.bt, loop, [this, dataID] { return Count(dataID, 1); });
    });
    // The button stays locked while a request of this popup is under way.
    btRepair->SetInteractable(!IsAsking(this));
  }

  // This sum is not capped, unlike NextDurability. At 80 of 100 with 50 added the label says +50,
  // while the slider and its text stop at 100. Every chosen id needs a resource row.
  int64_t AddedDurability() const {
    int64_t sum = 0;
    for (auto [dataID, count] : selectedMaterials) sum += count * RepairPerUnit(*ResourceItem::Get(dataID), Row());
    return sum;
  }

  int NextDurability() const {
    return int(std::min<int64_t>(Item()->option().durability() + AddedDurability(), Row().maxDurability));
  }

  void Choose(int dataID, int64_t count) {
    // Caps the count at what the player owns, so INT_MAX from the "Max" button means all of it.
    // With 5 owned it gives 5.
    selectedMaterials.Of(dataID) = std::min(count, MyPlayer::Get()->GetItemCount(dataID));
    // A count below 1 takes the entry out, which is how "Remove" works with 0.
    std::erase_if(selectedMaterials, [](auto& chosen) { return chosen.second < 1; });
    Refresh();
  }

  Routine Count(int dataID, int step) {
    // The first step comes before the wait, so a short press counts once. Counting 3 down gives 2,
    // 1 and 0 at steps of 0.1 seconds, and then the loop ends by itself. Counting up stays at the
    // owned amount for as long as the press lasts.
    do {
      Choose(dataID, selectedMaterials.CountOf(dataID) + step);
      co_await Seconds(0.1);
    } while (HasItem() && selectedMaterials.CountOf(dataID) > 0);
  }

  void OnRepair() {
    if (selectedMaterials.empty()) return Utility::ToToast(std::to_string(StatusCode::NOT_ENOUGH_ITEM));
    Confirm(this, L("Popup_RepairEquipment_Confirm", Item()->option().durability(), NextDurability()),
            [this, materials = selectedMaterials] {
              // The captured copy feeds the request, so the list can be emptied first and the next
              // draw starts with nothing chosen.
              selectedMaterials.clear();
              RequestRepair(this, *Item(), materials);
            });
  }

  Ref<GearStage> stage;
  Ref<Label> txtAddDurability, txtDurability;
  Ref<Slider> sliderDurability;
  Ref<UITableView> tableSelectedMaterials, tableMaterials;
  Ref<AnimatedButton> btRepair;
  ItemAmounts selectedMaterials;
  RoutineHandle loop;
};
REGISTER(Popup_RepairEquipment)
