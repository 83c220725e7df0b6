// All pets that can be collected, by grade. It is a page for any window: <Tab_Pet_Collection/>.
#include <fmt/format.h>

#include "engine/elements/OnItsSide.h"
#include "features/pets/PetCollectionRules.h"
#include "features/pets/PetParts.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"

// Refresh rebuilds groupedPets and then hands this object to the table, which asks it for the
// number, height and content of the rows. Each row is one grade.
class Tab_Pet_Collection : public EventBehaviour, public UIAdvancedTableViewDelegate {
  FIELDS(EventBehaviour, tablePets, txtBottom)
  ACTIONS(OnEffects)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_ACHIEVEMENT_UPDATED)
 public:
  void Refresh() override {
    RefreshTable();
    // One whose time is over still shows in its row.
    auto counts = [](const ItemPtr& pet) { return pet->id() > 0 && MyPlayer::Get()->GetItemByDataID(pet->data_id()); };
    int owned = 0, total = 0;
    for (const Group& group : groupedPets) {
      owned += int(std::ranges::count_if(group.pets, counts));
      total += int(group.pets.size());
    }
    txtBottom->SetText(L("Popup_Collection_Got", owned, total));
  }

  void RefreshTable() {
    // The groups are filled before the table is initialized, since the row methods read them.
    groupedPets.clear();
    for (auto& [grade, kinds] : CollectablePetsByGrade()) {
      Group& group = groupedPets.emplace_back(grade, 0);
      // BestPetOf gives an entry for each kind, and an id of 0 marks one that is not owned. The
      // comparison therefore adds 1 or 0 to the count.
      for (const ResourceItem* kind : kinds) group.owned += group.pets.emplace_back(BestPetOf(*kind))->id() > 0;
    }
    tablePets->Initialize(this);
  }

  // There is one section, so its number is ignored here and in the other row methods.
  int NumberOfRowsInSection(int section) override { return int(groupedPets.size()); }

  float GetHeightForRow(int section, int row) override {
    constexpr size_t heading = 114, line = 156;
    const size_t inLine = LiesOnItsSide() ? 5 : 6;
    // Rounds up to whole lines. Eleven pets take (11 + 5) / 6 = 2 lines upright, so 114 + 2 * 156
    // = 426, and (11 + 4) / 5 = 3 lines on the side, so 582.
    return float(heading + line * ((At(groupedPets, row).pets.size() + inLine - 1) / inLine));
  }

  void RefreshCellForRow(int section, int row, Node& cell) override {
    const auto& [grade, owned, pets] = At(groupedPets, row);
    const int total = int(pets.size());
    cell.Find<GameObjectGenerator>("Pets")->Initialize(pets, [this](const ItemPtr& pet, Cell_Pet& place) {
      place.Refresh(pet);
      // The link carries the kind and not the pet's own id, so it also works for pets that are not
      // owned.
      place.bt->SetOnClick(this, [dataID = pet->data_id()] { OpenScreen(fmt::format("Popup_PetInfo:{}", dataID)); });
    });
    cell.Find<Label>("Grade")->SetText(L(fmt::format("Grade_{}", grade)));
    const std::string count = fmt::format("<color={}>{}</color>", owned < total ? "yellow" : "white", owned);
    // The percentage is cut to a whole number, so 5 of 12 gives 41. The floor of 1 prevents a
    // division by zero for an empty group.
    cell.Find<Label>("Progress")
        ->SetText(L("Tab_Pet_Collection_Progress_F", float(owned * 100 / std::max(total, 1)), count, total));
    cell.Find<AnimatedButton>("Info")->SetOnClick(this, [grade = grade] {
      Popup_ItemTooltip::Show(L("Tab_Pet_Collection_Grade_Effect"), DescribeGradeBonuses(grade));
    });
  }

 private:
  struct Group {
    int grade, owned;
    ItemList pets;
  };

  void OnEffects() { Popup_ItemTooltip::Show(L("Tab_Pet_Collection_Effect"), DescribeUnlockedBonuses()); }

  Ref<UITableView> tablePets;
  Ref<Label> txtBottom;

  std::vector<Group> groupedPets;
};
REGISTER(Tab_Pet_Collection)
