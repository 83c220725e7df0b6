#pragma once
// Keeps what floats above the units of the field apart: where two names would run through each other, that of whom the
// player needs less rises above the other one. Where it would have to leave its body for that, its words turn pale
// instead.
#include <span>
#include <utility>
#include <vector>

#include "engine/object/Component.h"

class UnitStarter;

class Nameplates : public Component {
  FIELDS(Component)
 public:
  void LateUpdate() override;

 private:
  struct Plate {
    UnitStarter* owner;
    Rect room;
    std::pair<int, int> rank;  // by whom the player needs, then by who came first
  };
  static float FindRoom(std::span<const Plate> placed, Rect room);

  std::vector<Plate> plates;  // kept for its memory
  double nextAt = 0;          // Time().game
};
