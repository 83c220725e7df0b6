// Which ultimate skill each element has, and whether they fire by themselves.
#include "data/ResourceItem.h"
#include "engine/figures/Particles.h"
#include "ui/UIPopup.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/texts/GameTexts.h"
#include "units/ultimate/Panel_Ultimate.h"

class Popup_Ultimate : public UIPopup {
  FIELDS(UIPopup, tab, traSkills, goSkills, goSkillSelectedFrame, fxSkillSelected, goIcon, txtName, txtDesc, txtEquip,
         btAuto)
  ACTIONS(Redraw, OnTurn, OnAuto)
 public:
  void Started() override {
    const Panel_Ultimate* panel = Panel_Ultimate::Get();
    const std::vector<Tag> inHand = panel ? panel->SelectedUltimateSkillTags : std::vector<Tag>();
    for (Tag element : Utility::GetElementTags()) {
      const bool isInHand = std::ranges::count(inHand, element) > 0;
      tab->GetTab(element)->SetBadges(!isInHand);
      if (isInHand && tab->Selected() == 0) tab->SelectSilently(element);
    }
    btAuto->SetInteractable(!Panel_Ultimate::AutoModeEnabled());
    UIPopup::Started();
  }

  void Refresh() override {
    const Tag element = tab->Value<Tag>();
    const ResourceItem* item = ResourceItem::Get(Panel_Ultimate::GetUltimateSkillItemDataID(element));
    goIcon->DestroyChildren();
    if (const Node* emblem = item ? item->uiPrefab.Get() : nullptr) emblem->Clone(goIcon.Get());
    txtName->SetText(item ? item->name : "");
    txtDesc->SetText(item ? item->desc : "");
    txtEquip->SetText("Popup_Ultimate_Equipped");
  }

 private:
  void OnAuto(bool isOn) {
    Panel_Ultimate::SetAutoMode(isOn);
    btAuto->SetInteractable(!isOn);
  }

  void OnTurn(int by) {
    if (!isSetting) Run(SetSkills(by));
  }

  // Each element has one skill so far, so the ring turns and shows the same again.
  Routine SetSkills(int by) {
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
    FadeTo(goSkills.Get(), 1, fade);
    isSetting = false;
    co_await Seconds(0.2f);
    fxSkillSelected->Restart();
  }

  Ref<UITabBar_Old> tab;
  std::vector<Ref<Node>> traSkills;  // the ring of places around the skill
  Ref<Node> goSkills, goSkillSelectedFrame, goIcon;
  Ref<Particles> fxSkillSelected;
  Ref<Label> txtName, txtDesc, txtEquip;
  Ref<AnimatedButton> btAuto;  // off while they fire by themselves; then a click ends that

  bool isSetting = false;
};
REGISTER(Popup_Ultimate)
