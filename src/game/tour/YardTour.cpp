#include "engine/input/PushInput.h"
#include "game/tour/Tour.h"

// The player's figure: by the keys, by the stick, throwing, and with its skills.
STATION(13, Yard) {
  co_await TapOn("Gallery/Yard");
  co_await Sees("Gallery_Yard");
  co_await RealSeconds(0.5);
  PushKey(Key::D, true);
  co_await TakePicture("yard");
  PushKey(Key::D, false);

  constexpr Vec2 stick{-330, -730}, down{-350, -860};
  PushTouch(0, TouchPhase::Began, stick);
  co_await Frames(2);
  PushTouch(0, TouchPhase::Held, down);
  co_await TakePicture("yard-stick");
  PushTouch(0, TouchPhase::Ended, down);

  constexpr std::pair<const char*, double> skills[] = {
      {"Attack", 0.15}, {"Lightning", 0.08}, {"Whirlwind", 0.9}, {"Wave", 0.4}, {"FlameWheel", 0.2}};
  for (auto [name, seconds] : skills) {
    co_await TapOn(std::string("Gallery_Yard/") + name);
    co_await TakePicture(std::string("yard-") + name, seconds);
    co_await RealSeconds(0.4);
  }
  co_await TapOn("Gallery_Yard/Close");
  co_await SeesNoMore("Gallery_Yard");
}
