#include "world/OnceInField.h"

#include "engine/frame/Routine.h"
#include "net/Client.h"
#include "platform/PlatformManager.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/SceneLoader.h"
#include "units/MyPlayerUnit.h"
#include "world/Room.h"

static bool IsInField() {
  return EdgeClient::Get().logined && Room::Get() && MyPlayerUnit::Get() && !SceneLoader::Get().IsLoading();
}

static Routine Arrive(std::function<void()> arrived) {
  co_await Until{IsInField};
  arrived();
}

static bool IsHeard(const Client& server, double since) { return server.IsConnected() && server.HeardAt() > since; }

static Routine ComeBack(std::function<void()> arrived) {
  const double since = Utility::GetSystemTime();
  GameManager::Get().ShowLoading();  // nothing is tapped again meanwhile
  co_await Until{[since] { return IsHeard(EdgeClient::Get(), since) || !EdgeClient::Get().IsConnected(); }};
  GameManager::Get().HideLoading();  // whoever takes a lost line up again says so, or why that can't be
  const bool isLost = !EdgeClient::Get().IsConnected();  // and the other one with it, maybe unnoticed so far
  co_await Until{[=] {
    return IsHeard(EdgeClient::Get(), since) && (!isLost || IsHeard(WorldClient::Get(), since)) && IsInField();
  }};
  arrived();
}

void OnceInField(std::function<void()> arrived) { PlatformManager::Get().Run(Arrive(std::move(arrived))); }
void OnceBackInField(std::function<void()> arrived) { PlatformManager::Get().Run(ComeBack(std::move(arrived))); }
