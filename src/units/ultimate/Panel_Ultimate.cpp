// The buttons of the ultimate skills on the field.
#include "core/EventBehaviour.h"
#include "data/GameData.h"
#include "data/ResourceSkill.h"
#include "engine/elements/Plain.h"
#include "net/messages/items.pb.h"
#include "rules/WeaponGrowth.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/texts/GameTexts.h"
#include "units/MyPlayerUnit.h"
#include "units/ultimate/Ultimates.h"
#include "world/Room.h"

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

size_t IndexOf(Tag element) {
  auto all = Utility::GetElementTags();
  return size_t(std::ranges::find(all, element) - all.begin());
}

}  // namespace

int GetUltimateSkillItemDataID(Tag element) {
  const size_t index = IndexOf(element);
  if (index >= std::size(chosenItems)) return 0;
  const int chosen = chosenItems[index].Get();
  return chosen >= 0 ? chosen : GameData::Get().GetInt(defaultItems[index], 0);
}

void SetUltimateSkillItemDataID(Tag element, int dataID) {
  if (size_t index = IndexOf(element); index < std::size(chosenItems)) chosenItems[index].Set(dataID);
}

std::vector<Tag> GetUltimateElements() {
  std::vector<Tag> elements;
  for (const ItemPtr& weapon : Room::Get() ? Room::Get()->MyTRoomPlayerEquipItems() : ItemList()) {
    Tag element = IsUltimate(*weapon) ? Utility::GetElementTag(*GetData(*weapon)) : Tag::UNKNOWN;
    if (element != Tag::UNKNOWN && std::ranges::count(elements, element) == 0) elements.push_back(element);
  }
  return elements;
}

class UltimateButton : public AnimatedButton {
  FIELDS(AnimatedButton, imgIcon, imgProgress, goCharged)
 public:
  Ref<Image> imgIcon;
  Ref<Arc> imgProgress;
  Ref<Node> goCharged;

  Tag element = Tag::UNKNOWN;
  const ResourceSkill* skill = nullptr;  // null while no weapon charges it
};
REGISTER(UltimateButton)

class Panel_Ultimate : public EventBehaviour {
  FIELDS(EventBehaviour, btns, btReset)
  ACTIONS(OnChoose)
  REDRAWS_ON(MAP_LOADED, ROOM_PLAYER_UPDATED)
 public:
  void Refresh() override;
  void Update() override;

 private:
  static constexpr size_t maxBtCnt = 3;

  void OnUseSkill(const ResourceSkill& skill);
  void OnChoose() { PopupHost::Get().ShowPopup("Popup_Ultimate"); }

  std::vector<Ref<UltimateButton>> btns;  // in the order of the elements
  Ref<AnimatedButton> btReset;

  std::vector<Tag> equipped;
};
REGISTER(Panel_Ultimate)

void Panel_Ultimate::Refresh() {
  const std::vector<Tag> before = std::exchange(equipped, GetUltimateElements());
  for (auto& button : btns) button->skill = nullptr;
  for (Tag element : equipped) {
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
    button.SetOnClick(this, [this, skill = button.skill] { OnUseSkill(*skill); });
  }
}

void Panel_Ultimate::Update() {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  btReset->node->SetActive(me && !equipped.empty());
  std::vector<UltimateButton*> charging;
  for (auto& button : btns) {
    const ResourceSkill* skill = me ? button->skill : nullptr;
    if (!skill) continue;
    const float charge = Ratio(me->GetClientElementPoint(button->element), skill->requiredClientElementPoint);
    button->imgProgress->share = Clamp01(charge);
    button->goCharged->SetActive(charge >= 1);
    if (button->IsInteractable() != (charge >= 1)) button->SetInteractable(charge >= 1);
    if (charge >= 1 && ultimateAutoMode.Get() > 0) OnUseSkill(*skill);
    charging.push_back(button.Get());
  }
  // The fullest are seen.
  std::ranges::stable_sort(charging, std::greater(), [](auto* button) { return button->imgProgress->share; });
  if (charging.size() > maxBtCnt) charging.resize(maxBtCnt);
  for (auto& button : btns) button->node->SetActive(std::ranges::count(charging, button.Get()) > 0);
}

void Panel_Ultimate::OnUseSkill(const ResourceSkill& skill) {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  if (!me) return;
  if (ultimateAutoMode.Get() > 0 || !skill.ContainsTag(Tag::INDICATOR_REQUIRED)) {
    me->UseSkill({.dataID = skill.id});
  } else if (me->CanUseSkill(skill.id)) {
    AimSkill(this, skill, [id = skill.id](Vec2 place) {
      if (MyPlayerUnit::Get()) MyPlayerUnit::Get()->UseSkill({.dataID = id, .pos = place});
    });
  }
}
