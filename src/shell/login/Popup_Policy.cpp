#include "shell/login/Popup_Policy.h"

#include "core/Localization.h"
#include "net/messages/account.pb.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"

REGISTER(Popup_Policy)

void Popup_Policy::Initialize(bool isToConfirm) {
  needConfirm = isToConfirm;
  cancelable = !needConfirm;
  for (CustomToggle* toggle : {toggleTerms.Get(), togglePrivacy.Get()}) {
    toggle->SetIsOnWithoutNotify(!needConfirm);
    toggle->node->touchable = needConfirm;
  }
  OnToggleTermsNPrivacy();
}

void Popup_Policy::OnToggleTermsNPrivacy() { btConfirm->SetInteractable(toggleTerms->IsOn() && togglePrivacy->IsOn()); }

void Popup_Policy::OnLinkTerms() { PlatformManager::OpenURL(L("TermsURL")); }
void Popup_Policy::OnLinkPrivacy() { PlatformManager::OpenURL(L("PrivacyURL")); }

void Popup_Policy::OnOK() {
  PlayClick();
  if (!needConfirm) return Hide();
  Ask(this, network::AgreeTerms(), [this](auto&) { Hide(); });
}
