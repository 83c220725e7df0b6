#pragma once
// The buffs of the player's unit, on the display and as a list. They look for themselves what there is.
#include "engine/controls/Button.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/elements/Plain.h"
#include "ui/UIPopup.h"

namespace network {
class TBuff;
}

class Cell_Buff : public Component {
  FIELDS(Component, bt, imgIcon, imgIcon2, sliderTime, txtName, txtDesc, txtTimeLeft, txtStack)
 public:
  Maybe<Button> bt;       // opens its tooltip
  Maybe<Image> imgIcon;   // fills as the buff piles up,
  Maybe<Image> imgIcon2;  // over a whole one
  Maybe<Arc> sliderTime;  // the share of its time that is left
  Maybe<Label> txtName, txtDesc, txtTimeLeft, txtStack;

  void Refresh(const network::TBuff& buff);  // one that the tables know
  void Created() override;

 private:
  std::shared_ptr<const network::TBuff> tbuff;
};

// The first buffs as cells, the others as small icons. A tap opens the list.
class Panel_Buffs : public Component {
  FIELDS(Component, cellPrimaryBuffs, cellBuff)
  ACTIONS(OnList)
 public:
  std::vector<Ref<Cell_Buff>> cellPrimaryBuffs;
  Ref<Image> cellBuff;  // of which the small ones are made

  void OnList();
  void Update() override;

 private:
  double nextUpdate = 0;  // Time().utc
};

class Popup_Buffs : public UIPopup {
  FIELDS(UIPopup, cellBuff, txtEmpty, oddRowColor)
 public:
  Ref<Cell_Buff> cellBuff;  // of which the rows are made
  Ref<Label> txtEmpty;
  Color oddRowColor;

  void Refresh() override;
  void Update() override;

 private:
  double nextUpdate = 0;  // Time().utc
};
