#pragma once
// The two potions that are at hand in the field. A slot names a kind; what it shows is the stack in the bag.
#include "engine/object/OwnedCall.h"
#include "shell/items/ItemRules.h"

class Component;

namespace QuickSlots {

constexpr int count = 2;

int DataIDIn(int slot);    // 0 for none
ItemPtr ItemIn(int slot);  // null also when the stack is used up
bool Holds(const network::TItem& item);
bool Takes(const network::TItem& item);

struct Equipping {
  bool verbose = true;    // the player reads of a refusal
  OwnedCall<> done = {};  // once the field knows; not after a failure
};
// A potion that sits in the other slot leaves that first.
void Equip(Component* asker, const network::TItem& potion, int slot, Equipping how = {});
void UnEquip(Component* asker, const network::TItem& potion, int slot);

}  // namespace QuickSlots

void ChoosePotion(int slot);  // opens Popup_PotionEquip
