#pragma once
// What the masks of guides and of the tutorial do with their parts. Rectangles are in canvas units.
#include "engine/stage/Stage.h"

inline void Cover(Node& part, const Rect& area, float margin = 0) {
  part.SetSize(SeenFrom(*part.Parent(), area).Size() + Vec2{2 * margin, 2 * margin});
  part.SetGlobalPosition(area.At({0.5f, 0.5f}));
}

// Its tip touches the upper edge.
inline void PointAt(Node& cursor, const Rect& area) { cursor.SetGlobalPosition(area.At({0.5f, 1})); }

constexpr float spotMargin = 14;
