#include "units/ultimate/Popup_SkillIndicator.h"

#include "data/ResourceSkill.h"
#include "engine/input/Input.h"

REGISTER(Popup_SkillIndicator)

void Popup_SkillIndicator::Initialize(Component* owner, const ResourceSkill& resSkill, Callback newCallback) {
  callback = {owner, std::move(newCallback)};
  const float size = float(resSkill.indicatorSize.Get(1));
  goIndicator->SetSize({size, size});
}

void Popup_SkillIndicator::Update() {
  if (PointerIsHeld()) goIndicator->SetGlobalPosition(PointerInCanvas());
}

void Popup_SkillIndicator::OnConfirm() {
  std::exchange(callback, {})(true, PointerInWorld());
  Hide();
}

void Popup_SkillIndicator::OnCancel() {
  std::exchange(callback, {})(false, {});
  UIPopup::OnCancel();
}
