#include "game/autoplay/SignInAtOnce.h"

#include "core/Config.h"
#include "engine/stage/Stage.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/records/Servers.h"
#include "platform/AdManager.h"
#include "platform/SignIn.h"
#include "shell/GameManager.h"
#include "shell/PlayState.h"
#include "shell/player/MyPlayer.h"

namespace {

class Scene_SignIn : public Scene_Base {
  FIELDS(Scene_Base)
  void LoggedIn(const network::LoginResult&) override { StoreAccount(LoginType::GUEST, GameManager::Get().accountID); }
  void ChooseEdgeServer() override { ConnectEdgeServer(GameManager::Get().loginResult->edge_servers(0).id(), true); }
};

}  // namespace

void SignInAtOnce(const std::string& login) {
  AdManager::Initialize();
  selectedChainID.Set(1);
  GameManager::Get().accountID = login;
  SceneCanvas()->Add("Scene_SignIn")->Add<Scene_SignIn>();
  auto address = ParseAddress(Config::Get().ServerHost()).value();
  WorldClient::Get().Connect(address.host, address.port);
}

void SignOutAtOnce() {
  WorldClient::Get().CloseSilently();
  EdgeClient::Get().CloseSilently();
  ResetScene();
  GameManager::Get().DestroyRoom();
  GameManager::Get().loginResult = nullptr;
  MyPlayer::Destroy();
  playState = {};
}
