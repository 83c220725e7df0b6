// From a connection to the world server to a place in the field: the world login, the terms, the choice of an edge
// server, the login there. What the edge server then says brings the next scene.
#include <algorithm>

#include "core/Config.h"
#include "core/Constants.h"
#include "core/Localization.h"
#include "core/Parse.h"
#include "data/GameData.h"
#include "data/ResourceMap.h"
#include "engine/base/Log.h"
#include "engine/storage/PreferenceStore.h"
#include "net/Client.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "net/records/Servers.h"
#include "platform/PlatformManager.h"
#include "platform/SignIn.h"
#include "shell/GameManager.h"
#include "shell/PlayState.h"
#include "shell/login/Popup_Policy.h"
#include "shell/login/Popup_SelectEdgeServer.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/SceneLoader.h"

namespace {

constexpr int retries = 20;
constexpr double secondsBetweenServers = 3, secondsToMerge = 0.5;

GameManager& Game() { return GameManager::Get(); }
WorldClient& World() { return WorldClient::Get(); }
EdgeClient& Edge() { return EdgeClient::Get(); }

// Both servers want to know the same about the player and the device.
template <class Login>
Login MakeLogin() {
  Login login;
  login.set_sns_id(Game().GetSNSID());
  login.set_sns_name(Game().GetSNSID());
  login.set_chain_id(Game().GetChainID());
  login.set_device_os("android");
  login.set_device_id(PlatformManager::GetDeviceID());
  login.set_device_model(PlatformManager::GetDeviceModel());
  login.set_client_version(Utility::GetVersionInt(CurrentBundleVersion::version));
  login.set_language(GetLanguage());
  login.set_country(PlatformManager::GetCountry());
  return login;
}

void CloseConnections() {
  World().CloseSilently();
  Edge().CloseSilently();
}

}  // namespace

// --- The world server

void Scene_Base::Login() {
  auto login = MakeLogin<network::Login>();
  login.set_asset_version(GameData::Get().GetInt("Version", 0));
  World().SendPacket(this, login, [](const network::LoginResult&) { servers.worldRetries = retries; },
                     {.failed = [](int) { World().Close(); }});  // and it comes back
}

void Scene_Base::HandleLoginResult(const network::LoginResult& result) {
  servers.worldLogined = StatusCode::IsSuccess(result.status());
  if (!servers.worldLogined) return HandleRefusal(result.status(), result.message());
  if (Utility::IsDebugMode()) Game().ShowToast("Login Succeed");
  World().logined = true;
  Game().HandleLoginResult(result);
  LoggedIn(result);
  if (!result.did_signup()) return;
  if (MyPlayer::Get()->Public().agreed_terms_at()) return EnterEdgeServer();
  auto policy = Game().ShowPopup<Popup_Policy>();
  policy->Initialize(true);
  policy->onHide.Add(this, [this] { EnterEdgeServer(); });
}

void Scene_Base::HandleRefusal(int status, const std::string& message) {
  CloseConnections();
  Game().HideLoading();
  switch (status) {
    case StatusCode::LOW_VERSION:
      Game().ShowPopup("Popup_UpdateRequired");
      return;
    case StatusCode::SAME_IP_JOIN_BLOCKED:
    case StatusCode::GUEST_JOIN_BLOCKED:
    case StatusCode::IP_JOIN_BLOCKED:
      if (Game().GetSNSID() == StoredAccount(LoginType::GUEST)) ForgetGuest();
      ForgetLoginType();  // another account may be welcome
  }
  ShowAlertAndLogin(message.empty() ? L("AlertLoginFailed") : message);
}

// --- The edge server

void Scene_Base::ForgetEdgeServer() {
  Preferences().Delete(Constants::Key::SELECTED_SERVER_ID);
  Preferences().Flush();
}

void Scene_Base::EnterEdgeServer() {
  auto& known = Game().loginResult->edge_servers();
  auto selected = Preferences().GetInt(Constants::Key::SELECTED_SERVER_ID, -1);
  if (std::ranges::find(known, selected, &network::TEdgeServer::id) == known.end()) return ChooseEdgeServer();
  ConnectEdgeServer(int(selected), true);
}

void Scene_Base::ChooseEdgeServer() { SceneLoader::Get().GoScene(SceneLoader::login, true); }

bool Scene_Base::ConnectEdgeServer(int id, bool forced, OwnedCall<bool> done) {
  auto refuse = [&] {
    done(false);
    return false;
  };
  if (!forced && playState.map && playState.map->type != MapType::LOBBY) {
    Game().ShowAlert(L("AlertChangeServerOnlyInLobby"));
    return refuse();
  }
  auto& known = Game().loginResult->edge_servers();
  auto server = std::ranges::find(known, id, &network::TEdgeServer::id);
  const std::string& fixed = Config::Get().fixEdgeHost;
  auto address = ParseAddress(!fixed.empty() ? fixed : server != known.end() ? server->host() : "");
  if (!address) return refuse();

  std::exchange(servers.onLoginEdge, std::move(done))(false);  // who waited for another server
  servers.isTutorial = !IsTutorialEnded();
  Preferences().SetInt(Constants::Key::SELECTED_SERVER_ID, id);
  Preferences().Flush();
  if (Edge().IsConnected() && id != Game().edgeServerID) {
    // The old one ends the connection, which then comes back to the new one.
    servers.edgeBlockedUntil = Time().real + secondsBetweenServers;
    Edge().SendPacket(network::Disconnected());
    Edge().SetReconnectHost(address->host, address->port);
  } else {
    Edge().Connect(address->host, address->port);
  }
  return true;
}

void Scene_Base::LoginEdgeServer(EdgeLogin how) {
  // A connection that comes back signs in by itself, and then the field learns everything anew.
  if (!Edge().IsConnected() || !servers.worldLogined) {
    servers.silentLoginAt = 0;
    how.done(false);
  } else if (how.done || how.withLoading || !how.silent || how.forced || servers.isTutorial) {
    SendEdgeLogin(std::move(how));
  } else {
    servers.silentLoginAt = Time().real + secondsToMerge;
  }
}

void Scene_Base::SendEdgeLogin(EdgeLogin how) {
  servers.silentLoginAt = 0;
  auto login = MakeLogin<network::LoginEdge>();
  login.set_silent(how.silent);
  if (std::exchange(servers.isTutorial, false)) login.set_tutorial(true);
  auto end = [done = how.done](const network::LoginEdge::Result& result) {
    done(StatusCode::IsSuccess(result.status()));
    HandleEdgeLogin(result);
  };
  auto fail = [end, done = how.done](int status) {
    if (Edge().logined) {  // only the reply is missing, and the player stays in the field
      clientHooks.showFailure(status);
      return done(false);
    }
    network::LoginEdge::Result nothing;
    nothing.set_status(status);
    end(nothing);
  };
  Edge().SendPacket(this, login, end, {.failed = fail, .withLoading = how.withLoading});
}

void Scene_Base::HandleEdgeLogin(const network::LoginEdge::Result& result) {
  bool worked = StatusCode::IsSuccess(result.status());
  std::exchange(servers.onLoginEdge, {})(worked);
  if (worked) {
    Game().edgeServerID = result.server_id();
    Edge().logined = true;
    servers.edgeRetries = retries;
    if (Utility::IsDebugMode()) Game().ShowToast("Edge Login Succeed");
    gameEvents.DispatchEvent(GameEventType::EDGE_SERVER_LOGINED);
  } else if (Edge().IsConnected()) {  // else it comes back by itself
    Edge().CloseSilently();
    Game().HideLoading();
    std::string message = result.message().empty() ? L("AlertServerConnectFailed") : result.message();
    Game().ShowAlert(nullptr, AlertType::OK, message, [](int) { Game().ShowPopup<Popup_SelectEdgeServer>()->Force(); });
  }
}
