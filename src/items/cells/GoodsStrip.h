#pragma once
// What the player owns of some currencies, at the top of a window. It keeps up with them by itself. A tap on an icon
// explains it; one whose row has a PopupName wears a plus, which leads there.
//
//   <GoodsStrip goods="-1 -2"/>       in the place of a GoodsBar; its children stand at the right
//
// What <DisplayGoodsByUIName> in the game data has under the name of the screen holds over `goods`. With inFull="true"
// only coins are written in units.
#include "core/EventBehaviour.h"
#include "engine/object/Node.h"

class GoodsStrip : public EventBehaviour {
  FIELDS(EventBehaviour, goods, cell, inFull)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  bool inFull = false;

  // For a screen whose goods change with its tab or its event
  void RefreshGoods(std::vector<int> goodsIDs);
  bool RefreshGoods(std::string_view uiName);  // false, and nothing changes, when the game data has no such entry

  void Refresh() override;
  void Created() override;

 private:
  std::vector<int> goods;
  Ref<Node> cell;  // the template
  bool wasTold = false;
};
