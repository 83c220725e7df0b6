/*
 * Draws an item as a card with picture, grade, level and a gauge of its copies. DrawKind sets what
 * the item's row gives and hides the gauge; DrawOwned adds what the player's own item gives and
 * brings the gauge back through SetSlider. CopiesGauge::Of does the arithmetic apart from any
 * widget.
 */
#include "items/cells/Cell_Card.h"

#include <fmt/format.h>

#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/player/PlayState.h"
#include "ui/GlobalData.h"

REGISTER(Cell_Card)

CopiesGauge CopiesGauge::Of(const Copies& copies) {
  constexpr float leastSeen = 0.166f;
  // Levelling up goes before upgrading when both are possible, for the target as for the fill.
  const int itemCount = copies.itemCount, target = copies.isCanLevelUp ? copies.levelUpCount : copies.upgradeCount;
  if (!copies.isCanLevelUp && !copies.isCanUpgrade) return {std::to_string(itemCount)};
  const Fill waiting = copies.isCanLevelUp ? Fill::ForLevelUp : Fill::ForUpgrade;
  // With 3 copies of 10 the text is "3/10" and the value 0.3. One copy of 10 would give 0.1 and is
  // raised to 0.166 so that it can be seen, but none stays at 0. A target of 0 is divided by as 1.
  return {.text = Utility::SFormat("{0}/{1}", itemCount, target),
          .value = itemCount < 1 ? 0 : std::max(float(itemCount) / float(std::max(target, 1)), leastSeen),
          .fill = itemCount < target ? waiting : Fill::Enough};
}

Cell_Card& Cell_Card::Refresh(const ItemPtr& weapon, State state) {
  Refresh(weapon).ShowSelected(state.selected);
  // A card without a row stays dead even when the state asks for a live one.
  bt->SetInteractable(resItem && state.interactable);
  return *this;
}

void Cell_Card::DrawKind() {
  Cell_Item::DrawKind();
  imgIcon->SetPicture(resItem ? resItem->sprite.Get() : nullptr);
  imgAwaken->SetPicture(nullptr);
  imgGrade->SetPicture(GlobalData::Get().GetGradeSprite(resItem ? resItem->grade : 0));
  panelCount->node->SetActive(false);
}

void Cell_Card::DrawOwned() {
  if (titem->level() > 0) RefreshLevelText(fmt::format("Lv.{}", titem->level()));
  int steps = titem->option().shuriken_option().awaken_options_size();
  const Picture* awakened = imgAwaken && steps > 0 ? GlobalData::Get().GetAwakensSprite(steps) : nullptr;
  imgAwaken->SetPicture(awakened);
  // The grade's frame gives way only when a picture for the awakening was found; otherwise the one
  // set by DrawKind stays.
  if (awakened) imgGrade->SetPicture(GlobalData::Get().spriteAwakenGrade);
  SetSlider({.itemCount = titem->count(),
             .levelUpCount = resItem->levelUpCount.Get(titem->level()),
             .upgradeCount = resItem->upgradeCount,
             .isCanLevelUp = titem->level() < resItem->maxLevel,
             .isCanUpgrade = ResourceManager::Get().IsWeaponUpgradable(*resItem)});
}

// With what its level and its awakenings give.
void Cell_Card::Explain() { titem ? void(Popup_ItemTooltip::Show(*titem)) : Cell_Item::Explain(); }

void Cell_Card::SetSlider(const CopiesGauge::Copies& copies) {
  // Indexed by the number of the gauge's `fill`, so the order must follow that enum.
  constexpr const char* looks[] = {"progress", "mana", "experience"};
  if (!panelCount) return;
  const bool isLent = !isPlainGauge && playState.map && playState.map->ContainsTag(Tag::GYM);
  // On a map tagged GYM the player's counts are not used, and the gauge is simply full. A plain
  // gauge skips this and also keeps its own look below.
  const CopiesGauge gauge = isLent ? CopiesGauge{.value = 1} : CopiesGauge::Of(copies);
  panelCount->node->SetActive(true);
  panelCount->Jump(gauge.value);
  panelCount->node->GetInChildren<Label>()->SetText(gauge.text);
  if (!isPlainGauge) panelCount->level->node->Get<Surface>()->SetLook(looks[int(gauge.fill)]);
}
