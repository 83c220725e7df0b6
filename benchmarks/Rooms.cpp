// From one room to the next: the whole lobby scene ends and begins anew, with its map and 50 units on it. Without the
// fades.
#include "Rooms.h"

#include <malloc.h>

#include "Bench.h"

namespace {

double MegabytesInUse() { return double(mallinfo2().uordblks) / 1e6; }

double FrameIn(int map) {
  Rooms rooms(true);
  rooms.Enter(map);
  rooms.Walk(Key::W, 5);  // by then the lobby has done what it does once
  return MeasureFrames(600, [&] { rooms.Frame(); }).milliseconds;
}

}  // namespace

BENCH(ReloadLobby, "ms", 100) {
  Rooms rooms(true);
  return MeasureFrames(20, [&] { rooms.Enter(reedBank); }).milliseconds;
}

BENCH(FieldWithDisplay, "ms", 4) { return FrameIn(reedBank); }
BENCH(TownWithDisplay, "ms", 4) { return FrameIn(town); }

BENCH(GrowthInHalfAnHour, "MB", 0.5) {
  constexpr int rounds = 20;
  constexpr double stay = 30;  // seconds
  Rooms rooms(false);          // a graphics driver keeps what no window shows
  double before = 0;
  for (int round = 0; round < rounds; round++) {
    if (round == 2) before = MegabytesInUse();  // everything was seen once
    for (int map : {town, reedBank, blossomPath}) {
      rooms.Enter(map);
      rooms.Walk(Key::W, stay / 2);
      rooms.Walk(Key::A, stay / 2);
    }
  }
  return MegabytesInUse() - before;
}
