#pragma once
#include "ui/UIPopup.h"

// Which currency the lobby shows beside the rubies.
class Popup_SceneLobby_GoodsSelector : public UIPopup {
  FIELDS(UIPopup, objCell, area)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  void Refresh() override;
  void Update() override { HideIfClickedOutside(*area); }

 private:
  void Choose(int item);

  Ref<Node> objCell, area;
};
