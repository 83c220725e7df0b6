#include "game/tour/Tour.h"
#include "game/tour/Travel.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"

// What there is to do on the maps besides hunting: a word with the townspeople, the boat, the flag.

namespace {

constexpr int teaKeeper = 1001;

Routine StepTo(Vec2 place) { co_await GameContainer::Get()->MovePlayer(place, 0.3f, LookDirection::NONE); }

}  // namespace

STATION(43, Talk) {
  co_await ArrivesIn(townMapID);
  Ref<MovableUnit> keeper = GameContainer::Get()->GetUnitByDataID(teaKeeper);
  if (!keeper) throw std::runtime_error("the tea keeper is not there");
  do {
    co_await StepTo(keeper->position - Vec2{1.4f, 0.2f});
    co_await Seconds(0.5);
  } while (keeper->Velocity() != Vec2());  // she waits for who is near
  co_await StepTo(keeper->position - Vec2{1.4f, 0.2f});
  co_await TapOn("Sign");
  co_await Sees("Popup_UnitDialog");
  co_await TakePicture("talk", 1.5);
}

STATION(44, Boat) {
  co_await ArrivesIn(townMapID);
  co_await StepTo(GameContainer::Get()->mapRoot->node->Find("ByBoat")->GlobalPosition());
  co_await Seconds(0.5);  // the label of the last place has gone
  co_await TakePicture("boat");
  co_await TapOn("Sign");
  co_await ArrivesIn(reedBank);
  co_await TapOn("SetFlag");
  co_await TakePicture("flag-question");
  co_await TapOn("Popup_Alert/Yes");
  co_await Sees("Popup_Toast");
  co_await TakePicture("flag", 0.3);
  co_await GoTo(townMapID);
}
