// The editor for a team's pets: one that supports, one that fights, and the weapon of that one.
#include "data/ItemDisplay.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "features/pets/PetParts.h"
#include "features/pets/Pets.h"
#include "features/ranking/teams/TeamEditor.h"
#include "features/weapons/Weapons.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITabBar_Old.h"

using network::TItem;

ENUM(TeamPetTab, TAB_SUPPORT, TAB_COMBAT)

class Popup_RankHonor_Pet : public TeamEditor {
  FIELDS(TeamEditor, tabMain, cellMain, condition, btSpawn, goGroupEnabled, goGroupDisabled, goSpecialStats,
         goSpecialSkill, panelStats, goCombatWeapon, cellWeapon, txtWeapon, btUnequip, btInfo, grid)
  REDRAWS_ON(EDGE_SERVER_LOGINED, MY_PLAYER_ITEM_UPDATED, MY_STATS_UPDATED)
  ACTIONS(Refresh, OnSpawn, OnGrowth, OnFeed, OnPickWeapon, OnInfo, OnUnequip)
 public:
  using enum TeamPetTab;

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // Only the value of TAB_COMBAT opens that tab; any other token falls back to support.
    tabMain->SelectSilently(FirstToken(tokens) == int(TAB_COMBAT) ? TAB_COMBAT : TAB_SUPPORT);
  }

  void Refresh() override {
    const ItemList pets =
        GetOrderedPetList([isCombat = IsCombat()](const TItem& pet) { return IsCombatPet(pet) == isCombat; });
    // Keeps the selection while the pet still exists, otherwise takes the first of the list, or 0
    // when the tab has no pets. This must happen before the grid is drawn, as it marks the
    // selected id.
    if (!FindPet(SelectedID())) SelectedID() = pets.empty() ? 0 : pets[0]->id();
    grid->Show(this, pets, SelectedID(), [this](int64_t id) {
      SelectedID() = id;
      Refresh();
    });
    const ItemPtr pet = FindPet(SelectedID());
    goGroupEnabled->SetActive(pet != nullptr);
    goGroupDisabled->SetActive(!pet);
    // The button's parent goes too, so no empty frame remains.
    btSpawn->node->Parent()->SetActive(pet != nullptr);
    if (pet) ShowPet(pet);
  }

 private:
  bool IsCombat() { return tabMain->Value<TeamPetTab>() == TAB_COMBAT; }
  // Returns a reference to the current tab's slot, 0 for support and 1 for combat. Assigning to it
  // therefore changes that tab only, and each tab remembers its own pet.
  int64_t& SelectedID() { return selectedIDs[IsCombat()]; }
  bool IsAssigned() {
    // Compares with the preset's field for the current tab, so the same button can assign a pet or
    // take it off.
    return SelectedID() == (IsCombat() ? selectedPreset->combat_pet_item_id() : selectedPreset->pet_item_id());
  }

  void ShowPet(const ItemPtr& pet) {
    cellMain->Refresh(pet);
    condition->Show(*pet);
    btSpawn->node->Find<Label>("Label")->SetText(
        L(IsAssigned() ? "Tab_Pet_Info_DisableSpawn" : "Tab_Pet_Info_DoSpawn"));
    auto& abilities = GetData(*pet)->skillDescs;
    goSpecialStats->SetActive(!abilities.empty());
    if (!abilities.empty()) {
      goSpecialStats->Find<Label>("Name")->SetText(L("Tab_Pet_Info_Special"));
      // Of several groups the one with the lowest level is used, with its text for the pet's
      // level. The test for an empty list above is needed, since min_element would then give the
      // end.
      goSpecialStats->Find<Label>("Desc")->SetText(
          std::ranges::min_element(abilities, {}, &DescGroup::level)->GetDesc(pet->level()));
    }
    ShowSkill(*goSpecialSkill, CharmSkillOf(*pet), true);
    PetStatLines lines = IsCombat() ? CombatStatLines(*pet) : SupportStatLines(*pet);
    // Marks the lines of a supporting pet with "* "; those of a fighting one stay plain.
    for (PetStatLine& line : lines) line.key = (IsCombat() ? "" : "* ") + line.key;
    ShowStats(*panelStats, lines);
    goCombatWeapon->SetActive(IsCombat());
    ShowWeapon();
  }

  void ShowWeapon() {
    const ItemPtr& weapon = MyPlayer::Get()->GetItem(selectedPreset->combat_pet_weapon_item_id());
    // Null when no weapon is assigned or it can't be found. Then the label says there is none and
    // both buttons go, which OnInfo relies on, as it dereferences the cell's item.
    const ResourceItem* kind = weapon ? GetData(*weapon) : nullptr;
    cellWeapon->Refresh(weapon);
    txtWeapon->SetText(kind ? Utility::SFormat("Lv.{0} {1}", weapon->level(), kind->name)
                            : L("Tab_Pet_Info_CombatWeapon_None"));
    btUnequip->node->SetActive(kind);
    btInfo->node->SetActive(kind);
  }

  void OnSpawn() {
    // An assigned pet is taken off by writing 0. Only the preset in memory changes here.
    const int64_t id = IsAssigned() ? 0 : SelectedID();
    IsCombat() ? selectedPreset->set_combat_pet_item_id(id) : selectedPreset->set_pet_item_id(id);
    // After assigning a pet the editor closes; after taking one off it stays open and redraws, so
    // another can be picked.
    id > 0 ? Hide() : Refresh();
  }

  void OnGrowth() {
    if (const ItemPtr pet = FindPet(SelectedID())) ShowPetGrowth(*pet);
  }

  void OnFeed() { OpenScreen("Popup_Pet_Feed:" + std::to_string(SelectedID())); }

  void OnPickWeapon() {
    // In a gym the weapon can't be changed; the player gets a notice and the list doesn't open.
    if (playState.map && playState.map->ContainsTag(Tag::GYM))
      return GameManager::Get().ShowToast(L("Tab_Pet_Info_CombatWeapon_BlockedInGym"));
    weaponList = PickWeapon(this, [this](const ItemPtr& weapon) {
      // The pick comes later, when this editor may be gone, so Alive is tested before any member
      // is used. A weapon below level 1 is ignored without a message.
      if (weapon->level() < 1 || !Alive()) return;
      // A weapon can have one carrier within the preset. If it has one, an alert appears and the
      // list stays open for another pick.
      if (CarrierOf(*selectedPreset, weapon->id()) != nobody)
        return void(GameManager::Get().ShowAlert(L("Popup_RankHonor_Pet_Content_Failed_AlreadyEquipped")));
      selectedPreset->set_combat_pet_weapon_item_id(weapon->id());
      ShowWeapon();
      // Only an accepted weapon closes the list, which is why weaponList is kept as a member.
      weaponList->Hide();
    });
  }

  void OnInfo() { Popup_ItemTooltip::Show(*cellWeapon->titem); }

  void OnUnequip() {
    selectedPreset->set_combat_pet_weapon_item_id(0);
    ShowWeapon();
  }

  Ref<UITabBar_Old> tabMain;
  Ref<Cell_Pet> cellMain;
  Ref<PetCondition> condition;
  Ref<AnimatedButton> btSpawn, btUnequip, btInfo;
  Ref<Node> goGroupEnabled, goGroupDisabled, goSpecialStats, goSpecialSkill, goCombatWeapon;
  Ref<GameObjectGenerator> panelStats;
  Ref<Cell_Item> cellWeapon;
  Ref<Label> txtWeapon;
  Ref<PetGrid> grid;

  int64_t selectedIDs[2] = {};  // by tab
  Ref<UIPopup> weaponList;
};
REGISTER(Popup_RankHonor_Pet)
