#pragma once
#include "engine/controls/Button.h"
#include "engine/elements/Label.h"
#include "ui/UIPopup.h"

// The client is too old for the servers. There is no way back into the game.
class Popup_UpdateRequired : public UIPopup {
  FIELDS(UIPopup, txtDesc, btNo, btYes)
 public:
  void Refresh() override;

 private:
  Ref<Label> txtDesc;
  Ref<Button> btNo, btYes;
};
