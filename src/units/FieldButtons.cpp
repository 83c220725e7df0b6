/*
 * Shows what lies in the weapon and quick slots, and how long each has to wait. Refresh() picks
 * the data for a slot, `resSkill` or `resItem`, where null means an empty one. DOUpdate() builds
 * on that: it leaves an empty slot alone and otherwise redraws the wait through the shared
 * ShowCooldown().
 */
#include "units/FieldButtons.h"

#include <fmt/format.h>

#include "core/Clock.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "engine/base/Guard.h"
#include "engine/frame/Tween.h"
#include "net/messages/items.pb.h"
#include "net/messages/units.pb.h"
#include "shell/PlayState.h"
#include "units/MyPlayerUnit.h"
#include "units/Potions.h"

REGISTER(ShotSkillButton)
REGISTER(UseItemButton)

namespace {

constexpr std::pair<Tag, const char*> elementTones[] = {{Tag::ELEMENT_FIRE, "fire"},
                                                        {Tag::ELEMENT_WATER, "water"},
                                                        {Tag::ELEMENT_WIND, "wind"},
                                                        {Tag::ELEMENT_ELECTRIC, "electric"},
                                                        {Tag::ELEMENT_EARTH, "earth"}};

// Skills are drawn in two tones: those of their element.
const Picture* InkPicture(const ResourceSkill& skill) {
  // A sprite "bow" is looked up as "bow-ink"; without such a picture the plain sprite serves.
  std::string inked = std::string(std::string_view(skill.sprite.name)) + "-ink";
  return HasPicture(inked) ? FindPicture(inked) : skill.sprite.Get();
}

Tones TonesOf(const ResourceSkill& skill) {
  Tones tones;
  const char* name = "steel";
  for (auto [tag, element] : elementTones) {
    // There is no break: of several elements the one furthest down in `elementTones` wins, and
    // "steel" stays when there is none.
    if (skill.ContainsTag(tag)) name = element;
  }
  ReadText(name, tones);
  return tones;
}

}  // namespace

void FieldButton::ShowEquipped(bool isEquipped) {
  panelEquipped->SetActive(isEquipped);
  panelNotEquipped->SetActive(!isEquipped);
  imgIcon->node->SetActive(isEquipped);
  if (!isEquipped) ShowCooldown(0, 1);
}

void FieldButton::ShowCooldown(double left, double length) {
  // `left` may be below 0, and the clamp then leaves the arc empty. As text 2.3 becomes "3", 0.42
  // becomes "0.4", and 0 or less nothing.
  imgCooldown->share = std::clamp(float(Ratio(left, length)), 0.0f, 1.0f);
  txtCooldown->SetText(left >= 1  ? fmt::format("{:.0f}", std::ceil(left))
                       : left > 0 ? fmt::format("{:.1f}", left)
                                  : "");
}

// --- weapons

void ShotSkillButton::Refresh(const ItemPtr& weapon) {
  titem = weapon;
  const ResourceItem* item = weapon ? ResourceItem::Get(weapon->data_id()) : nullptr;
  resSkill = item ? ResourceSkill::Get(item->defaultSkillID) : nullptr;
  ShowEquipped(resSkill);
  panelStack->SetActive(resSkill && (resSkill->stack > 0 || MyPlayerUnit::GetSkillTotalMpCost(resSkill) > 0));
  if (!resSkill) return;
  imgIcon->SetPicture(InkPicture(*resSkill));
  if (!resSkill->ContainsTag(Tag::ATTACK)) imgIcon->tones = TonesOf(*resSkill);
}

void ShotSkillButton::DOUpdate() {
  constexpr double noticed = 0.5;
  MyPlayerUnit* me = MyPlayerUnit::Get();
  if (!resSkill || !me) return;
  double left = me->GetSkillCoolingTime(resSkill->id), length = me->GetSkillCoolTime(resSkill->id);
  // Passing time takes only a frame's worth off between two calls, but a drop from 6 to 2 is 4 and
  // flashes. Cool-downs of half a second or less never do.
  bool isCutShort = length > noticed && std::exchange(previousLeft, left) - left > noticed;
  if (isCutShort) FadeTo(imgHighlight->node, 0, 0.3f).From({1, 0});
  ShowCooldown(left, length);
  ShowStack();
}

void ShotSkillButton::ShowStack() {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  const int id = resSkill->id, most = me->GetSkillStackMax(id), cost = MyPlayerUnit::GetSkillTotalMpCost(resSkill);
  int left = 0;
  if (most > 0) {
    int saved = titem->option().has_shuriken_option() ? titem->option().shuriken_option().stack() : 0;
    // With 5 uses needed and 2 saved on the weapon, 3 remain; after 4 uses 3 - 4 % 3 = 2 are left.
    // Capping `saved` at most - 1 keeps `needed` at 1 or more, so the modulo never divides by
    // zero.
    int needed = most - std::clamp(saved, 0, most - 1);
    left = needed - me->GetSkillStack(id) % needed;
  }
  txtStack->SetText(most > 0 ? std::to_string(left) : "");
  // A skill that counts no uses shows this mark for its mana cost instead.
  imgStackComplete->node->SetActive(most > 0 ? left < 2 : cost > 0);
  imgStackComplete->node->grey = me->TUnit().mp() < cost ? 1 : 0;
  imgStackCooldown->share = Clamp01(Ratio(me->GetSkillStackCoolingTime(id), me->GetSkillStackCoolTime(id)));
}

// --- quick slots

void UseItemButton::Refresh(const ItemPtr& item) {
  // A stack with count 0 empties the slot just as null does.
  resItem = item && item->count() > 0 ? ResourceItem::Get(item->data_id()) : nullptr;
  ShowEquipped(resItem);
  bool isPotion = resItem && resItem->type == ItemType::POTION;
  panelBlocked->SetActive(isPotion && playState.map && playState.map->ContainsTag(Tag::NO_POTION));
  txtCount->SetText(resItem ? std::to_string(item->count()) : "");
  if (resItem) imgIcon->SetPicture(resItem->sprite.Get());
}

void UseItemButton::DOUpdate() {
  if (!resItem) return;
  // All slots read the same `cooldownAt`, so one potion makes every filled slot show the wait.
  ShowCooldown(Potions::cooldownAt - worldClock.Time(), playState.map ? playState.map->potionCooltime : 0);
}

void UseItemButton::UseItem() {
  if (resItem) Potions::Use(*resItem);
}
