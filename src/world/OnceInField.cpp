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

static Routine ComeBack(std::function<void()> arrived) {
  GameManager::Get().ShowLoading();  // nothing is tapped again meanwhile
  co_await Until{[since = Utility::GetSystemTime()] {
    return EdgeClient::Get().IsConnected() && EdgeClient::Get().HeardAt() > since && IsInField();
  }};
  GameManager::Get().HideLoading();
  arrived();
}

void OnceInField(std::function<void()> arrived) { PlatformManager::Get().Run(Arrive(std::move(arrived))); }
void OnceBackInField(std::function<void()> arrived) { PlatformManager::Get().Run(ComeBack(std::move(arrived))); }
