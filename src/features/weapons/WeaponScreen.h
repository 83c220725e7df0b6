#pragma once
// What the screens of the weapons have in common.
#include "rules/WeaponGrowth.h"
#include "shell/Ask.h"
#include "shell/items/ItemRules.h"

class WeaponScreen : public UIPopup {
  FIELDS(UIPopup)
  REDRAWS_ON(MY_PLAYER_UPDATED, ROOM_PLAYER_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override;

 protected:
  int64_t subjectID = 0;  // with which its link ends: the data id of a weapon, or the id of an owned item
};

// --- Weapons in hand. On the training ground they are copies, with which the player may try anything.

bool IsInGym();
ItemPtr GetWeapon(int dataID);  // never null: of level 0 when the player does not have it
bool IsOwned(const network::TItem& weapon);
ItemList GetEquippedWeapons();  // by slot
void TakeInGym(const ItemList& bySlot);
void TryInGym(const network::TItem& weapon);  // in place of the copy, also in its slot

void ShowInField(bool withStats = false);  // after a weapon or a slot has changed

bool IsWithSpawnedPet(const std::vector<int>& weaponIDs);
void TakeOffPets(const std::vector<int>& weaponIDs);

// --- Items under review

const ResourceItem* GetCandidate(const AddItemGroup* group);  // null for none
const ResourceItem* GetCandidate(const network::TItem& underReview);
void Reveal(const ResourceItem& weapon, OwnedCall<> closed = {});
