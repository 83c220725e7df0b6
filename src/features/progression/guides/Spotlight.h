#pragma once
// What the masks of guides and of the tutorial do with their parts. Rectangles are in canvas units.
#include "engine/stage/Stage.h"

inline void Cover(Node& part, const Rect& area) {
  part.SetSize(SeenFrom(*part.Parent(), area).Size());
  part.SetGlobalPosition(area.Center());
}
