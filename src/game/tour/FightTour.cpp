#include "data/ResourceUnit.h"
#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "game/tour/Tour.h"
#include "net/messages/units.pb.h"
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

// --- fighting by hand: near enough to hit it, too far away for its claws

MovableUnit* FindEnemy(int dataID) {
  for (MovableUnit* unit : GameContainer::Get()->Units()) {
    if (unit->resUnit->id == dataID && !unit->IsDead()) return unit;
  }
  return nullptr;
}

void Steer(Vec2 way) {
  PushKey(Key::W, way.y > 0.4f);
  PushKey(Key::S, way.y < -0.4f);
  PushKey(Key::D, way.x > 0.4f);
  PushKey(Key::A, way.x < -0.4f);
}

constexpr float tooNear = 4.5f, tooFar = 6;

Vec2 WayToFight(const MovableUnit& enemy) {
  Vec2 way = enemy.position - MyPlayerUnit::Get()->position;
  float distance = way.Length();
  return distance > tooFar ? way.Normalized() : distance < tooNear ? Vec2() - way.Normalized() : Vec2();
}

// Whoever else is near is dealt with first, but out of reach of its claws.
bool IsFollowed(const MovableUnit& enemy) {
  constexpr float near = 6.5f;
  MyPlayerUnit* me = MyPlayerUnit::Get();
  if (Distance(enemy.position, me->position) < tooNear) return false;
  for (MovableUnit* unit : GameContainer::Get()->Units()) {
    if (unit != &enemy && me->IsValidTarget(unit) && Distance(unit->position, me->position) < near) return true;
  }
  return false;
}

// Without a hand on the keys the player hunts by itself, and throws all that is ready.
Routine Defeat(int dataID) {
  while (MovableUnit* enemy = FindEnemy(dataID)) {
    if (MyPlayerUnit::Get()->IsDead()) throw std::runtime_error("the enemy is too strong");
    Steer(IsFollowed(*enemy) ? Vec2() : WayToFight(*enemy));
    co_await Frames(3);
  }
  Steer({});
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

// The first hour, which takes some minutes: a beginner hunts until the boss is no match any more.
STATION(-56, FirstHour) {
  constexpr int lampback = 2003, ready = 8;
  co_await GoTo(reedBank);
  co_await Until{[] { return MyPlayerUnit::Get() && MyPlayerUnit::Get()->TUnit().level() >= ready; }};
  co_await TakePicture("ready");
  co_await GoTo(blossomPath);
  co_await Defeat(lampback);
  co_await TakePicture("boss-beaten", 0.3);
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
