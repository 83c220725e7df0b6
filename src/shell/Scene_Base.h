#pragma once
#include "ui/UIPanel.h"

// The panel at the root of a scene. The newest one is the current scene of the GameManager.
class Scene_Base : public UIPanel {
  FIELDS(UIPanel, trPopup)
 public:
  Maybe<Node> trPopup;  // the parent of screens; else they lie above everything

  virtual bool OnBack();  // the back key; false when nobody had a use for it

  void Created() override;
  void Started() override;
  void LateUpdate() override;

  static constexpr UpdateOrder updateOrder = UpdateOrder::Scene;
};
