#include "shell/scenes/Scene_Base.h"

#include "core/Config.h"
#include "core/Localization.h"
#include "core/TownMap.h"
#include "data/ResourceMap.h"
#include "engine/base/Log.h"
#include "engine/frame/Routine.h"
#include "engine/input/Input.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "shell/PlayState.h"
#include "shell/scenes/PushHandlers.h"
#include "shell/scenes/SceneLoader.h"

REGISTER(Scene_Base)

Scene_Base::Servers Scene_Base::servers;

namespace {

constexpr double reconnectSeconds = 5;
constexpr int lobbyMode = 1;

GameManager& Game() { return GameManager::Get(); }
WorldClient& World() { return WorldClient::Get(); }
EdgeClient& Edge() { return EdgeClient::Get(); }

// For developers; "" for other events.
std::string_view ConnectionNews(GameEventType type) {
  using enum GameEventType;
  bool isOne = type == SOCKET_CONNECTED || type == SOCKET_DISCONNECTED || type == SOCKET_CONNECT_FAILED ||
               type == EDGE_SOCKET_CONNECTED || type == EDGE_SOCKET_DISCONNECTED || type == EDGE_SOCKET_CONNECT_FAILED;
  return isOne ? NameOf(type) : "";
}

}  // namespace

// --- The frame

void Scene_Base::Created() {
  UIPanel::Created();
  Game().HandleSceneAwake(*this);
}

void Scene_Base::Started() {
  Game().HandleSceneStart();
  startAt = worldClock.Date();
  servers.nextReconnectAt = Time().real + reconnectSeconds;
  // What has waited is for the whole scene, and by the next frame all of it has started.
  AfterFrames(this, 1, [] {
    World().ProcessGatheredPackets();
    Edge().ProcessGatheredPackets();
  });
  network::TrackScene scene;
  scene.set_name(node->name);
  if (World().IsConnected()) World().SendPacket(scene);
  if (Edge().IsConnected()) Edge().SendPacket(scene);
  UIPanel::Started();
}

void Scene_Base::Update() {
  World().Update();
  Edge().Update();
  // The connection may have ended behind the advert.
  if (adCallback && World().logined && --adCallbackCountdown <= 0) std::exchange(adCallback, {})();
  if (servers.silentLoginAt > 0 && servers.silentLoginAt < Time().real) LoginEdgeServer({.forced = true});
}

void Scene_Base::LateUpdate() {
  World().LateUpdate();
  Edge().LateUpdate();
  if (KeyWentDown(Key::Back)) OnBack();
  Reconnect();
}

bool Scene_Base::OnBack() { return Game().BackPopup(); }

void Scene_Base::Vibrate() {
  if (Game().vibration.Get()) PlatformManager::Vibrate();
}

void Scene_Base::SetADCallback(OwnedCall<> callback) {
  constexpr int frames = 3;
  std::exchange(adCallback, std::move(callback))();
  adCallbackCountdown = frames;
}

// --- Events

void Scene_Base::HandleEvent(const GameEvent& event) {
  if (std::string_view name = ConnectionNews(event.type); !name.empty() && Utility::IsDebugMode())
    Game().ShowToast(name);
  switch (event.type) {
    case GameEventType::SOCKET_CONNECTED:
      return WorldConnected();
    case GameEventType::SOCKET_DISCONNECTED:
      return WorldDisconnected();
    case GameEventType::SOCKET_CONNECT_FAILED:
      return WorldConnectFailed();
    case GameEventType::EDGE_SOCKET_CONNECTED:
      return EdgeConnected();
    case GameEventType::EDGE_SOCKET_DISCONNECTED:
      return EdgeDisconnected();
    case GameEventType::EDGE_SOCKET_CONNECT_FAILED:
      return EdgeConnectFailed();
    case GameEventType::SOCKET_GOT_PACKET:
      if (auto* packet = event.args[0].As<network::Packet>()) HandlePacket(*packet);
      return;
    default:
      return;
  }
}

void Scene_Base::HandlePacket(const network::Packet& packet) {
  if (packet.type() == network::Packet::LoginResult) {
    HandleLoginResult(Utility::Get<network::LoginResult>(packet));
  } else {
    PushHandlers::Handle(packet);
  }
}

// --- Lost connections. The world server comes back first: the edge server knows only whom it knows.

void Scene_Base::WorldConnected() { Login(); }

void Scene_Base::WorldDisconnected() {
  bool isFinal = World().IsDisconnected();
  servers.worldLogined = false;
  Edge().CloseSilently();
  if (isFinal) return ShowAlertAndLogin(L("AlertServerDisconnected"));
  Game().ShowLoading("AlertServerDisconnected");
  World().Reconnect();
}

void Scene_Base::WorldConnectFailed() {
  servers.worldLogined = false;
  if (--servers.worldRetries <= 0) {
    Edge().CloseSilently();
    return ShowAlertAndLogin(L("AlertLoginFailed"));
  }
  LogInfo("Reconnect to World Server... {}", servers.worldRetries);
  After(this, 1, [] { World().Reconnect(); });
}

void Scene_Base::EdgeConnected() {
  auto login = [this] { LoginEdgeServer({.withLoading = !clientHooks.isLoginScene(), .silent = false}); };
  double blocked = servers.edgeBlockedUntil - Time().real;
  if (blocked <= 0) return login();
  Game().ShowLoading("AlertServerConnecting");
  After(this, blocked, login);
}

void Scene_Base::EdgeDisconnected() {
  if (Edge().IsDisconnected()) return ShowAlertAndLogin(L("AlertServerDisconnected"));
  bool isChanging = servers.edgeBlockedUntil > Time().real;
  Game().ShowLoading(isChanging ? "AlertServerConnecting" : "AlertServerDisconnected");
  Edge().Reconnect();
}

void Scene_Base::EdgeConnectFailed() {
  if (!World().IsConnected()) return;
  if (--servers.edgeRetries < 1) {
    Game().HideLoading();
    std::exchange(servers.onLoginEdge, {})(false);
    return EdgeUnreachable();
  }
  LogInfo("Reconnect to Edge Server... {}", servers.edgeRetries);
  After(this, 1, [] { Edge().Reconnect(); });
}

void Scene_Base::EdgeUnreachable() {
  ForgetEdgeServer();
  ShowAlertAndLogin(L("AlertServerConnectFailed"));
}

void Scene_Base::ShowAlertAndLogin(std::string_view text) {
  static Ref<Popup_Alert> last;  // one failure brings others with it
  Game().HideLoading();
  if (last && last->IsOpen()) return;
  last =
      Game().ShowAlert(nullptr, AlertType::OK, text, [](int) { SceneLoader::Get().GoScene(SceneLoader::login, true); });
}

// For what none of the events above has brought back, such as after an alert that was in the way.
void Scene_Base::Reconnect() {
  if (!Game().loginResult) return;  // nobody has been there yet
  bool isWhole = World().IsConnected() && Edge().IsConnected();
  bool waits = Game().IsLoading() || Game().GetPopup<Popup_Alert>() || Game().GetPopup("Popup_OfflineChange") ||
               servers.edgeBlockedUntil > Time().real;
  if (isWhole || waits) servers.nextReconnectAt = Time().real + reconnectSeconds;
  if (Time().real < servers.nextReconnectAt) return;
  servers.nextReconnectAt = Time().real + reconnectSeconds;
  if (World().IsConnected()) {
    LogInfo("Reconnect to Edge Server... {}", servers.edgeRetries);
    Edge().Reconnect();
  } else {
    LogInfo("Reconnect to World Server... {}", servers.worldRetries);
    Edge().CloseSilently();
    World().Reconnect();
  }
}

// --- Small requests

void Scene_Base::FollowFriend(int64_t playerID, bool withLoading) {
  network::FollowFriend request;
  request.set_player_id(playerID);
  Ask(this, request, {}, {.withLoading = withLoading, .server = Edge()});
}

void Scene_Base::QuitJoinLobby() {
  if (std::exchange(joinLobby, true) || !playState.map || playState.map->id == townMapID) return;
  network::JoinRoom request;
  request.set_map_id(townMapID);
  request.set_mode(lobbyMode);
  Edge().SendPacket(request);
}
