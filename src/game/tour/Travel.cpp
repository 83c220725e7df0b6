#include "game/tour/Travel.h"

#include "game/tour/Tour.h"
#include "shell/GameManager.h"
#include "shell/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

Routine GoTo(int mapID) {
  co_await Sees("Map/MapName");
  Ref<MyPlayerUnit> before = MyPlayerUnit::Get();
  GameManager::Get().JoinField(mapID, "");
  co_await WaitFor("the end of the map", [before] { return !before; });
  co_await ArrivesIn(mapID);
}

Routine ArrivesIn(int mapID) {
  co_await WaitFor("map " + std::to_string(mapID), [mapID] {
    bool isThere = playState.map && playState.map->id == mapID && MyPlayerUnit::Get();
    return isThere && !QuickMove::IsLoading() && !GameContainer::Get()->IsLoadingMap();
  });
  co_await Sees("Map/MapName");
}
