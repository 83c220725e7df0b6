// What is said to the servers on the way into the field. What the edge server then says brings the next scene.
#include <algorithm>

#include "core/Config.h"
#include "core/Constants.h"
#include "core/Localization.h"
#include "core/Parse.h"
#include "data/GameData.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "engine/storage/PreferenceStore.h"
#include "net/Client.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "net/records/Servers.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"
#include "platform/SignIn.h"
#include "prefs/ChainOwner.h"
#include "prefs/GameSettings.h"
#include "shell/AfterLogin.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/Popup_SelectEdgeServer.h"
#include "shell/scenes/RoomScenes.h"
#include "shell/scenes/Scene_Base.h"

namespace {

constexpr double secondsToMerge = 0.5;

GameManager& Game() { return GameManager::Get(); }
WorldClient& World() { return WorldClient::Get(); }
EdgeClient& Edge() { return EdgeClient::Get(); }

// Both servers want to know the same about the player and the device.
template <class Login>
Login MakeLogin() {
  Login login;
  login.set_sns_id(Connections::Get().GetSNSID());
  login.set_sns_name(Connections::Get().GetSNSID());
  login.set_chain_id(Connections::Get().GetChainID());
  login.set_device_os(Utility::GetOS());
  login.set_device_id(PlatformManager::GetDeviceID());
  login.set_device_model(PlatformManager::GetDeviceModel());
  login.set_client_version(Utility::GetVersionInt(CurrentBundleVersion::version));
  login.set_language(GetLanguage());
  login.set_country(PlatformManager::GetCountry());
  return login;
}

auto FindServer(int id) {
  auto& known = Connections::Get().loginResult->edge_servers();
  auto found = std::ranges::find(known, id, &network::TEdgeServer::id);
  return found == known.end() ? nullptr : &*found;
}

void HandlePushToken(const std::string& token) {
  if (!World().logined) return;  // the login sends it
  network::UpdatePushToken message;
  message.set_device_os(Utility::GetOS());
  message.set_push_token(token);
  World().SendPacket(message);
}

const bool areFilled = platformHooks.handlePushToken.Fill(HandlePushToken) && loginEdge.Fill([](OwnedCall<bool> done) {
  Connections::Get().LoginEdgeServer(std::move(done));
});

}  // namespace

// --- The account

const std::string& Connections::GetSNSID() const {
  const std::string& fixed = Config::Get().snsID;
  return fixed.empty() ? accountID : fixed;
}

int Connections::GetChainID() const {
  const int fixed = Config::Get().isForTests ? Config::Get().chainID : -1;
  return fixed < 0 ? selectedChainID.Get() : fixed;
}

void Connections::HandleLoginResult(network::LoginResult result) {
  const bool isGuest = accountID.empty() || StoredLoginType() == LoginType::GUEST;  // others keep their provider's id
  if (isGuest && !result.sns_id().empty()) accountID = result.sns_id();
  UseSettingsOf(result.player().id());
  MyPlayer::Create(result);
  gameSettings.prevPlayerID.Set(MyPlayer::Get()->ID());
  PlatformManager::SetUser(MyPlayer::Get()->ID(), MyPlayer::Get()->Name());
  result.clear_player();
  result.clear_achievements();
  loginResult = std::make_shared<const network::LoginResult>(std::move(result));
  DestroyRoom();
  if (const std::string& token = PlatformManager::GetPushToken(); !token.empty()) HandlePushToken(token);
  PlatformManager::LoadIpCountry();
}

// --- The world server

void Connections::Login() {
  auto login = MakeLogin<network::Login>();
  login.set_asset_version(GameData::Get().GetInt("Version", 0));
  auto failed = [this](int status) {
    clientHooks.showFailure(status);
    if (awaited == Awaited::WorldReply && World().IsConnected()) MissReply();
  };
  World().SendPacket(nullptr, login, [](const network::LoginResult&) {}, {.failed = failed});  // see HandleEvent
}

void Connections::HandleLoginReply(const network::LoginResult& result) {
  switch (result.status()) {
    case StatusCode::LOW_VERSION:
      return Await(Awaited::AnUpdate);
    case StatusCode::SAME_IP_JOIN_BLOCKED:
    case StatusCode::GUEST_JOIN_BLOCKED:
    case StatusCode::IP_JOIN_BLOCKED:
      ForgetAccount();  // another one may be welcome; the guest's own stays for a better day
      ForgetLoginType();
  }
  if (!StatusCode::IsSuccess(result.status()) && GetSNSID().empty()) ForgetLoginType();  // nobody has this one yet
  if (!StatusCode::IsSuccess(result.status())) return Refuse(result.message(), "AlertLoginFailed");
  if (!World().IsConnected()) return;  // that line has ended since, and the login with it
  if (Utility::IsDebugMode()) Game().ShowToast("Login Succeed");
  tries = 0;
  World().logined = true;
  HandleLoginResult(result);
  if (Game().scene) Game().scene->LoggedIn(result);
  AfterLogin::Call();
  if (result.did_signup())
    MyPlayer::Get()->Public().agreed_terms_at() ? EnterEdgeServer() : Await(Awaited::Terms);
  else if (clientHooks.isLoginScene())
    Refuse(result.message(), "AlertLoginFailed");  // or the title would wait for ever
  else
    Await(Awaited::Farewell);  // this account is in no field any more
}

void Connections::ShowTerms() {
  Ref<UIPopup> policy = Game().ShowPopup("Popup_Policy:confirm");
  policy->onHide.Add(policy.Get(), [this] {
    if (awaited == Awaited::Terms) EnterEdgeServer();
  });
  shown = policy;
}

// --- The edge server

void Connections::EnterEdgeServer() {
  const int selected = int(Preferences().GetInt(Constants::Key::SELECTED_SERVER_ID, -1));
  if (FindServer(selected))
    return void(ConnectEdgeServer(selected, {}, {.tutorialMode = !IsTutorialEnded(), .force = true}));
  if (!clientHooks.isLoginScene()) return Await(Awaited::Farewell);
  if (MyPlayer::Get()->Name().empty()) PlatformManager::LogEvent("First_Login");
  Await(Awaited::Server);
}

// When the player has read why, the list comes: see Update.
void Connections::ShowServers() {
  tries = 0;
  Edge().CloseSilently();
  std::exchange(onLoginEdge, {})(false);
  if (!why.empty()) return void(shown = Game().ShowAlert(why));
  auto list = Game().ShowPopup<Popup_SelectEdgeServer>();
  list->refreshCancelable = list->cancelable = false;
  shown = list;
}

bool Connections::ConnectEdgeServer(int id, OwnedCall<bool> done, EdgeChange how) {
  if (!how.force && playState.map && playState.map->type != MapType::LOBBY) {
    Game().ShowAlert(L("AlertChangeServerOnlyInLobby"));
    return done(false), false;
  }
  if (!World().logined) return done(false), false;
  const std::string& fixed = Config::Get().fixEdgeHost;
  const network::TEdgeServer* server = FindServer(id);
  auto address = ParseAddress(!fixed.empty() ? fixed : server ? server->host() : "");
  if (!address) {
    done(false);
    const std::string why = L("AlertServerConnectFailed");
    awaited == Awaited::Nothing ? void(Game().ShowAlert(why)) : Await(Awaited::Server, why);
    return false;
  }
  std::exchange(onLoginEdge, std::move(done))(false);  // who waited for another server
  loginEdgeTutorialMode = how.tutorialMode;
  Preferences().SetInt(Constants::Key::SELECTED_SERVER_ID, id);
  Preferences().Flush();
  const bool isOther = Edge().IsConnected() && id != edgeServerID;
  if (isOther) Edge().SendPacket(network::Disconnected());
  Edge().SetReconnectHost(address->host, address->port);
  tries = 0;
  Await(isOther ? Awaited::OldServer : Awaited::EdgeLine);
  return true;
}

void Connections::LoginEdgeServer(OwnedCall<bool> callback, EdgeLogin how) {
  const double soon = Time().real + secondsToMerge;
  const bool mayWait = !callback && !how.showLoading && how.silent && !how.force;
  if (awaited != Awaited::Nothing || !Edge().IsConnected()) {
    // The field learns everything anew when the line is back, unless it has been asked already.
    silentLoginAt = awaited == Awaited::EdgeReply || awaited == Awaited::Field ? soon : 0;
    callback(false);
    constexpr Awaited ends[] = {Awaited::SignIn, Awaited::Farewell, Awaited::AnUpdate};
    const bool isOver = clientHooks.isLoginScene() || std::ranges::count(ends, awaited) > 0;
    if (!how.silent && !Edge().IsConnected() && !isOver) Await(Awaited::Farewell);
  } else if (mayWait) {
    silentLoginAt = soon;
  } else {
    SendEdgeLogin(callback, how);
  }
}

void Connections::EnterField() { SendEdgeLogin({}, {.showLoading = !clientHooks.isLoginScene(), .silent = false}); }

void Connections::SendEdgeLogin(const OwnedCall<bool>& callback, EdgeLogin how) {
  silentLoginAt = 0;
  auto login = MakeLogin<network::LoginEdge>();
  login.set_silent(how.silent);
  if (std::exchange(loginEdgeTutorialMode, false)) login.set_tutorial(true);
  auto reply = [this, callback](const network::LoginEdge::Result& result) {
    callback(StatusCode::IsSuccess(result.status()));
    HandleEdgeLogin(result);
  };
  auto failed = [this, callback](int status) {
    clientHooks.showFailure(status);
    edgeServerID = 0;
    loginEdgeResult = nullptr;
    callback(false);
    if (awaited == Awaited::EdgeReply && Edge().IsConnected()) MissReply();
  };
  Edge().SendPacket(nullptr, login, reply, {.failed = failed, .withLoading = how.showLoading});
}

void Connections::HandleEdgeLogin(const network::LoginEdge::Result& result) {
  edgeServerID = result.server_id();
  loginEdgeResult = std::make_shared<const network::LoginEdge::Result>(result);
  if (result.status() == StatusCode::LOGIN_EXPIRED)  // no other server knows better
    return Await(Awaited::Farewell, result.message().empty() ? L("AlertLoginFailed") : result.message());
  if (!StatusCode::IsSuccess(result.status()) && GetSNSID().empty()) ForgetLoginType();  // nobody has this one yet
  if (!StatusCode::IsSuccess(result.status())) return Refuse(result.message(), "AlertServerConnectFailed");
  Edge().logined = true;
  if (awaited == Awaited::EdgeReply) {
    Await(clientHooks.isLoginScene() ? Awaited::Field : Awaited::Nothing);  // where nothing else can be done
    std::exchange(onLoginEdge, {})(true);
  }
  if (Utility::IsDebugMode()) Game().ShowToast("Edge Login Succeed");
  gameEvents.DispatchEvent(GameEventType::EDGE_SERVER_LOGINED);
}
