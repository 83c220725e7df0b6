/*
 * Shows one pet of the slot chosen in the main tab bar and carries out what the player does with
 * it. Refresh is the centre: it takes the candidates for the slot, settles which pet is selected,
 * and fills the panels for support or combat from that pet. Taps, tab changes and updates of the
 * player all lead back to it through a redraw. The actions look the selected pet up again and do
 * nothing if it is gone, and most of them just open another screen or send a request.
 */
#include "features/pets/Tab_Pet_Info.h"

#include <fmt/format.h>

#include "data/ItemDisplay.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceSkill.h"
#include "engine/elements/OnItsSide.h"
#include "engine/input/ScreenChange.h"
#include "features/pets/Pets.h"
#include "features/weapons/Weapons.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/GameManager.h"
#include "shell/player/CombatPets.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"
#include "world/GameContainer.h"
#include "world/Room.h"

using network::TItem;

REGISTER(Tab_Pet_Info)

void Tab_Pet_Info::Started() {
  if (!AreCombatPetsAvailable()) {
    // The selection has to leave a combat tab before those tabs are hidden, or the page would show
    // a slot that cannot be reached.
    if (Fights(Slot())) tabMain->SelectSilently(PetSlots::TAB_SUPPORT_A);
    for (PetSlot slot : {PetSlots::TAB_COMBAT_A, PetSlots::TAB_COMBAT_B}) tabMain->GetTab(slot)->node->SetActive(false);
  }
  // Both handlers are set after the correction above and before the base class starts.
  tabMain->onChanged.Set(this, [this] { Redraw(); });
  tabSupportSubOption->onChanged.Set(this, [this] { Redraw(); });
  EventBehaviour::Started();
}

void Tab_Pet_Info::Activated() {
  EventBehaviour::Activated();
  Redraw();
  if (MyPlayer* me = MyPlayer::Get()) me->UpdateStats(this);  // which a pet that fights takes its own from
}

// --- What it shows

void Tab_Pet_Info::SetTitemSelected(const ItemPtr& pet) {
  // Each slot remembers its own choice, so changing tabs and back finds the same pet. Null is
  // stored as 0, and the redraw then picks a replacement if there is one.
  selectedIDs[size_t(Slot())] = pet ? pet->id() : 0;
  Redraw();
}

void Tab_Pet_Info::Refresh() {
  const ItemList candidates = PetsForSlot(Slot());
  // Must come before TitemSelected, which reads the id that this may replace.
  KeepSelection(candidates);
  const ItemPtr pet = TitemSelected();
  pets->Show(this, candidates, pet ? pet->id() : 0, [this](int64_t id) { SetTitemSelected(FindPet(id)); });
  goGroupEnabled->SetActive(bool(pet));
  goGroupDisabled->SetActive(!pet);
  // Everything below relies on a pet, so with none the panels keep their old content inside the
  // hidden group.
  if (!pet) return;

  const bool isSpawned = MyPlayer::Get()->IsSpawned(pet->id()), fights = Fights(Slot());
  cellMain->Refresh(pet);
  condition->Show(*pet);
  txSpawn->SetText(L(isSpawned ? "Tab_Pet_Info_DisableSpawn" : "Tab_Pet_Info_DoSpawn"));
  btSpawn->node->Get<Surface>()->SetLook(isSpawned ? "plain" : "main");
  ShowSpecial(*pet);
  ShowSkill(*goSpecialSkill, CharmSkillOf(*pet), true);
  goCombatWeapon->SetActive(fights);
  fights ? ShowCombatStats(*pet) : ShowSupportStats(*pet);
  const bool isLow = LiesOnItsSide() && !IsTabletOnItsSide();
  const float mostRoom = isLow ? 234 : 466;  // upright the rest is for the list
  // The panel is as high as its content up to the limit: content of 300 gets 300 upright, but 234
  // on a phone lying on its side.
  details->node->SetHeight(std::min(details->node->Find("Content")->Height(), mostRoom));
}

// One that was chosen stays so until it is called out or gone.
void Tab_Pet_Info::KeepSelection(const ItemList& candidates) {
  // The fallbacks go in order: the chosen pet, the one in this slot, the first candidate, then 0.
  // If pet 7 was chosen and is then called out, the id becomes that of the slot's own pet, which
  // is 7 again if it went into this slot.
  int64_t& id = selectedIDs[size_t(Slot())];
  if (!FindPet(id) || MyPlayer::Get()->IsSpawned(id)) id = PetInSlot(Slot());
  if (!FindPet(id)) id = candidates.empty() ? 0 : candidates[0]->id();
}

// Its first ability, else its skill if that has a description
void Tab_Pet_Info::ShowSpecial(const TItem& pet) {
  auto& abilities = GetData(pet)->skillDescs;
  // The button for changing the skill is offered only to pets without abilities of their own, and
  // only if their kind has skills to learn.
  const bool canLearn = abilities.empty() && !ResourceManager::Get().GetCreatableSkillsForPet(pet.data_id()).empty();
  btSpecialStatsChange->node->SetActive(canLearn);
  if (abilities.empty()) {
    const ResourceSkill* skill = ResourceSkill::Get(PetSkillOf(pet));
    // Passing 0 covers both having no skill and having one without a description.
    return ShowSkill(*goSpecialStats, skill && !std::string_view(skill->desc).empty() ? skill->id : 0);
  }
  // The first ability is the one with the lowest level, wherever it stands in the list.
  const DescGroup& first = *std::ranges::min_element(abilities, {}, &DescGroup::level);
  goSpecialStats->SetActive(true);
  // The same node also serves ShowSkill in the other branch, so the icon and name of a pet shown
  // before are cleared.
  goSpecialStats->Find<Image>("Icon")->SetPicture(nullptr);
  goSpecialStats->Find<Label>("Name")->SetText("");
  goSpecialStats->Find<Label>("Desc")->SetText(first.GetDesc(pet.level()));
}

void Tab_Pet_Info::ShowSupportStats(const TItem& pet) {
  const bool hasOptions = GetData(pet)->parentOption > 0;
  // A pet without options hides the tab bar, so the page must not stay on the options that were
  // open for the previous pet. It is switched silently because onChanged asks for a redraw and
  // this already runs within one.
  if (!hasOptions) tabSupportSubOption->SelectSilently(SupportPage::STATS);
  tabSupportSubOption->node->SetActive(hasOptions);
  const bool showsOptions = tabSupportSubOption->Value<SupportPage>() == SupportPage::OPTIONS;
  btSubOptionChange->node->SetActive(showsOptions);
  showsOptions ? ShowStats(*panelStats, SubOptionLines(pet)) : ShowStats(*panelStats, SupportStatLines(pet), "* ");
}

void Tab_Pet_Info::ShowCombatStats(const TItem& pet) {
  // Support and combat share panelStats, but the sub-option controls belong to support, so they
  // are hidden here and shown again by ShowSupportStats.
  tabSupportSubOption->node->SetActive(false);
  btSubOptionChange->node->SetActive(false);
  ShowWeapon(pet);
  ShowStats(*panelStats, CombatStatLines(pet));
}

void Tab_Pet_Info::ShowWeapon(const TItem& pet) {
  const ResourceItem* kind = ResourceItem::Get(pet.option().pet_option().equip_item_data_id());
  // A missing entry and one with an id of 0 both count as no weapon.
  const bool hasWeapon = kind && kind->id > 0;
  panelCombatWeaponEquipped->SetActive(hasWeapon);
  panelCombatWeaponNone->SetActive(!hasWeapon);
  if (!hasWeapon) return;
  const ItemPtr& weapon = MyPlayer::Get()->GetOrCreateItem(kind->id);
  cellWeapon->Refresh(weapon, {});
  txtWeaponName->SetText(Utility::SFormat("Lv.{0} {1}", weapon->level(), kind->name));
}

// --- What the player does

void Tab_Pet_Info::OnSpawn() {
  const ItemPtr pet = TitemSelected();
  if (!pet) return;
  auto switched = [this] { MeansAnother(btSpawn->node); };  // it does the opposite now
  // Spawn gets the present state, so the same button calls the pet out or back.
  Pets::Spawn(this, *pet, MyPlayer::Get()->IsSpawned(pet->id()), int(Slot()), switched);
}

void Tab_Pet_Info::OnFeed() {
  if (ItemPtr pet = TitemSelected()) OpenScreen(fmt::format("Popup_Pet_Feed:{}", pet->id()));
}

void Tab_Pet_Info::OnGrowth() {
  if (ItemPtr pet = TitemSelected()) ShowPetGrowth(*pet);
}

void Tab_Pet_Info::OnSkillChange() {
  if (ItemPtr pet = TitemSelected()) OpenScreen(fmt::format("Popup_Pet_Skill_Selector:{}", pet->id()));
}

void Tab_Pet_Info::OnSubOptionChange() {
  if (ItemPtr pet = TitemSelected()) OpenScreen(fmt::format("Popup_EquipmentSubOptionChange:{}", pet->id()));
}

void Tab_Pet_Info::OnChooseWeapon() {
  const GameContainer* field = GameContainer::Get();
  if (field && field->HasTag(Tag::GYM))
    return GameManager::Get().ShowToast(L("Tab_Pet_Info_CombatWeapon_BlockedInGym"));
  // The pet's id is fixed when the list opens, so the weapon goes to that pet even if another is
  // selected by the time one is picked.
  if (ItemPtr pet = TitemSelected())
    weaponList = PickWeapon(this, [this, id = pet->id()](const ItemPtr& weapon) { GiveWeapon(id, *weapon); });
}

// The refusals come first and return without closing the list, so the player can pick another
// weapon. Both the pet and the weapon's data are checked again, since the list may have been open
// for a while.
void Tab_Pet_Info::GiveWeapon(int64_t petID, const TItem& weapon) {
  GameManager& game = GameManager::Get();
  const ItemPtr pet = FindPet(petID);
  if (!pet || !GetData(weapon)) return;
  auto isThatOne = [&](const ItemPtr& carried) {
    return carried && carried->id() == weapon.id() && weapon.id() > 0;  // neither has an empty slot
  };
  // Without a room there is no equipment to compare with, and the check is passed over.
  if (Room::Get() && std::ranges::any_of(Room::Get()->MyTRoomPlayerEquipItems(), isThatOne))
    return void(game.ShowAlert(L("Popup_Weapon_OnSelectPetWeapon_Failed_AlreadyEquipped")));
  if (int most = GetData(*pet)->maxEquipGrade; GetData(weapon)->grade > most) {
    game.ShowAlert(L("Popup_Weapon_OnSelectPetWeapon_Failed_OverMaxEquipGrade", L(fmt::format("Grade_{}", most))));
    return;
  }
  // Holders are found by the kind of weapon, because a pet's record stores that and not the id of
  // a single item.
  const ItemList holders = GetOrderedPetList([&](const TItem& other) {
    return other.id() != petID && other.option().pet_option().equip_item_data_id() == weapon.data_id();
  });
  if (!holders.empty()) {
    game.ShowAlert(L("Popup_Weapon_OnSelectPetWeapon_Alert_AlreadyEquippedByOtherPet"));
    // The alert does not stop the change: the other pet gives up the weapon first, and then it
    // goes to this one.
    UsePet(nullptr, holders[0]->id(), PetUse::WEAPON);
  }
  UsePet(this, petID, PetUse::WEAPON, weapon.data_id());
  // Reached only when the weapon was given, and then the list has done its work.
  if (weaponList) weaponList->Hide();
}

void Tab_Pet_Info::OnWeaponInfo() {
  if (cellWeapon->titem) Popup_ItemTooltip::Show(*cellWeapon->titem);
}

void Tab_Pet_Info::OnUnequip() {
  // A weapon kind of 0 means none, which takes the present one away.
  if (ItemPtr pet = TitemSelected()) UsePet(this, pet->id(), PetUse::WEAPON, 0);
}
