/*
 * Draws a piece of equipment on top of what Cell_Item draws. DrawKind sets the grade and stars and
 * resets the parts that depend on a record; DrawOwned then fills these from titem. Durability goes
 * through RefreshDurability, which a screen may call again after a Refresh to preview other
 * numbers. shownID lets a redraw of the same piece leave its parts active.
 */
#include "items/cells/Cell_Equipment.h"

#include <fmt/format.h>

#include "core/Constants.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "data/ItemType.h"
#include "data/ResourceItem.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/items/ItemTexts.h"
#include "ui/GlobalData.h"

REGISTER(Cell_Equipment)

std::string GetDurabilityText(int durability, int added, int max, bool inDetail) {
  using Utility::ToMoneyNum;
  // Summed in 64 bits, since two ints could overflow.
  int64_t sum = int64_t(durability) + added;
  float ratio = Ratio(float(sum), float(max));
  // A remainder under 1% must not look like nothing: 1 of 250 is 0.004 and gives "1%", while 0
  // stays "0%".
  std::string percent = ratio > 0 && ratio < 0.01f ? "1%" : Utility::SFormat("{0:0%}", ratio);
  if (!inDetail) return percent;
  auto format = [](const char* key) { return GameData::Get().GetString(key, "{2}"); };
  if (added < 1) return Utility::SFormat(format("DetailedDurabilityFormat"), ToMoneyNum(sum), ToMoneyNum(max), percent);
  return Utility::SFormat(format("DetailedDurabilityFormat_HasAdded"), ToMoneyNum(durability), ToMoneyNum(max), percent,
                          ToMoneyNum(added), ToMoneyNum(sum));
}

void Cell_Equipment::DrawKind() {
  Cell_Item::DrawKind();
  // Takes back the black that DrawDurability gives a broken piece, as the cell may now show
  // another.
  imgGrade->color = {};
  const int64_t id = resItem && titem ? titem->id() : 0;
  // From piece 7 to 7 the parts stay on; from 7 to 8 they are hidden first. An id of 0 hides them
  // each time, because DrawOwned may not follow.
  if (std::exchange(shownID, id) != id || id == 0) {  // else a finger may be on one of them
    for (auto& part : {goUntilAt, panelDurability, goCrashed, panelHasNotDurability, panelTama}) part->SetActive(false);
  }
  // DrawTama sets a picture only when it finds a tama, so the last one has to go here.
  imgTama->SetPicture(nullptr);
  imgLabelGrade->SetPicture(resItem ? GlobalData::Get().GetLabelGradeSprite(resItem->grade) : nullptr);
  bool hasStars = resItem && (resItem->type == ItemType::GEAR || resItem->ContainsTag(Tag::REALM));
  starGroup->node->SetActive(hasStars);
  if (hasStars) starGroup->SetMarks(resItem->quality);
}

// Does not call the base version, so the count stays blank as DrawKind left it.
void Cell_Equipment::DrawOwned() {
  if (resItem->type == ItemType::GEAR) txtName->SetText(GetGearName(*titem));
  RefreshLevelText(fmt::format("Lv.{}", titem->level()));
  goUntilAt->SetActive(titem->until_at() != 0);
  if (timeLeftUntilAt) timeLeftUntilAt->SetTargetTimeAt({worldClock, titem->until_at()});
  DrawDurability();
  DrawTama();
}

void Cell_Equipment::DrawDurability() {
  bool wears = resItem->maxDurability > 0;
  panelDurability->SetActive(wears);
  panelHasNotDurability->SetActive(!wears);
  // Without options the durability would read as 0, so such a record is not taken for broken.
  bool isBroken = wears && titem->has_option() && titem->option().durability() < 1;
  goCrashed->SetActive(isBroken);
  if (!wears) return;
  if (isBroken && goCrashed) imgGrade->color = {0, 0, 0};
  RefreshDurability(titem->option().durability(), 0);
  if (!btInfo) return;
  btInfo->SetOnClick(this, [] {
    Popup_ItemTooltip::Show(L("Cell_Equipment_Durability_Tooltip"), L("Cell_Equipment_Durability_Tooltip_Desc"));
  });
}

// Nothing happens without a kind or a durability panel. With 40 left, 60 added and a maximum of
// 250 the slider stands at 0.4.
void Cell_Equipment::RefreshDurability(int originalDurability, int addedDurability) {
  if (!resItem || !panelDurability) return;
  int max = resItem->maxDurability;
  durabilitySlider->Set(Ratio(float(originalDurability) + float(addedDurability), float(max)));
  if (!durabilityText) return;
  durabilityText->SetText(GetDurabilityText(originalDurability, addedDurability, max, includeDetailDurability));
}

void Cell_Equipment::DrawTama() {
  // An enabled slot may be empty: then the panel shows without a picture. Entries whose id is 0
  // are passed over.
  panelTama->SetActive(HasEnabledTamaSlot(*titem));
  auto& tamas = titem->option().tamas();
  auto tama = std::ranges::find_if(tamas, [](const network::TItem& one) { return one.id() > 0; });
  const ResourceItem* kind = tama == tamas.end() ? nullptr : GetData(*tama);
  if (kind) imgTama->SetPicture(GetIcon(*kind));
}

// Only a reward with options that belongs to the equipment inventory opens the equipment screen;
// everything else gets the base tooltip.
void Cell_Equipment::Explain() {
  bool isEquipment = rewardItem && rewardItem->has_option() && resItem->ContainsTag(Tag::INVENTORY_ITEM) &&
                     resItem->inventoryIndex == InventoryType::EQUIPMENT;
  isEquipment ? lookAtEquipment(rewardItem) : Cell_Item::Explain();
}
