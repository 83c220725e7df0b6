/*
 * Lets the player pick what an option slot of a piece of equipment shall become, and hands the
 * pick to the caller. Initialize stores the item's row, the slot and its choices without drawing;
 * Refresh draws the current option, the target and the table from them. A tap on a row goes
 * through Choose, which sets targetID and draws again. So targetID is the one state behind the
 * target line, the selected mark and the confirm button.
 */
#include "features/equipment/options/OptionScreens.h"
#include "items/cells/Cell_Equipment.h"
#include "net/messages/items.pb.h"
#include "shell/GameManager.h"
#include "ui/lists/UITableView.h"

// All that one option may become. It sends nothing itself.
class Popup_EquipmentSubOptionChange_ChooseChange : public UIPopup {
  FIELDS(UIPopup, cellPiece, goCurrent, goTarget, tableChoices, btConfirm)
  ACTIONS(OnConfirm, SetUnselected)
 public:
  void Initialize(const ItemPtr& item, const OptionSlot& slot, OwnedCall<OptionSlot, Ref<UIPopup>> picked) {
    cellPiece->Refresh(item);
    resItem = GetData(*item);
    current = slot;
    choices = GetOptionChoices(*item, slot);
    callback = std::move(picked);
  }

  void Refresh() override {
    // A slot without choices leaves nothing to pick, so the popup closes before it draws.
    if (choices.empty()) return Hide();
    ShowOption(*goCurrent, DescribeChoice(*resItem, current, OptionStats::First));
    ShowOption(*goTarget, targetID ? DescribeChoice(*resItem, SlotWith(*targetID), OptionStats::First)
                                   : OptionText{L("Popup_EquipmentSubOptionChange_ChooseChange_NoTarget")});
    tableChoices->Initialize(this, int(choices.size()), [this](int row, Node& cell) {
      const OptionChoice choice = At(choices, row);
      ShowOption(cell, DescribeChoice(*resItem, SlotWith(choice.id), OptionStats::All));
      cell.Find("Got")->SetActive(choice.isOwned);
      cell.Find("Selected")->SetActive(choice.id == targetID);
      cell.Find("Words")->opacity = choice.isOwned ? 0.45f : 1;
      // The tap comes after this row callback has returned, so the handler takes its own copy of
      // the choice.
      cell.Get<AnimatedButton>()->SetOnClick(this, [this, choice] { Choose(choice); });
      cell.Get<AnimatedButton>()->SetInteractable(choice.id != targetID);
    });
    btConfirm->GetInteractor()
        .Update(targetID.has_value(), "Popup_EquipmentSubOptionChange_ChooseChange_ChooseOption_Toast")
        .Apply();
  }

 private:
  // Only the id is replaced: kind, index and level stay those of the current slot.
  OptionSlot SlotWith(int id) const { return {current.kind, current.index, id, current.level}; }

  void Choose(OptionChoice choice) {
    // Owned options are faded but can still be tapped, so that the toast can give the reason. The
    // earlier target stays.
    if (choice.isOwned) return Utility::ToToast("Popup_EquipmentSubOptionChange_ChooseChange_GotOption_Toast");
    targetID = choice.id;
    Refresh();
  }

  void SetUnselected() {
    targetID.reset();
    Refresh();
  }

  // Needs a set targetID, the condition that Refresh gives to btConfirm. The popup doesn't hide
  // itself here; the callback receives it along with the new slot.
  void OnConfirm() { callback(SlotWith(*targetID), this); }

  Ref<Cell_Equipment> cellPiece;
  Ref<Node> goCurrent, goTarget;
  Ref<UITableView> tableChoices;
  Ref<AnimatedButton> btConfirm;
  const ResourceItem* resItem = nullptr;
  OptionSlot current{};
  std::vector<OptionChoice> choices;
  std::optional<int> targetID;
  OwnedCall<OptionSlot, Ref<UIPopup>> callback;
};
REGISTER(Popup_EquipmentSubOptionChange_ChooseChange)

void ShowChooseChange(const ItemPtr& item, const OptionSlot& slot, OwnedCall<OptionSlot, Ref<UIPopup>> picked) {
  GameManager::Get().ShowPopup<Popup_EquipmentSubOptionChange_ChooseChange>()->Initialize(item, slot,
                                                                                          std::move(picked));
}
