#pragma once
// What other features use of the draws. The altars open by the link Popup_Gacha[:TAB].
#include <functional>
#include <vector>

#include "core/ServerMoment.h"
#include "engine/base/Upcall.h"
#include "engine/object/OwnedCall.h"
#include "shell/items/ItemRules.h"

class Node;

// Turns the cards of one draw. `closed` hears the product that the player wants to draw next, or null.
void ShowGachaResult(const ResourceItem& product, ItemList drawn, bool skip,
                     OwnedCall<const ResourceItem*> closed = {});

// The chances of weapons, a block for each level of the draws; or those in the given rows.
enum class PopupType { Gacha_Shuriken, Probs };
void ShowProbsInfo(PopupType popupType, const std::vector<const ResourceItem*>& items = {});

// Fills a <DrawButton/>: name, what is left today, price. It is blocked until `freeAt`, if that is given.
void ShowDrawProduct(Node& button, const ResourceItem& product, ServerMoment freeAt = {});

// The guides fill this in.
enum class DrawMoment { GACHA_SUCCEED, GACHA_FAILED, GACHA_RESULT_SHOWN };
inline Upcall<void(DrawMoment)> tellGuidesOfDraw;
