#include "items/cells/Cell_Card.h"

#include <fmt/format.h>

#include "data/ResourceManager.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/player/PlayState.h"
#include "ui/GlobalData.h"

REGISTER(Cell_Card)

CopiesGauge CopiesGauge::Of(int itemCount, int levelUpCount, int upgradeCount, bool isCanLevelUp, bool isCanUpgrade) {
  constexpr float leastSeen = 0.166f;
  if (!isCanLevelUp && !isCanUpgrade) return {std::to_string(itemCount)};
  int target = isCanLevelUp ? levelUpCount : upgradeCount;
  Fill waiting = isCanLevelUp ? Fill::ForLevelUp : Fill::ForUpgrade;
  return {.text = Utility::SFormat("{0}/{1}", itemCount, target),
          .value = itemCount < 1 ? 0 : std::max(float(itemCount) / float(std::max(target, 1)), leastSeen),
          .fill = itemCount < target ? waiting : Fill::Enough};
}

Cell_Card& Cell_Card::Refresh(const ItemPtr& weapon, bool selected, bool interactable) {
  Refresh(weapon).ShowSelected(selected);
  bt->SetInteractable(resItem && interactable);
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
  if (awakened) imgGrade->SetPicture(GlobalData::Get().spriteAwakenGrade);
  SetSlider(titem->count(), resItem->levelUpCount.Get(titem->level()), resItem->upgradeCount,
            titem->level() < resItem->maxLevel, ResourceManager::Get().IsWeaponUpgradable(*resItem));
}

// With what its level and its awakenings give.
void Cell_Card::Explain() { titem ? void(Popup_ItemTooltip::Show(*titem)) : Cell_Item::Explain(); }

void Cell_Card::SetSlider(int itemCount, int levelUpCount, int upgradeCount, bool isCanLevelUp, bool isCanUpgrade) {
  constexpr const char* looks[] = {"progress", "mana", "experience"};
  if (!panelCount) return;
  const bool isLent = !isPlainGauge && playState.map && playState.map->ContainsTag(Tag::GYM);
  const CopiesGauge gauge = isLent ? CopiesGauge{.value = 1}
                                   : CopiesGauge::Of(itemCount, levelUpCount, upgradeCount, isCanLevelUp, isCanUpgrade);
  panelCount->node->SetActive(true);
  panelCount->Jump(gauge.value);
  panelCount->node->GetInChildren<Label>()->SetText(gauge.text);
  if (!isPlainGauge) panelCount->level->node->Get<Surface>()->SetLook(looks[int(gauge.fill)]);
}
