#include "engine/input/PushInput.h"
#include "game/autoplay/Fighter.h"
#include "game/tour/Maps.h"
#include "game/tour/Tour.h"
#include "net/messages/units.pb.h"
#include "prefs/GameSettings.h"
#include "server/Prepared.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

// A player hunts by itself and with skills, goes where it is too dangerous, comes back stronger, and beats the boss.

constexpr int lampback = 2003;
constexpr double longFight = 180;  // seconds

static bool IsDead() { return MyPlayerUnit::Get() && MyPlayerUnit::Get()->IsDead(); }

static void Hunt() {
  for (int i = 0; i < 3; i++) {
    Pass(2);
    TakePicture("hunt");
  }
}

static void UseSkills() {
  for (const char* skill : {"Skill1", "Skill2", "Skill3"}) {
    TapOn(skill);
    TakePicture("skill");
  }
}

static void Drink() {
  TapOn("Potion2");
  TakePicture("potion");
}

// Without potions the place is too dangerous for a beginner.
static void Die() {
  gameSettings.autoPotionForHP.Set(false);
  GoTo(blossomPath);
  PushKey(Key::W, true);  // into the thick of it
  Pass(7);
  PushKey(Key::W, false);
  WaitFor("something dangerous", IsDead, longFight);
  gameSettings.autoPotionForHP.Set(true);
  Sees("Popup_PlayerDead");
  TakePicture("death", 1.5);
}

static void WakeInTown() {
  TapOn("Popup_PlayerDead/Leave");
  SeesNoMore("Popup_PlayerDead");
  Sees("Map/MapName");
  TakePicture("return");
}

ROAD(Fight, .as = "beginner", .map = reedBank) {
  Hunt();
  UseSkills();
  Drink();
  Die();
  WakeInTown();
}

ROAD(Boss, .as = "beginner") {
  GrowUpTo(MyAccount(), 10);  // spares the hours in between
  GoTo(blossomPath);
  Ref<MovableUnit> boss = GameContainer::Get()->GetUnitByDataID(lampback);
  Fight("a wounded boss", [boss] { return boss->TUnit().hp() < boss->TUnit().max_hp() * 2 / 3; }, longFight);
  TakePicture("boss", 0);
  Fight("the end of the boss", [boss] { return !boss || boss->IsDead(); }, longFight);
  TakePicture("boss-drops", 1.2);
}
