#pragma once
// How other screens open those of the weapons. Links do it too: "Popup_Weapon", "Popup_Weapon_Presets",
// "Popup_WeaponInfo:DATAID", and by the id of an owned item "Popup_WeaponInfo:REVIEW:ID" and "Popup_ResetAwaken:ID".
#include "shell/items/ItemRules.h"
#include "ui/UIPopup.h"

// The list of all weapons, to choose from. `picked` hears each tap, also on one that the player does not have (its
// level is 0), and the list stays until the caller hides it:
//
//   list = PickWeapon(this, [this](const ItemPtr& weapon) {
//     if (weapon->level() > 0) list->Hide();
//   });
Ref<UIPopup> PickWeapon(Component* owner, std::function<void(const ItemPtr& weapon)> picked);

void ShowWeaponInfo(int dataID);
