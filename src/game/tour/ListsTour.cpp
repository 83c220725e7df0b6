#include "game/tour/Tour.h"

STATION(12, Lists) {
  co_await TapOn("Lists");
  co_await Sees("Gallery_Lists");
  co_await TakePicture("list");
  for (const char* tab : {"Items", "Chat", "Levels"}) {
    co_await TapOn(std::string("Tab") + tab);
    co_await TakePicture(std::string("list-") + tab);
  }
  co_await TapOn("Gallery_Lists/Close");
  co_await SeesNoMore("Gallery_Lists");
}
