// Lies over the field while an ultimate skill is aimed: its circle follows the finger, and lifting that fires it.
#include "data/ResourceSkill.h"
#include "engine/input/Input.h"
#include "shell/GameManager.h"
#include "units/ultimate/Ultimates.h"

class Popup_SkillIndicator : public UIPopup {
  FIELDS(UIPopup, goIndicator)
  ACTIONS(OnConfirm)
 public:
  Ref<Node> goIndicator;
  Event<Vec2> aimed;

  void Update() override {
    if (PointerIsHeld()) goIndicator->SetGlobalPosition(PointerInCanvas());
  }

 private:
  void OnConfirm() {
    aimed(PointerInWorld());
    aimed.Clear();
    Hide();
  }
};
REGISTER(Popup_SkillIndicator)

void AimSkill(Component* owner, const ResourceSkill& skill, std::function<void(Vec2)> aimed) {
  Ref<Popup_SkillIndicator> overlay = GameManager::Get().ShowPopup<Popup_SkillIndicator>();
  if (!overlay) return;
  const float size = float(skill.indicatorSize.Get(1));
  overlay->goIndicator->SetSize({size, size});
  overlay->aimed.Set(owner, std::move(aimed));
}
