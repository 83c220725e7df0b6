#include "game/tour/Tour.h"

STATION(10, Gallery) {
  co_await Sees("Gallery");
  co_await TakePicture("gallery");
}
