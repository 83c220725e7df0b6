#include "engine/input/PushInput.h"
#include "game/Servers.h"
#include "game/tour/Tour.h"
#include "game/tour/Travel.h"
#include "net/messages/units.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

// A player hunts by itself and with skills, goes where it is too dangerous, comes back stronger, and beats the boss.

namespace {

constexpr int lampback = 2003;
constexpr double longFight = 180;  // seconds

bool IsDead() { return MyPlayerUnit::Get() && MyPlayerUnit::Get()->IsDead(); }

}  // namespace

STATION(50, Hunt) {
  co_await GoTo(reedBank);
  for (int i = 0; i < 3; i++) {
    co_await Seconds(2);
    co_await TakePicture("hunt");
  }
}

STATION(52, Skills) {
  for (const char* skill : {"Skill1", "Skill2", "Skill3"}) {
    co_await TapOn(skill);
    co_await TakePicture("skill");
  }
}

STATION(53, Potion) {
  co_await TapOn("Potion2");
  co_await TakePicture("potion");
}

// Without potions the place is too dangerous for a beginner.
STATION(54, Death) {
  GameManager::Get().autoPotionForHP.Set(false);
  co_await GoTo(blossomPath);
  PushKey(Key::W, true);  // into the thick of it
  co_await Seconds(7);
  PushKey(Key::W, false);
  co_await WaitFor("something dangerous", IsDead, longFight);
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

// The servers spare the tour the hours in between.
STATION(56, Boss) {
  constexpr int level = 20;
  Ref<GameContainer> before = GameContainer::Get();
  RestartServers("--level " + std::to_string(level));
  co_await WaitFor("the new level", [before] { return !before && MyPlayer::Get()->Level() >= level; });
  co_await ArrivesIn(townMapID);
  co_await GoTo(blossomPath);
  Ref<MovableUnit> boss = GameContainer::Get()->GetUnitByDataID(lampback);
  co_await WaitFor("a wounded boss", [boss] { return boss->TUnit().hp() < boss->TUnit().max_hp() * 2 / 3; }, longFight);
  co_await TakePicture("boss", 0);
  co_await WaitFor("the end of the boss", [boss] { return !boss || boss->IsDead(); }, longFight);
  co_await TakePicture("boss-drops", 1.2);
}
