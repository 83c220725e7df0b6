/*
 * Opens the gallery's yard, drives it by a held key, a dragged touch and a row of skill buttons,
 * and takes pictures along the way. The key and the touch are released before the next part, so
 * that neither leaks into later pictures.
 */
#include "engine/input/PushInput.h"
#include "game/tour/Tour.h"

// The player's figure: by the keys, by the stick, throwing, and with its skills.
ROAD(GalleryYard, .begin = Begin::InGallery) {
  TapOn("Gallery/Yard");
  Sees("Gallery_Yard");
  Pass(0.5);
  PushKey(Key::D, true);
  TakePicture("yard");
  PushKey(Key::D, false);

  constexpr Vec2 stick{-330, -730}, down{-350, -860};
  PushTouch(0, TouchPhase::Began, stick);
  Pass(0.1);
  PushTouch(0, TouchPhase::Held, down);
  TakePicture("yard-stick");
  PushTouch(0, TouchPhase::Ended, down);

  constexpr std::pair<const char*, double> skills[] = {
      {"Attack", 0.15}, {"Lightning", 0.08}, {"Whirlwind", 0.9}, {"Wave", 0.4}, {"FlameWheel", 0.2}};
  for (auto [name, seconds] : skills) {
    TapOn(std::string("Gallery_Yard/") + name);
    TakePicture(std::string("yard-") + name, seconds);
    Pass(0.4);
  }
  TapOn("Gallery_Yard/Close");
  SeesNoMore("Gallery_Yard");
}
