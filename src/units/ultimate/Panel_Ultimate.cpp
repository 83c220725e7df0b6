#include "units/ultimate/Panel_Ultimate.h"

#include "data/GameData.h"
#include "data/ResourceSkill.h"
#include "net/messages/items.pb.h"
#include "prefs/GamePrefs.h"
#include "rules/WeaponGrowth.h"
#include "ui/texts/GameTexts.h"
#include "units/MyPlayerUnit.h"
#include "units/ultimate/Popup_SkillIndicator.h"
#include "world/Room.h"

REGISTER(UltimateButton)
REGISTER(Panel_Ultimate)

namespace {

constexpr int notChosen = -1;
GamePrefs<int> chosenItems[] = {{"Panel_Ultimate_ELEMENT_FIRE", notChosen, true, true},
                                {"Panel_Ultimate_ELEMENT_WATER", notChosen, true, true},
                                {"Panel_Ultimate_ELEMENT_WIND", notChosen, true, true},
                                {"Panel_Ultimate_ELEMENT_ELECTRIC", notChosen, true, true},
                                {"Panel_Ultimate_ELEMENT_EARTH", notChosen, true, true}};
constexpr const char* defaultItems[] = {"Ultimate_DefaultItem_ELEMENT_FIRE", "Ultimate_DefaultItem_ELEMENT_WATER",
                                        "Ultimate_DefaultItem_ELEMENT_WIND", "Ultimate_DefaultItem_ELEMENT_ELECTRIC",
                                        "Ultimate_DefaultItem_ELEMENT_EARTH"};
GamePrefs<int> autoMode("Panel_Ultimate_AUTO_MODE", 0, true, true);

size_t IndexOf(Tag element) {
  auto all = Utility::GetElementTags();
  return size_t(std::ranges::find(all, element) - all.begin());
}

}  // namespace

// --- what the player has chosen

bool Panel_Ultimate::AutoModeEnabled() { return autoMode.Get() > 0; }
void Panel_Ultimate::SetAutoMode(bool active) { autoMode.Set(active ? 1 : 0); }

int Panel_Ultimate::GetUltimateSkillItemDataID(Tag tag) {
  const size_t index = IndexOf(tag);
  if (index >= std::size(chosenItems)) return 0;
  const int chosen = chosenItems[index].Get();
  return chosen >= 0 ? chosen : GameData::Get().GetInt(defaultItems[index], 0);
}

void Panel_Ultimate::SetUltimateSkillItemDataID(Tag tag, int dataID) {
  if (size_t index = IndexOf(tag); index < std::size(chosenItems)) chosenItems[index].Set(dataID);
}

// --- what is charged

void Panel_Ultimate::CheckUltimateSkillItems() {
  if (!Room::Get()) return;
  const std::vector<Tag> before = std::exchange(SelectedUltimateSkillTags, {});
  for (auto& button : btns) button->skill = nullptr;
  for (const ItemPtr& weapon : Room::Get()->MyTRoomPlayerEquipItems()) {
    const Tag element = IsUltimate(*weapon) ? Utility::GetElementTag(*GetData(*weapon)) : Tag::UNKNOWN;
    if (element == Tag::UNKNOWN || std::ranges::count(SelectedUltimateSkillTags, element) > 0) continue;
    SelectedUltimateSkillTags.push_back(element);
    if (MyPlayerUnit* me = MyPlayerUnit::Get()) {
      if (std::ranges::count(before, element) == 0) me->ClearClientElementPoints(element);
      me->AddClientElementPoints(0, element);
    }
    const ResourceItem* item = ResourceItem::Get(GetUltimateSkillItemDataID(element));
    if (!item) continue;
    UltimateButton& button = *At(btns, int(IndexOf(element)));
    button.element = element;
    button.skill = ResourceSkill::Get(item->defaultSkillID);
    button.imgIcon->SetPicture(item->sprite.Get());
    button.SetOnClick(this, [this, &button] { OnUseSkill(button); });
  }
}

void Panel_Ultimate::Update() {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  btReset->node->SetActive(me && !SelectedUltimateSkillTags.empty());
  std::vector<UltimateButton*> charging;
  for (auto& button : btns) {
    const ResourceSkill* skill = me ? button->skill : nullptr;
    if (!skill) continue;
    const float charge = Ratio(me->GetClientElementPoint(button->element), skill->requiredClientElementPoint);
    button->imgProgress->share = Clamp01(charge);
    button->goCharged->SetActive(charge >= 1);
    if (button->IsInteractable() != (charge >= 1)) button->SetInteractable(charge >= 1);
    if (charge >= 1 && AutoModeEnabled()) OnUseSkill(*button);
    charging.push_back(button.Get());
  }
  std::ranges::stable_sort(charging, std::greater(), [](auto* button) { return button->imgProgress->share; });
  if (charging.size() > MaxBtCnt) charging.resize(MaxBtCnt);
  for (auto& button : btns) button->node->SetActive(std::ranges::count(charging, button.Get()) > 0);
}

void Panel_Ultimate::OnUseSkill(const UltimateButton& bt) {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  if (!me || !bt.skill) return;
  const int id = bt.skill->id;
  if (AutoModeEnabled() || !bt.skill->ContainsTag(Tag::INDICATOR_REQUIRED)) {
    me->UseSkill({.dataID = id});
  } else if (me->CanUseSkill(id)) {
    Ref<Popup_SkillIndicator> overlay = PopupHost::Get().ShowPopup<Popup_SkillIndicator>();
    if (!overlay) return;
    overlay->Initialize(this, *bt.skill, [id](bool isConfirmed, Vec2 place) {
      if (isConfirmed && MyPlayerUnit::Get()) MyPlayerUnit::Get()->UseSkill({.dataID = id, .pos = place});
    });
  }
}
