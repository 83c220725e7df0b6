#include "engine/input/PushInput.h"
#include "game/tour/Tour.h"

// The player's figure: by the keys, by the stick, and throwing.
STATION(12, Yard) {
  co_await TapOn("Gallery/Yard");
  co_await Sees("Gallery_Yard");
  co_await RealSeconds(0.5);
  PushKey(Key::D, true);
  co_await TakePicture("yard");
  PushKey(Key::D, false);

  constexpr Vec2 stick{-330, -730}, up{-380, -600};
  PushTouch(0, TouchPhase::Began, stick);
  co_await Frames(2);
  PushTouch(0, TouchPhase::Held, up);
  co_await TakePicture("yard-stick");
  PushTouch(0, TouchPhase::Ended, up);

  for (int i = 0; i < 3; i++) co_await TapOn("Attack");
  co_await TakePicture("yard-throw");
  co_await TapOn("Gallery_Yard/Close");
  co_await SeesNoMore("Gallery_Yard");
}
