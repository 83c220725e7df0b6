#pragma once
// Equipment, for the other features. What is owned can also be opened by its id:
//
//   Popup_EquipmentInfo:ID[:MODE]     Popup_UpgradeEquipment:ID     Popup_RepairEquipment:ID
//   Popup_EquipmentSubOptionChange:ID[:TAB]     re-rolls the options of any item that has some, a pet's too
//   Popup_ElementInfo:DATAID                    explains the element of a weapon
#include "engine/base/Enum.h"
#include "engine/object/OwnedCall.h"
#include "shell/items/ItemRules.h"

ENUM(EquipmentMode,
     DEFAULT,                 // the owner's whole screen
     VIEW_ONLY_WITH_OPTIONS,  // to look at, also what belongs to somebody else
     REGISTER)                // to choose it for another screen

bool IsLocked(int64_t itemID);  // it must not be taken apart or given away

void ShowEquipmentInfo(const ItemPtr& item, EquipmentMode mode = EquipmentMode::DEFAULT, OwnedCall<> registered = {});

// Offers to bring nearer the moment from which an option may be chosen. `getLeftCount` also gets a colour, as "cf4e00";
// `refresh` gets the item as it is after each use.
using LeftCountText = std::function<std::string(const network::TItem& item, std::string_view countHexColor)>;
void ShowAddRerollCount(const ItemPtr& item, LeftCountText getLeftCount, OwnedCall<const ItemPtr&> refresh);
