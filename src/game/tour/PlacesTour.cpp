#include "game/tour/Maps.h"
#include "game/tour/Tour.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"

// What there is to do on the maps besides hunting: a word with the townspeople, the boat, the flag.

constexpr int lampMaker = 1002;

static void StepTo(Vec2 place) { Await(GameContainer::Get()->MovePlayer(place, 0.3f, Core::Direction::NONE)); }

ROAD(Talk, .as = "beginner") {
  Ref<MovableUnit> maker = GameContainer::Get()->GetUnitByDataID(lampMaker);
  Expect(bool(maker), "the lamp maker");
  do {
    StepTo(maker->position - Vec2{1.4f, 0.2f});
    Pass(0.5);
  } while (maker->Velocity() != Vec2());  // he waits for who is near
  StepTo(maker->position - Vec2{1.4f, 0.2f});
  TapOn("Sign");
  Sees("Popup_UnitDialog");
  TakePicture("talk", 1.5);
}

ROAD(Boat, .as = "beginner") {
  StepTo(GameContainer::Get()->mapRoot->node->Find("ByBoat")->GlobalPosition());
  Pass(0.5);  // the label of the last place has gone
  TakePicture("boat");
  TapOn("Sign");
  ArrivesIn(reedBank);
  TapOn("SetFlag");
  TakePicture("flag-question");
  TapOn("Popup_Alert/Yes");
  Sees("Popup_Toast");
  TakePicture("flag", 0.3);
}
