#pragma once
#include "engine/frame/Routine.h"
#include "shell/GameManager.h"

// Tells of something in the middle of the field, and goes by itself. Touches pass through it, so that no hunt waits.
// Several at a time take turns.
class Celebration : public UIPopup {
  FIELDS(UIPopup, goNotice)
 public:
  void Started() override {
    UIPopup::Started();
    Run(TakeTurn());
  }

 protected:
  virtual void Celebrate() = 0;  // it shows now

  Ref<Node> goNotice;

 private:
  Routine TakeTurn() {
    goNotice->SetActive(false);
    co_await Until{[this] { return GameManager::Get().GetPopup<Celebration>().Get() == this; }};
    goNotice->SetActive(true);
    Celebrate();
  }
};
