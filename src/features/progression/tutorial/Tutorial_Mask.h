#pragma once
#include <functional>

#include "engine/controls/Button.h"
#include "engine/elements/Label.h"
#include "engine/frame/Routine.h"
#include "features/progression/tutorial/Tutorial_Object.h"

// Dims everything but one element, and takes the tap on it in its place.
class Tutorial_Mask : public Component {
  FIELDS(Component, panel, txt, bt, trCursor, goSpot)
 public:
  // One tap counts, and none in the first moment. Without `restrictClick` it may be anywhere.
  void ShowMask(TutorialCategory target, std::function<void()> tapped, bool restrictClick = true,
                std::string_view label = {});
  void HideMask();
  bool IsShown() const { return panel->IsActiveSelf(); }

  void Follow() override;

 private:
  Ref<Node> panel, trCursor, goSpot;
  Ref<Label> txt;
  Ref<Button> bt;

  TutorialCategory target = TutorialCategory::NONE;
  bool restrictClick = true;
  RoutineHandle clickDelayTask;
};
