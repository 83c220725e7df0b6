#include "shell/login/Popup_UpdateRequired.h"

#include "platform/PlatformManager.h"
#include "shell/GameManager.h"
#include "shell/login/LoginTexts.h"

REGISTER(Popup_UpdateRequired)

void Popup_UpdateRequired::Refresh() {
  txtDesc->SetText(LoginTexts::UpdateRequired());
  btNo->node->Find<Label>("Label")->SetText(LoginTexts::UpdateUnavailable());
  btYes->node->Find<Label>("Label")->SetText(LoginTexts::MoveToStore());
  btNo->SetOnClick(this, [] { GameManager::Get().ShowAlert(LoginTexts::UpdateHelp()); });
  btYes->SetOnClick(this, [] {
    PlatformManager::OpenURL(PlatformManager::GetMarketURL(true));
    GameManager::Get().AppQuit();
  });
}
