#include "world/OnceInField.h"

#include "engine/frame/Routine.h"
#include "net/Client.h"
#include "platform/PlatformManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/SceneLoader.h"
#include "units/MyPlayerUnit.h"
#include "world/Room.h"

static Routine Arrive(std::function<void()> arrived) {
  co_await Until{[] {
    return EdgeClient::Get().logined && Room::Get() && MyPlayerUnit::Get() && !SceneLoader::Get().IsLoading();
  }};
  arrived();
}

void OnceInField(std::function<void()> arrived) { PlatformManager::Get().Run(Arrive(std::move(arrived))); }
