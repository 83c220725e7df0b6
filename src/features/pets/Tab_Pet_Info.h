/*
 * Declares the page that shows and changes the pets in the player's slots. The main tab bar
 * decides which slot is meant, and Slot turns its value into the index for selectedIDs, so nearly
 * every method depends on that tab. Only ids are kept, not pets: TitemSelected looks the pet up at
 * each call, and Refresh repairs an id that no longer fits.
 */
#pragma once
// The first page of the pet screen: for each of the four slots who is in it, and who could be.
#include <array>

#include "features/pets/PetParts.h"
#include "items/cells/Cell_Card.h"
#include "ui/lists/UITabBar_Old.h"

class Tab_Pet_Info : public EventBehaviour {
  FIELDS(EventBehaviour, tabMain, goGroupEnabled, goGroupDisabled, cellMain, condition, btSpawn, txSpawn,
         goSpecialStats, btSpecialStatsChange, goSpecialSkill, tabSupportSubOption, panelStats, btSubOptionChange,
         goCombatWeapon, panelCombatWeaponEquipped, panelCombatWeaponNone, cellWeapon, txtWeaponName, details, pets)
  ACTIONS(OnSpawn, OnFeed, OnGrowth, OnSkillChange, OnSubOptionChange, OnChooseWeapon, OnWeaponInfo, OnUnequip)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_STATS_UPDATED, EDGE_SERVER_LOGINED)
 public:
  Ref<UITabBar_Old> tabMain;

  void Clear() {  // in all four slots
    // With every id at 0, each slot chooses afresh when it is next drawn, starting with the pet
    // that is in it.
    selectedIDs = {};
    Redraw();
  }
  // Null when the id is 0 or the pet is gone, so callers have to check the result.
  ItemPtr TitemSelected() { return FindPet(selectedIDs[size_t(Slot())]); }  // in the slot that is shown
  void SetTitemSelected(const ItemPtr& pet);
  void Refresh() override;

  void Started() override;
  void Activated() override;
  void Resized() override { Redraw(); }  // the phone was turned

 private:
  PetSlot Slot() { return tabMain->Value<PetSlot>(); }
  void KeepSelection(const ItemList& candidates);
  void ShowSpecial(const network::TItem& pet);
  void ShowSupportStats(const network::TItem& pet);
  void ShowCombatStats(const network::TItem& pet);
  void ShowWeapon(const network::TItem& pet);

  void OnSpawn();
  void OnFeed();
  void OnGrowth();
  void OnSkillChange();
  void OnSubOptionChange();
  void OnChooseWeapon();
  void GiveWeapon(int64_t petID, const network::TItem& weapon);
  void OnWeaponInfo();
  void OnUnequip();

  Ref<Node> goGroupEnabled, goGroupDisabled, goSpecialStats, goSpecialSkill, goCombatWeapon;
  Ref<Node> panelCombatWeaponEquipped, panelCombatWeaponNone;
  Ref<Cell_Pet> cellMain;
  Ref<PetCondition> condition;
  Ref<AnimatedButton> btSpawn, btSpecialStatsChange, btSubOptionChange;
  Ref<Label> txSpawn, txtWeaponName;
  Ref<UITabBar_Old> tabSupportSubOption;
  Ref<GameObjectGenerator> panelStats;
  Ref<Cell_Card> cellWeapon;
  Ref<ScrollRectEx> details;
  Ref<PetGrid> pets;

  std::array<int64_t, PetSlots::COUNT> selectedIDs{};  // by slot
  // The list opened last for choosing a weapon, kept so that GiveWeapon can close it.
  Ref<UIPopup> weaponList;
};
