#pragma once
// A piece of equipment, an orb, a tama or a seal: a Cell_Item with quality stars, durability, time limit and tama, and
// without a count.
//
//   <Cell_Equipment/>     168
//   <EquipmentHead/>      the top of a screen about one piece: cell, name, grade, time left, durability in numbers
//
//   cell->Refresh(item).ShowEquipped(IsWorn(*item));
//   head->RefreshDurability(durability, whatTheRepairAdds);
//
// A tap explains only rewards: one that has options opens the equipment screen, to look at it.
#include "engine/base/Upcall.h"
#include "engine/controls/Slider.h"
#include "items/cells/Cell_Item.h"
#include "ui/controls/StarRow.h"
#include "ui/texts/TextTimeLeft.h"

class Cell_Equipment : public Cell_Item {
  FIELDS(Cell_Item, imgLabelGrade, goUntilAt, timeLeftUntilAt, panelDurability, durabilitySlider, durabilityText,
         goCrashed, btInfo, includeDetailDurability, panelHasNotDurability, panelTama, imgTama, starGroup)
 public:
  void RefreshDurability(int originalDurability, int addedDurability);

 protected:
  void DrawKind() override;
  void DrawOwned() override;
  void Explain() override;

 private:
  void DrawDurability();
  void DrawTama();

  Maybe<Image> imgLabelGrade, imgTama;
  Maybe<Node> goUntilAt, panelDurability, goCrashed, panelHasNotDurability, panelTama;
  Maybe<TextTimeLeft> timeLeftUntilAt;
  Maybe<Slider> durabilitySlider;
  Maybe<Label> durabilityText;
  Maybe<Button> btInfo;
  Maybe<StarRow> starGroup;
  bool includeDetailDurability = false;
  int64_t shownID = 0;
};

// Opens the screen of a piece, whoever's it is, to look at it. src/features/equipment/ fills this in.
inline Upcall<void(const ItemPtr& piece)> lookAtEquipment;

// "40%" or, in detail, "100/250 (40%)" in the format of the game data.
std::string GetDurabilityText(int durability, int added, int max, bool inDetail);
