#include "engine/input/PushInput.h"
#include "game/tour/Tour.h"
#include "shell/GameManager.h"
#include "shell/QuickMove.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

// A player hunts: by hand, by itself, with skills, until the boss has won.

namespace {

constexpr int reedBank = 10101, blossomPath = 10102;

Routine GoTo(int mapID) {
  GameManager::Get().JoinField(mapID, "");
  co_await Until{[mapID] {
    GameContainer* field = GameContainer::Get();
    return field && field->resMap && field->resMap->id == mapID && field->mapRoot && MyPlayerUnit::Get();
  }};
  co_await Sees("Map/MapName");
}

}  // namespace

STATION(50, Hunt) {
  co_await GoTo(reedBank);
  co_await TakePicture("hunt-begin");
  for (int i = 0; i < 6; i++) {
    co_await Seconds(1.5);
    co_await TakePicture("hunt");
  }
}

STATION(51, Skills) {
  for (const char* skill : {"Skill1", "Skill2", "Skill3"}) {
    co_await TapOn(skill);
    co_await TakePicture("skill");
  }
}

STATION(52, Boss) {
  co_await GoTo(blossomPath);
  for (int i = 0; i < 8; i++) {
    co_await Seconds(3);
    co_await TakePicture("boss");
  }
}
