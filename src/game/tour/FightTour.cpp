#include "engine/frame/Time.h"
#include "game/tour/Tour.h"
#include "shell/GameManager.h"
#include "shell/QuickMove.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

// A player hunts by itself and with skills, goes where it is too dangerous, and comes back.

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
  for (int i = 0; i < 3; i++) {
    co_await Seconds(2);
    co_await TakePicture("hunt");
  }
}

STATION(51, Skills) {
  for (const char* skill : {"Skill1", "Skill2", "Skill3"}) {
    co_await TapOn(skill);
    co_await TakePicture("skill");
  }
}

STATION(52, Potion) {
  co_await TapOn("Potion2");
  co_await TakePicture("potion");
}

STATION(53, Boss) {
  co_await GoTo(blossomPath);
  co_await Seconds(3);
  co_await TakePicture("boss");
}

// Without potions the place is too dangerous for a beginner.
STATION(54, Death) {
  constexpr double patience = 120;
  GameManager::Get().autoPotionForHP.Set(false);
  for (double until = Time().real + patience; !MyPlayerUnit::Get() || !MyPlayerUnit::Get()->IsDead();) {
    if (Time().real > until) throw std::runtime_error("nothing there is dangerous");
    co_await Frames(1);
  }
  GameManager::Get().autoPotionForHP.Set(true);
  co_await Sees("Popup_PlayerDead");
  co_await TakePicture("death");
}

STATION(55, BackInTown) {
  co_await TapOn("Popup_PlayerDead/Leave");
  co_await SeesNoMore("Popup_PlayerDead");
  co_await Sees("Map/MapName");
  co_await TakePicture("return");
}
