#include "shell/login/Popup_DeleteAccount.h"

#include "core/Constants.h"
#include "core/Localization.h"
#include "data/packs/AssetBundleManager.h"
#include "engine/frame/Routine.h"
#include "engine/input/ScreenChange.h"
#include "engine/storage/PreferenceStore.h"
#include "net/messages/account.pb.h"
#include "platform/SignIn.h"
#include "prefs/GamePrefs.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/SceneLoader.h"

REGISTER(Popup_DeleteAccount)

void Popup_DeleteAccount::Started() {
  UIPopup::Started();
  if (MyPlayer::Get()) name = MyPlayer::Get()->Name();
  input->placeholder->Get<Label>()->SetLiteralText(name);
}

void Popup_DeleteAccount::Refresh() {
  panelInput->SetActive(!isConfirm);
  txtDesc->SetText(isConfirm ? "Popup_DeleteAccount_Confirm" : "Popup_DeleteAccount_Desc");
}

void Popup_DeleteAccount::OnOK() {
  if (input->Value() != name) {
    GameManager::Get().ShowToast(L("Popup_DeleteAccount_Alert"));
  } else if (!isConfirm) {
    isConfirm = true;
    MeansAnother(node);  // a second tap is no consent
    Refresh();
  } else {
    Ask(this, network::DeletePlayer(), [](auto&) { ForgetPlayer(); }, {.outlives = true});
  }
}

// Only how to sign in stays, and what the device has downloaded.
void Popup_DeleteAccount::ForgetPlayer() {
  Connections::Get().Await(Awaited::SignIn);
  if (StoredLoginType() == LoginType::GUEST) ForgetGuest();  // that character is gone
  auto loginType = Preferences().GetInt(Constants::Key::LOGIN_TYPE, -1);
  Preferences().DeleteAll(AssetBundleRef::hashKey);
  Preferences().SetInt(Constants::Key::LOGIN_TYPE, loginType);
  Preferences().Flush();
  GamePrefs<>::ClearAll();
  GameManager::Get().ShowToast(L("Popup_DeleteAccount_Goodbye"));
  After(&SceneLoader::Get(), 1, [] { SceneLoader::Get().GoToLogin(); });
}
