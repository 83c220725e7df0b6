#include "units/ultimate/Popup_SkillIndicator.h"

#include <algorithm>

#include "data/ResourceSkill.h"
#include "engine/input/Input.h"
#include "engine/stage/Stage.h"

REGISTER(Popup_SkillIndicator)

void Popup_SkillIndicator::Initialize(Component* owner, const ResourceSkill& resSkill, Callback newCallback) {
  callback = {owner, std::move(newCallback)};
  const float size = float(resSkill.indicatorSize.Get(1));
  goIndicator->SetSize({size, size});
}

// The first finger may rest on the stick: the one that came down on the overlay aims.
void Popup_SkillIndicator::Update() {
  auto finger = std::ranges::find(Touches(), goField, &Touch::touched);
  if (finger != Touches().end()) goIndicator->SetGlobalPosition(finger->at);
}

void Popup_SkillIndicator::OnConfirm() {
  Update();
  std::exchange(callback, {})(true, ToWorld(goIndicator->GlobalPosition()));
  Hide();
}

void Popup_SkillIndicator::OnCancel() {
  std::exchange(callback, {})(false, {});
  UIPopup::OnCancel();
}
