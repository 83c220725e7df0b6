#pragma once
// The buffs of the player's unit, on the display and as a list. They look for themselves what there is.
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/elements/Plain.h"
#include "ui/UIPopup.h"

namespace network {
class TBuff;
}

class Cell_Buff : public Component {
  FIELDS(Component, imgIcon, sliderTime, txtName, txtDesc, txtTimeLeft, txtStack)
 public:
  Maybe<Image> imgIcon;
  Maybe<Arc> sliderTime;  // the share of its time that is left
  Maybe<Label> txtName, txtDesc, txtTimeLeft, txtStack;

  void Refresh(const network::TBuff& buff);
};

// A row of cells, made from the first one.
class Panel_Buffs : public Component {
  FIELDS(Component, cellBuff)
 public:
  Ref<Node> cellBuff;

  void Created() override;
  void Update() override;

 private:
  double nextUpdate = 0;  // Time().utc
};

class Popup_Buffs : public UIPopup {
  FIELDS(UIPopup)
};
