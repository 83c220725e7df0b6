// Mends all that is worn, piece after piece, with what the player has for it.
#include "core/NumberTexts.h"
#include "engine/elements/Bar.h"
#include "features/equipment/EquipmentRules.h"
#include "features/equipment/GearRequests.h"
#include "items/cells/Cell_Item.h"
#include "items/cells/RewardRow.h"
#include "net/messages/items.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/GameObjectGenerator.h"

// Refresh shows the whole repair plan, while OnRepair carries out its first entry. Changes to the
// player's items or clothes redraw the popup, so the display keeps up while one piece after
// another is mended.
class Popup_RepairWorn : public UIPopup {
  FIELDS(UIPopup, pieces, txtState, takes, btRepair)
  ACTIONS(OnRepair)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED, MY_UNIT_CLOTHES_UPDATED)
 public:
  void Refresh() override;

 private:
  void OnRepair();

  Ref<GameObjectGenerator> pieces;
  Ref<Label> txtState;
  Ref<RewardRow> takes;
  Ref<AnimatedButton> btRepair;
};
REGISTER(Popup_RepairWorn)

void Popup_RepairWorn::Refresh() {
  const std::vector<Repair> plan = PlanRepairs();
  pieces->Initialize(plan, [](const Repair& repair, Node& row) {
    const int now = repair.piece->option().durability(), most = GetData(*repair.piece)->maxDurability;
    row.Find<Cell_Item>("Piece")->Refresh(repair.piece).RefreshCountText("");
    row.Find<Bar>("Left")->Set(Ratio(float(repair.durability), float(most)));
    // Whole-number division rounds down: 199 of 300 gives 66%. A maximum of 0 is divided as 1.
    auto percent = [most](int durability) { return std::to_string(100 * durability / std::max(most, 1)) + "%"; };
    row.Find("Left")->Find<Label>("Label")->SetText(ChangeText(percent(now), percent(repair.durability)));
  });
  pieces->node->Parent()->SetActive(!plan.empty());
  // Adds up the same material over all pieces: 3 for one and 2 for another show as a single entry
  // of 5, in ascending order of id.
  std::map<int, int> needed;
  for (const Repair& repair : plan) {
    for (auto [dataID, count] : repair.materials) needed[dataID] += count;
  }
  std::vector<Reward> shown;
  for (auto [dataID, count] : needed) shown.emplace_back(dataID, count);
  takes->node->SetActive(!shown.empty());
  takes->Show(shown);
  const bool hasMaterials =
      std::ranges::any_of(GetRepairMaterials(), [](const ItemPtr& one) { return GetItemCount(*one) > 0; });
  // An empty plan has two meanings: with materials in the bag nothing needs mending, and without
  // them nothing can be mended.
  txtState->SetText(!plan.empty()  ? "Popup_RepairWorn_Takes"
                    : hasMaterials ? "Popup_RepairWorn_Whole"
                                   : "Popup_RepairEquipment_NoneOwned");
  btRepair->GetInteractor().Update(!plan.empty(), txtState->Text()).Update(!IsAsking(this)).Apply();
}

// One at a time: what is left to do is worked out anew when a piece is mended.
void Popup_RepairWorn::OnRepair() {
  const std::vector<Repair> plan = PlanRepairs();
  if (plan.empty()) return Hide();
  // The follow-up calls OnRepair again, so the chain runs until a fresh plan is empty and the
  // popup closes.
  RequestRepair(this, *plan[0].piece, plan[0].materials, [this] { OnRepair(); });
}
