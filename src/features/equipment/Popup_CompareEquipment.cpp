/*
 * Sets the piece on offer beside the worn one and asks the server what power the player would have
 * after the swap. The content stays hidden until the answer is in, so both sides and the power
 * difference appear together. The popup closes when nothing is worn in that slot.
 */
#include "core/Constants.h"
#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "features/equipment/EquipmentRules.h"
#include "features/equipment/GearRequests.h"
#include "features/equipment/parts/Parts.h"
#include "items/ItemScreen.h"
#include "net/messages/field.pb.h"
#include "net/messages/items.pb.h"
#include "shell/Ask.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/Stats.h"

static void ShowSide(Node& side, const network::TItem& item) {
  side.Find<Cell_Equipment>("Piece")->Refresh(item);
  side.Find<Label>("Name")->SetText(GetGearName(item));
  side.Find<OptionList>("MainOptions")->Show(ToRows(GetMainLines(item)));
  side.Find<OptionList>("SubOptions")->Show(ToRows(ToSubOptionStats(item)));
}

// A piece beside the one that is worn in its place, and what the change would do to the player's power.
class Popup_CompareEquipment : public ItemScreen {
  FIELDS(ItemScreen, goEquipped, goToCompare, txtPowerToCompare, colorsPowerToCompare)
  ACTIONS(OnEquip)
 public:
  void Started() override {
    ItemScreen::Started();
    // Draw closes the popup over an empty slot, and then no request should go out.
    if (!IsOpen()) return;
    SetContentActive(false);
    network::GetClothesPower request;
    *request.mutable_new_clothes() = GetWornClothes();
    *request.mutable_new_clothes()->mutable_equipments(EquipSlot::GetSlot(int(Row().type))) = *Item();
    auto told = [this](const network::GetClothesPower::Result& result) {
      SetContentActive(true);
      ShowPower(result.new_power() - Stats::Power());
    };
    // A failure has to close the popup, as its content would otherwise stay hidden.
    Load(this, request, told, {.failed = [this] { Hide(); }, .server = EdgeClient::Get()});
  }

 private:
  void Draw() override {
    const network::TItem* worn = GetWornInSlotOf(Row());
    if (!worn) return Hide();
    ShowSide(*goEquipped, *worn);
    ShowSide(*goToCompare, *Item());
  }

  void ShowPower(float difference) {
    // The sign is put in front of the absolute value: -1500 gives "-" and the unit text of 1500,
    // and 0 gets no sign.
    const char* sign = difference > 0 ? "+" : difference < 0 ? "-" : "";
    txtPowerToCompare->SetText(sign + Utility::ToUnitString(std::abs(difference), 3));
    txtPowerToCompare->color = At(colorsPowerToCompare, difference < 0);
    Pop(txtPowerToCompare->node, 1.8f, 0.4f).SetEase(Ease::OutBack);
  }

  void OnEquip() {
    RequestWear(this, *Item(), GearUse::WEAR, [this] { Hide(); });
  }

  Ref<Node> goEquipped, goToCompare;
  Ref<Label> txtPowerToCompare;
  std::vector<Color> colorsPowerToCompare;  // for a gain, for a loss
};
REGISTER(Popup_CompareEquipment)
