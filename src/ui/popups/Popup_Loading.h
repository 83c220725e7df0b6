#pragma once
#include "engine/controls/Button.h"
#include "engine/elements/Label.h"
#include "ui/UIPopup.h"

// Tells that something takes a while. There is one at a time: GameManager::ShowLoading, SetLoadingProgress,
// HideLoading.
class Popup_Loading : public UIPopup {
  FIELDS(UIPopup, wheel, text, txtProgress, btCancel)
 public:
  void SetText(std::string_view key);
  void ShowProgress(float progress);  // 0 to 1
  void Reset();                       // without progress
  void ShowCancel(Component* owner, bool visible, std::function<void()> callback = {});

  void Created() override;

 private:
  Ref<Node> wheel;  // turns all the time
  Ref<Label> text, txtProgress;
  Ref<Button> btCancel;
};
