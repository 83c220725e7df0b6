#pragma once
#include "core/EventBehaviour.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "ui/controls/AnimatedButton.h"

// The player's money: rubies, and one currency that the player chooses.
class GoodsPanel : public EventBehaviour {
  FIELDS(EventBehaviour, imgGold, txtGold, txtRuby)
  ACTIONS(OnRuby)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  void OnRuby();                  // to the shop
  void InitGoods(int dataID);     // shows that currency
  void RefreshGoods(int dataID);  // and how much of it the player has

  void Refresh() override;

 private:
  Ref<Image> imgGold;
  Ref<Label> txtGold, txtRuby;
};
