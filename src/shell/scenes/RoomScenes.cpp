#include "shell/scenes/RoomScenes.h"

#include "core/EventBus.h"
#include "net/Client.h"
#include "net/messages/rooms.pb.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/SceneLoader.h"

void HandleJoinedRoom(const network::JoinRoom::Result& joined) {
  roomHooks.begin(joined);
  SceneLoader::Get().LoadScene(SceneLoader::lobby, {}, true);
  gameEvents.DispatchEvent(GameEventType::MY_ROOM_UPDATED);
}

void DestroyRoom() {
  roomHooks.end();
  gameEvents.DispatchEvent(GameEventType::MY_ROOM_UPDATED);
}

void DestroyMyPlayer() {
  DestroyRoom();
  MyPlayer::Destroy();
}

void LeaveRoom() { EdgeClient::Get().SendPacket(nullptr, network::LeaveRoom(), {}, {.withLoading = true}); }
