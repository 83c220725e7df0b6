#pragma once
// Buffs as the player sees them: those of the own unit on the display, and any unit's as a list.
#include <span>

#include "engine/controls/Button.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/elements/Plain.h"
#include "net/messages/Names.h"
#include "ui/UIPopup.h"

struct ResourceBuff;

using BuffPtr = std::shared_ptr<const network::TBuff>;

class Cell_Buff : public Component {
  FIELDS(Component, bt, imgIcon, imgIcon2, sliderTime, txtName, txtDesc, txtTimeLeft)
 public:
  Maybe<Button> bt;       // opens its tooltip
  Maybe<Image> imgIcon;   // fills as the buff piles up,
  Maybe<Image> imgIcon2;  // over a whole one
  Maybe<Arc> sliderTime;  // the share of its time that is left
  Maybe<Label> txtName, txtDesc, txtTimeLeft;

  void Refresh(const BuffPtr& tbuff);  // one that the tables know
  void RefreshTimerRelated();          // which it does ten times a second

  void Created() override;
  void Update() override;

 private:
  BuffPtr tbuff;
  const ResourceBuff* resBuff = nullptr;
  double nextUpdate = 0;  // Time().utc
};

// The first buffs as cells, the others as small icons. A tap opens the list.
class Panel_Buffs : public Component {
  FIELDS(Component, cellPrimaryBuffs, cellBuff, isMyPlayer)
  ACTIONS(OnList)
 public:
  static Panel_Buffs* Get() { return instance.Get(); }  // that of the display
  std::vector<Ref<Cell_Buff>> cellPrimaryBuffs;
  Ref<Image> cellBuff;  // of which the small ones are made
  bool isMyPlayer = true;

  void Refresh(std::span<const network::TBuff* const> buffs);
  void OnList();

  void Created() override { instance = this; }
  void Started() override;

 private:
  static inline Ref<Panel_Buffs> instance;
  std::vector<BuffPtr> buffs;  // hidden ones, too
};

class Popup_Buffs : public UIPopup {
  FIELDS(UIPopup, cellBuff, spriteBuffCell1, spriteBuffCell2)
 public:
  Ref<Cell_Buff> cellBuff;  // of which the rows are made
  // Behind the first row and each second after it, and behind the others
  const Picture *spriteBuffCell1 = nullptr, *spriteBuffCell2 = nullptr;
  bool isMyPlayer = false;  // it shows those of the player's own unit

  using UIPopup::Refresh;
  void Refresh(const std::vector<BuffPtr>& buffs, bool isMyPlayer);
};
