#pragma once
// Lies over the field while a skill is aimed: its circle follows the finger, and lifting that fires it.
#include "engine/object/OwnedCall.h"
#include "ui/UIPopup.h"

struct ResourceSkill;

class Popup_SkillIndicator : public UIPopup {
  FIELDS(UIPopup, goField, goIndicator)
  ACTIONS(OnConfirm)
 public:
  // Hears once whether the player has confirmed, and the place on the field.
  using Callback = std::function<void(bool isConfirmed, Vec2 place)>;
  void Initialize(Component* owner, const ResourceSkill& resSkill, Callback callback);

  void Update() override;
  void OnCancel() override;

 private:
  void OnConfirm();

  Ref<Node> goField, goIndicator;
  OwnedCall<bool, Vec2> callback;
};
