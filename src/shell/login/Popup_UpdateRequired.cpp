#include "engine/controls/Button.h"
#include "engine/elements/Label.h"
#include "platform/PlatformManager.h"
#include "shell/GameManager.h"
#include "shell/login/LoginTexts.h"
#include "ui/UIPopup.h"

// The client is too old for the servers. There is no way back into the game.
class Popup_UpdateRequired : public UIPopup {
  FIELDS(UIPopup, txtDesc, btNo, btYes)
 public:
  void Refresh() override {
    txtDesc->SetText(LoginTexts::UpdateRequired());
    btNo->node->Find<Label>("Label")->SetText(LoginTexts::UpdateUnavailable());
    btYes->node->Find<Label>("Label")->SetText(LoginTexts::MoveToStore());
    btNo->SetOnClick(this, [] { GameManager::Get().ShowAlert(LoginTexts::UpdateHelp()); });
    btYes->SetOnClick(this, [] {
      PlatformManager::OpenURL(PlatformManager::GetMarketURL(true));
      GameManager::Get().AppQuit();
    });
  }

 private:
  Ref<Label> txtDesc;
  Ref<Button> btNo, btYes;
};
REGISTER(Popup_UpdateRequired)
