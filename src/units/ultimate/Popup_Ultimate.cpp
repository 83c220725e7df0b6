// Which ultimate skill each element has, and whether they fire by themselves.
#include "engine/controls/CustomToggle.h"
#include "engine/figures/Particles.h"
#include "shell/GameManager.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/texts/GameTexts.h"
#include "units/ultimate/Ultimates.h"

class Popup_Ultimate : public UIPopup {
  FIELDS(UIPopup, tab, traSkills, goSkills, goSkillSelectedFrame, fxSkillSelected, goIcon, txtName, txtDesc, txtEquip,
         toggleAuto)
  ACTIONS(Redraw, OnTurn, OnAuto)
 public:
  void Started() override;
  void Refresh() override;

 private:
  void OnAuto() { ultimateAutoMode.Set(toggleAuto->IsOn()); }
  void OnTurn(int by);
  Routine SetSkills(int by);

  Ref<UITabBar_Old> tab;
  std::vector<Ref<Node>> traSkills;  // the ring of places around the skill
  Ref<Node> goSkills, goSkillSelectedFrame, goIcon;
  Ref<Particles> fxSkillSelected;
  Ref<Label> txtName, txtDesc, txtEquip;
  Ref<CustomToggle> toggleAuto;

  bool isSetting = false;
};
REGISTER(Popup_Ultimate)

namespace {

bool IsCharged(Tag element) { return std::ranges::count(GetUltimateElements(), element) > 0; }

}  // namespace

void Popup_Ultimate::Started() {
  int index = 0;
  for (Tag element : Utility::GetElementTags()) {
    tab->GetTab(index)->SetBadges(!IsCharged(element));
    if (IsCharged(element) && tab->Selected() == 0) tab->SelectSilently(index);
    index++;
  }
  toggleAuto->SetIsOnWithoutNotify(ultimateAutoMode.Get() > 0);
  UIPopup::Started();
}

void Popup_Ultimate::Refresh() {
  const Tag element = Utility::GetElementTags()[size_t(tab->Selected())];
  const ResourceItem* item = ResourceItem::Get(GetUltimateSkillItemDataID(element));
  goIcon->DestroyChildren();
  if (const Node* emblem = item ? item->uiPrefab.Get() : nullptr) emblem->Clone(goIcon.Get());
  txtName->SetText(item ? item->name : "");
  txtDesc->SetText(item ? item->desc : "");
  txtEquip->SetText(L(IsCharged(element) ? "Popup_Ultimate_Equipped" : "Popup_Ultimate_NoWeapon"));
}

void Popup_Ultimate::OnTurn(int by) {
  if (!isSetting) Run(SetSkills(by));
}

// Each element has one skill so far, so the ring turns and shows the same again.
Routine Popup_Ultimate::SetSkills(int by) {
  constexpr float fade = 0.1f, turn = 0.246f;
  isSetting = true;
  FadeTo(goSkillSelectedFrame.Get(), 0, fade);
  FadeTo(goSkills.Get(), 0.678f, fade);
  const int count = int(traSkills.size());
  for (int i = 0; i < count; i++) {
    Ref<Node> place = At(traSkills, i), next = At(traSkills, (i + by + count) % count);
    MoveTo(place.Get(), next->Position(), turn).Then([place, home = place->Position()] { place->SetPosition(home); });
    ScaleTo(place.Get(), next->Scale(), turn).Then([place, size = place->Scale()] { place->SetScale(size); });
  }
  co_await Seconds(turn);
  FadeTo(goSkillSelectedFrame.Get(), 1, fade);
  co_await FadeTo(goSkills.Get(), 1, fade);
  isSetting = false;
  co_await Seconds(0.2f);
  fxSkillSelected->Restart();
}
