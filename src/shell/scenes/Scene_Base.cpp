#include "shell/scenes/Scene_Base.h"

#include <algorithm>

#include "core/Config.h"
#include "core/TownMap.h"
#include "engine/frame/Routine.h"
#include "engine/input/Input.h"
#include "net/Client.h"
#include "net/PushHandlers.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"
#include "prefs/GameSettings.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/RoomScenes.h"

REGISTER(Scene_Base)

namespace {

constexpr int lobbyMode = 1;

const bool isFilled = platformHooks.giveReward.Fill([](std::function<void()> give) {
  Ref<Scene_Base> scene = GameManager::Get().scene;
  scene ? scene->SetADCallback({nullptr, std::move(give)}) : give();
});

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
  Game().HandleSceneAwake(this, trPopup.Get());
}

void Scene_Base::Started() {
  Game().HandleSceneStart();
  startAt = worldClock.ServerDateTime();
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
}

void Scene_Base::LateUpdate() {
  World().LateUpdate();
  Edge().LateUpdate();
  if (KeyWentDown(Key::Back)) OnBack();
  Connections::Get().Update();
}

bool Scene_Base::OnBack() { return Game().BackPopup(); }

void Scene_Base::Vibrate() {
  if (gameSettings.vibration.Get()) PlatformManager::Vibrate();
}

void Scene_Base::SetADCallback(OwnedCall<> callback) {
  constexpr int frames = 3;
  std::exchange(adCallback, std::move(callback))();
  adCallbackCountdown = frames;
}

// --- Events

// Before the player has signed in there is nobody to win or own anything.
static bool IsForAnybody(const network::Packet& push) {
  using network::Packet;
  constexpr int notices[] = {Packet::Alert, Packet::SendCenterLabel, Packet::ShowToast, Packet::ShowCenterToast};
  return std::ranges::count(notices, push.type()) > 0;
}

void Scene_Base::HandleEvent(const GameEvent& event) {
  if (std::string_view name = ConnectionNews(event.type); !name.empty() && Utility::IsDebugMode())
    Game().ShowToast(name);
  if (event.type != GameEventType::SOCKET_GOT_PACKET) return;
  auto* packet = event.args[0].As<network::Packet>();
  if (packet && (MyPlayer::Get() || IsForAnybody(*packet))) PushHandlers::Handle(*packet);
}

// --- Small requests

void Scene_Base::FollowFriend(int64_t playerID, bool withLoading) {
  network::FollowFriend request;
  request.set_player_id(playerID);
  Ask(this, request, {}, {.withLoading = withLoading, .server = Edge()});
}

void Scene_Base::QuitJoinLobby() {
  if (std::exchange(joinLobby, true) || roomHooks.mapID() == MapIDs::LOBBY) return;
  network::JoinRoom request;
  request.set_map_id(MapIDs::LOBBY);
  request.set_mode(lobbyMode);
  Edge().SendPacket(request);
}
