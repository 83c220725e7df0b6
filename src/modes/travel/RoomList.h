#pragma once
// The list of special rooms, Popup_DungeonMove. "Popup_DungeonMove:TAB" opens it on a tab.
#include <vector>

#include "data/ResourceMap.h"

std::vector<MapType> GetRoomKinds();  // one for each tab
void ShowRoomKind(MapType kind);      // on the list that is open, or else on a new one
