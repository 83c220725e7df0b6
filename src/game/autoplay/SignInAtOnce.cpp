/*
 * Signs a player in without the login scene, and takes down what a session holds of the player.
 * SignInAtOnce sets account and server before it waits for the world line; StartAgain runs
 * SignOutAtOnce and then signs in with the stored account.
 */
#include "game/autoplay/SignInAtOnce.h"

#include "core/Config.h"
#include "core/Constants.h"
#include "engine/stage/Stage.h"
#include "engine/storage/PreferenceStore.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/records/Servers.h"
#include "platform/AdManager.h"
#include "platform/SignIn.h"
#include "server/LocalServers.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/RoomScenes.h"
#include "shell/scenes/SceneLoader.h"
#include "shell/scenes/Scene_Base.h"

namespace {

class Scene_SignIn : public Scene_Base {
  FIELDS(Scene_Base)
  void LoggedIn(const network::LoginResult&) override {
    // Without a stored type the account is kept as a guest's, which is also where StartAgain looks
    // for it.
    const LoginType stored = StoredLoginType();
    StoreAccount(stored == LoginType::NONE ? LoginType::GUEST : stored, Connections::Get().accountID);
  }
};

}  // namespace

void SignInAtOnce(const std::string& login) {
  AdManager::Initialize();
  selectedChainID.Set(1);
  Connections::Get().accountID = login;
  Preferences().SetInt(Constants::Key::SELECTED_SERVER_ID, edgeServerID);
  SceneCanvas()->Add("Scene_SignIn")->Add<Scene_SignIn>();
  auto address = ParseAddress(Constants::SERVER_HOST()).value();
  WorldClient::Get().SetReconnectHost(address.host, address.port);
  Connections::Get().Await(Awaited::WorldLine);
}

void StartAgain() {
  // Comes first, so that the account read below is what the device keeps and nothing left in
  // memory.
  SignOutAtOnce();
  const LoginType stored = StoredLoginType();
  SignInAtOnce(StoredAccount(stored == LoginType::NONE ? LoginType::GUEST : stored));
}

void SignOutAtOnce() {
  Connections::Get().Await(Awaited::SignIn);
  SceneLoader::Get().Stop();
  ResetScene();
  DestroyMyPlayer();
  Connections::Get().loginResult = nullptr;
  playState = {};
}
