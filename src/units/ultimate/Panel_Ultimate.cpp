#include "units/ultimate/Panel_Ultimate.h"

#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "net/messages/items.pb.h"
#include "rules/WeaponGrowth.h"
#include "ui/texts/GameTexts.h"
#include "units/MyPlayerUnit.h"
#include "units/ultimate/Popup_SkillIndicator.h"
#include "world/Room.h"

REGISTER(UltimateButton)
REGISTER(Panel_Ultimate)

namespace {

GamePrefs<int>* const chosenItems[] = {&Panel_Ultimate::PrefsElementFire, &Panel_Ultimate::PrefsElementWater,
                                       &Panel_Ultimate::PrefsElementWind, &Panel_Ultimate::PrefsElementElectric,
                                       &Panel_Ultimate::PrefsElementEarth};
constexpr const char* defaultItems[] = {"Ultimate_DefaultItem_ELEMENT_FIRE", "Ultimate_DefaultItem_ELEMENT_WATER",
                                        "Ultimate_DefaultItem_ELEMENT_WIND", "Ultimate_DefaultItem_ELEMENT_ELECTRIC",
                                        "Ultimate_DefaultItem_ELEMENT_EARTH"};

size_t IndexOf(Tag element) {
  auto all = Utility::GetElementTags();
  return size_t(std::ranges::find(all, element) - all.begin());
}

}  // namespace

// --- what the player has chosen

GamePrefs<int> Panel_Ultimate::PrefsElementFire("Panel_Ultimate_ELEMENT_FIRE", -1,
                                                {.autoSave = true, .eachChain = true});
GamePrefs<int> Panel_Ultimate::PrefsElementWater("Panel_Ultimate_ELEMENT_WATER", -1,
                                                 {.autoSave = true, .eachChain = true});
GamePrefs<int> Panel_Ultimate::PrefsElementWind("Panel_Ultimate_ELEMENT_WIND", -1,
                                                {.autoSave = true, .eachChain = true});
GamePrefs<int> Panel_Ultimate::PrefsElementElectric("Panel_Ultimate_ELEMENT_ELECTRIC", -1,
                                                    {.autoSave = true, .eachChain = true});
GamePrefs<int> Panel_Ultimate::PrefsElementEarth("Panel_Ultimate_ELEMENT_EARTH", -1,
                                                 {.autoSave = true, .eachChain = true});
GamePrefs<int> Panel_Ultimate::PrefsAutoMode("Panel_Ultimate_AUTO_MODE", 0, {.autoSave = true, .eachChain = true});

bool Panel_Ultimate::AutoModeEnabled() { return PrefsAutoMode.Get() > 0; }
void Panel_Ultimate::SetAutoMode(bool active) { PrefsAutoMode.Set(active ? 1 : 0); }

int Panel_Ultimate::GetUltimateSkillItemDataID(Tag tag) {
  const size_t index = IndexOf(tag);
  if (index >= std::size(chosenItems)) return 0;
  const int chosen = chosenItems[index]->Get();
  return chosen >= 0 ? chosen : GameData::Get().GetInt(defaultItems[index], 0);
}

void Panel_Ultimate::SetUltimateSkillItemDataID(Tag tag, int dataID) {
  if (size_t index = IndexOf(tag); index < std::size(chosenItems)) chosenItems[index]->Set(dataID);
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
    button.skill = ResourceSkill::Get(item->defaultSkillID);
    button.imgIcon->SetPicture(item->sprite.Get());
    button.SetOnClick(this, [this, &button] { OnUseSkill(button); });
  }
}

void Panel_Ultimate::Update() {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  btReset->node->SetActive(me && !SelectedUltimateSkillTags.empty());
  for (Tag element : SelectedUltimateSkillTags) {
    const Ref<UltimateButton>& button = At(btns, int(IndexOf(element)));
    if (!me || !button->skill) continue;
    const float charge = Ratio(me->GetClientElementPoint(element), button->skill->requiredClientElementPoint);
    button->imgProgress->share = Clamp01(charge);
    button->goCharged->SetActive(charge >= 1);
    if (button->IsInteractable() != (charge >= 1)) button->SetInteractable(charge >= 1);
    if (charge >= 1 && AutoModeEnabled()) OnUseSkill(*button);
  }
  std::vector<Ref<UltimateButton>> shown = btns;
  std::erase_if(shown, [me](auto& button) { return !me || !button->skill; });
  std::ranges::stable_sort(shown, std::greater(), [](auto& button) { return button->imgProgress->share; });
  if (shown.size() > MaxBtCnt) shown.resize(MaxBtCnt);
  for (auto& button : btns) button->node->SetActive(std::ranges::count(shown, button) > 0);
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
