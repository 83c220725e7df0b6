#pragma once
// A weapon: a Cell_Item with its awakening, and without a count.
//
//   <Cell_Card/>     168          <WeaponCard/>     168 by 208, with the gauge of its copies below
//
//   card->Refresh(weapon).ShowNew(isNew);
//   card->Refresh(weapon, {.interactable = false});
#include "engine/elements/Bar.h"
#include "items/cells/Cell_Item.h"

// How many copies a weapon has of those that its next level, or else its promotion, takes.
struct CopiesGauge {
  enum class Fill { Enough, ForLevelUp, ForUpgrade };
  std::string text;  // "3/10"; the count alone when nothing is left to collect for
  float value = 0;
  Fill fill = Fill::Enough;

  struct Copies {
    int itemCount = 0, levelUpCount = 0, upgradeCount = 0;
    bool isCanLevelUp = false, isCanUpgrade = false;
  };
  static CopiesGauge Of(const Copies& copies);
};

class Cell_Card : public Cell_Item {
  FIELDS(Cell_Item, imgAwaken, panelCount, isPlainGauge)
 public:
  bool isPlainGauge = false;  // it keeps its colour, and counts on the training ground too

  using Cell_Item::Refresh;
  struct State {
    bool selected = false, interactable = true;
  };
  Cell_Card& Refresh(const ItemPtr& weapon, State state);
  // Draws the gauge. Each Refresh does it with the weapon's own numbers.
  void SetSlider(const CopiesGauge::Copies& copies);

 protected:
  void DrawKind() override;
  void DrawOwned() override;
  void Explain() override;

 private:
  Maybe<Image> imgAwaken;
  Maybe<Bar> panelCount;
};
