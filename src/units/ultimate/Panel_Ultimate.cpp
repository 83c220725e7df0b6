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
  for (const ItemPtr& weapon : Room::Get() ? Room::Get()->MyEquipItems() : ItemList()) {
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
  float charge = 0;                      // it is ready from 1 on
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

  void ChoosePlaces();
  void OnUseSkill(const ResourceSkill& skill);
  void OnChoose() { PopupHost::Get().ShowPopup("Popup_Ultimate"); }

  std::vector<Ref<UltimateButton>> btns;    // in the order of the elements
  std::vector<Ref<UltimateButton>> places;  // those that are seen, from the left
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
    button.click.Set(this, [this, skill = button.skill] { OnUseSkill(*skill); });
  }
}

void Panel_Ultimate::Update() {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  btReset->node->SetActive(me && !equipped.empty());
  for (auto& button : btns) {
    const ResourceSkill* skill = me ? button->skill : nullptr;
    button->charge = skill ? Ratio(me->GetClientElementPoint(button->element), skill->requiredClientElementPoint) : -1;
    if (button->charge >= 1 && ultimateAutoMode.Get() > 0) OnUseSkill(*skill);
  }
  ChoosePlaces();
  for (auto& button : btns) {
    const bool isReady = button->charge >= 1;
    button->node->SetActive(std::ranges::count(places, button) > 0);
    button->imgProgress->share = Clamp01(button->charge);
    button->goCharged->SetActive(isReady);
    if (button->IsInteractable() != isReady) button->SetInteractable(isReady);
  }
}

// The fullest are seen. One that is ready stays where it is until it is used, and who comes takes the place of who
// goes: else a thumb would fire another one than it was aimed at.
void Panel_Ultimate::ChoosePlaces() {
  auto rank = [this](const Ref<UltimateButton>& button) {
    return Clamp01(button->charge) + float(button->charge >= 1 && std::ranges::count(places, button) > 0);
  };
  std::vector<Ref<UltimateButton>> fullest = btns;
  std::erase_if(fullest, [](auto& button) { return button->charge < 0; });
  std::ranges::stable_sort(fullest, std::greater(), rank);
  if (fullest.size() > maxBtCnt) fullest.resize(maxBtCnt);

  auto isSeen = [&](auto& button) { return std::ranges::count(places, button) > 0; };
  for (Ref<UltimateButton>& place : places) {
    if (std::ranges::count(fullest, place) > 0) continue;
    auto next = std::ranges::find_if_not(fullest, isSeen);
    place = next == fullest.end() ? nullptr : *next;
  }
  std::erase(places, Ref<UltimateButton>());
  std::ranges::copy_if(fullest, std::back_inserter(places), std::not_fn(isSeen));
  for (int index = btReset->node->SiblingIndex(); auto& button : places) {
    if (button->node->SiblingIndex() != ++index) button->node->SetSiblingIndex(index);
  }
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
