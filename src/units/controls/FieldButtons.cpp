#include "units/controls/FieldButtons.h"

#include <fmt/format.h>

#include "core/Clock.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "engine/base/Guard.h"
#include "engine/frame/Tween.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "shell/GameManager.h"
#include "shell/player/CombatPets.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "ui/GlobalData.h"
#include "ui/OpenScreen.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UIPetRenderer.h"
#include "world/GameContainer.h"

REGISTER(ShotSkillButton)
REGISTER(UseItemButton)
REGISTER(SpawnedPetButton)

constexpr std::pair<Tag, const char*> elementTones[] = {{Tag::ELEMENT_FIRE, "fire"},
                                                        {Tag::ELEMENT_WATER, "water"},
                                                        {Tag::ELEMENT_WIND, "wind"},
                                                        {Tag::ELEMENT_ELECTRIC, "electric"},
                                                        {Tag::ELEMENT_EARTH, "earth"}};

constexpr int supportSlots = 2;

// With an outline, where there is such a picture.
static const Picture* IconOf(const ResourceSkill& skill) {
  std::string name(std::string_view(skill.sprite.name));
  for (const std::string& picture : {name + "-ink", name}) {
    if (HasPicture(picture)) return FindPicture(picture);
  }
  const ResourceItem* weapon = ResourceItem::Get(skill.defaultItemID);
  return weapon ? weapon->sprite.Get() : nullptr;
}

static Tones Named(std::string_view name) {
  Tones tones;
  ReadText(name, tones);
  return tones;
}

static Tones TonesOf(const ResourceSkill& skill) {
  for (auto [tag, element] : elementTones) {
    if (skill.ContainsTag(tag)) return Named(element);
  }
  return Named("paperLit");
}

// What a press does has its own sound.
void FieldButton::Created() { Button().clickSound = ""; }

void FieldButton::OpenScreen(const std::string& link) {
  GameManager::Get().PlayClick();
  ::OpenScreen(link);
}

void FieldButton::ShowEquipped(bool isEquipped) {
  panelEquipped->SetActive(isEquipped);
  panelNotEquipped->SetActive(!isEquipped);
  imgIcon->node->SetActive(isEquipped);
  if (!isEquipped) ShowCooldown(0, 1);
}

void FieldButton::ShowCooldown(double left, double length) {
  imgCooldown->share = Clamp01(float(Ratio(left, length)));
  txtCooldown->SetText(left >= 1  ? fmt::format("{:.0f}", std::ceil(left))
                       : left > 0 ? fmt::format("{:.1f}", left)
                                  : "");
}

// --- weapons

void ShotSkillButton::Refresh(const ItemPtr& weapon) {
  titem = weapon;
  const ResourceItem* item = weapon ? GetData(*weapon) : nullptr;
  resSkill = item ? ResourceSkill::Get(item->defaultSkillID) : nullptr;
  ShowEquipped(resSkill);
  panelStack->SetActive(resSkill && (resSkill->stack > 0 || MyPlayerUnit::GetSkillTotalMpCost(resSkill) > 0));
  if (!resSkill) return;
  imgIcon->SetPicture(IconOf(*resSkill));
  imgIcon->tones = TonesOf(*resSkill);
}

void ShotSkillButton::DOUpdate() {
  constexpr double noticed = 0.5;
  MyPlayerUnit* me = MyPlayerUnit::Get();
  if (!resSkill || !me) return;
  double left = std::max(me->GetSkillCoolingTime(resSkill->id), 0.0f), length = me->GetSkillCoolTime(resSkill->id);
  bool isCutShort = std::exchange(previousLeft, left) - left > noticed && length > noticed;
  if (isCutShort) FadeTo(imgHighlight->node, 0, 0.3f).From({1, 0});
  ShowCooldown(left, length);
  ShowStack(*me);
}

void ShotSkillButton::ShowStack(MyPlayerUnit& me) {
  const int id = resSkill->id, most = me.GetSkillStackMax(id), cost = MyPlayerUnit::GetSkillTotalMpCost(resSkill);
  int left = 0;
  float cooling = 0;
  if (most > 0) {
    int needed = most - std::clamp(titem->option().shuriken_option().stack(), 0, most - 1);
    left = needed - me.GetSkillStack(id) % needed;
    cooling = Clamp01(Ratio(me.GetSkillStackCoolingTime(id), me.GetSkillStackCoolTime(id)));
  }
  txtStack->SetText(most > 0 ? std::to_string(left) : "");
  imgStackComplete->node->SetActive(most > 0 ? left < 2 : cost > 0);
  imgStackComplete->node->grey = me.TUnit().mp() < cost ? 1 : 0;
  imgStackCooldown->share = cooling;
}

// --- quick slots

void UseItemButton::Refresh(const ItemPtr& item) {
  resItem = item ? GetData(*item) : nullptr;
  ShowEquipped(resItem);
  bool isPotion = resItem && resItem->type == ItemType::POTION;
  panelBlocked->SetActive(isPotion && playState.map && playState.map->ContainsTag(Tag::NO_POTION));
  txtCount->SetText(resItem ? std::to_string(item->count()) : "");
  if (!resItem) return;
  imgIcon->SetPicture(resItem->sprite.Get());
}

void UseItemButton::DOUpdate() {
  if (!resItem || !MyPlayerUnit::Get()) return;
  ShowCooldown(*PotionCooldownAt - worldClock.ServerTime(), playState.map ? playState.map->potionCooltime : 0);
}

// --- pets

void SpawnedPetButton::Created() {
  FieldButton::Created();
  ShowEquipped(false);
  panelNotEquipped->SetActive(false);  // the player may not be known yet
  Button().onClick.Add(this, [this] { OpenScreen(fmt::format("Popup_Pet:{}", slotType)); });
}

void SpawnedPetButton::Refresh() {
  MyPlayer* player = MyPlayer::Get();
  if (!player) return;
  auto& pets = slotType < supportSlots ? player->Public().support_pets() : player->Public().combat_pets();
  const int index = slotType % supportSlots;
  const network::TItem* pet = index < pets.size() ? &pets[index] : nullptr;
  const ResourceItem* kind = pet && pet->id() > 0 ? GetData(*pet) : nullptr;
  titem = kind ? std::make_shared<const network::TItem>(*pet) : nullptr;
  resUnit = kind ? kind->Unit() : nullptr;
  node->SetActive(slotType < supportSlots || AreCombatPetsAvailable());
  ShowEquipped(kind);
  if (!kind) return;
  if (auto* renderer = node->Get<UIPetRenderer>()) renderer->Initialize(pet);
  imgGrade->SetPicture(GlobalData::Get().GetPetButtonSpriteByGrade(kind->grade));
  sliderHP->node->SetActive(resUnit && !resUnit->ContainsTag(Tag::HIDE_HP));
  GameContainer* field = GameContainer::Get();
  if (!field) return;
  for (MovableUnit* unit : field->GetUnitsByParentPlayerID(player->ID())) field->RefreshPetButton(*unit);
}

int64_t SpawnedPetButton::ItemID() const { return titem ? titem->id() : 0; }

void SpawnedPetButton::RefreshHP(int64_t hp, int64_t maxHP) { sliderHP->Set(Ratio(float(hp), float(maxHP))); }

void SpawnedPetButton::Update() {
  if (!resUnit) return;
  double left = titem->option().pet_option().respawn_at() - worldClock.ServerTime();
  ShowCooldown(left, resUnit->deadRespawnDelay);
}
