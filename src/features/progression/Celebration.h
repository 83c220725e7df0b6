#pragma once
#include "shell/GameManager.h"

// Tells of something in the middle of the field, and goes by itself. Touches pass through it, so that no hunt waits.
// Several at a time take turns.
class Celebration : public UIPopup {
  FIELDS(UIPopup, goNotice)
 public:
  void Created() override {
    UIPopup::Created();
    goNotice->SetActive(false);
  }
  void Update() override {
    const bool hasTurn = GameManager::Get().GetPopup<Celebration>().Get() == this;
    if (!hasTurn || std::exchange(hasBegun, true)) return;
    goNotice->SetActive(true);
    Celebrate();
  }

 protected:
  virtual void Celebrate() = 0;  // it shows now

  Ref<Node> goNotice;

 private:
  bool hasBegun = false;
};
