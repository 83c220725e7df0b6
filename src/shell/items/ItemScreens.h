#pragma once
// Screens that items lead to.
#include <functional>
#include <string>

#include "data/ResourceItem.h"
#include "engine/base/Upcall.h"
#include "engine/object/OwnedCall.h"
#include "net/messages/Names.h"
#include "shell/items/ItemRules.h"

// Explains a buff where the pointer is. src/items/ has the tooltips, and fills this in.
inline Upcall<void(const network::TBuff& buff)> showBuffTooltip;

// What the item's entry names for that; nothing when there is none.
void ShowPopup(const ResourceItem& item, ContentsPopupType type = ContentsPopupType::ROOT);

// What the player has just received, to be shown.
struct GotItems {
  ItemList items;
  int itemID = 0;  // what they came out of, whose entry picks the presentation; 0: a small list
  std::string title, body;
  OwnedCall<> closed = {};  // once the player has seen them
  bool evenNone = false;    // an empty list opens, too
};
// src/items/ has the screens for it, and fills this in.
inline Upcall<void(const GotItems& got)> showGotItems;
