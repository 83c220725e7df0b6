#include "engine/input/PushInput.h"
#include "game/tour/Tour.h"

// From the town on foot to a hunting field, and back.

namespace {

Routine Walk(Key key, double seconds) {
  PushKey(key, true);
  co_await Seconds(seconds);
  PushKey(key, false);
}

// Until the sign of a way shows, and then on that way.
Routine Travel(Key key, std::string picture) {
  PushKey(key, true);
  co_await Sees("Sign");
  PushKey(key, false);
  co_await TakePicture(picture);
  co_await TapOn("Sign");
  co_await SeesNoMore("Sign");
  co_await Sees("Map/MapName");
}

}  // namespace

STATION(40, Town) {
  co_await Sees("Map/MapName");
  co_await TakePicture("town");
  co_await Travel(Key::S, "town-gate");
}

STATION(41, Field) {
  co_await Walk(Key::W, 2);
  co_await TakePicture("field");
  co_await Travel(Key::S, "field-gate");
}

STATION(42, TownAgain) { co_await TakePicture("town-again"); }
