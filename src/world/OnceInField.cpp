#include "world/OnceInField.h"

#include "engine/frame/Routine.h"
#include "engine/object/Node.h"
#include "net/Client.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/SceneLoader.h"
#include "units/MyPlayerUnit.h"
#include "world/Room.h"

namespace {

Routine Arrive(std::function<void()> arrived) {
  co_await Until{[] {
    return EdgeClient::Get().logined && Room::Get() && MyPlayerUnit::Get() && !SceneLoader::Get().IsLoading();
  }};
  arrived();
}

}  // namespace

void OnceInField(std::function<void()> arrived) { Always()->GetOrAdd<Component>()->Run(Arrive(std::move(arrived))); }
