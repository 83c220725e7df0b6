#pragma once
// What the screens that change options have in common.
#include "engine/object/OwnedCall.h"
#include "features/equipment/OptionRules.h"

class Node;
class UIPopup;

// Fills an OptionWords.
void ShowOption(Node& words, const OptionText& text);

// Lets the player pick what an option is to become. `picked` gets that and the screen, which it closes when it is done
// with it.
void ShowChooseChange(const ItemPtr& item, const OptionSlot& slot, OwnedCall<OptionSlot, Ref<UIPopup>> picked);
