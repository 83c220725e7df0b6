#pragma once
// What the masks of guides and of the tutorial do with their parts. Rectangles are in canvas units.
#include "engine/stage/Stage.h"

inline void Cover(Node& part, const Rect& area, float margin = 0) {
  part.SetSize(SeenFrom(*part.Parent(), area).Size() + Vec2{2 * margin, 2 * margin});
  part.SetGlobalPosition(area.At({0.5f, 0.5f}));
}

// Its tip touches the upper edge, or the lower one.
inline void PointAt(Node& cursor, const Rect& area, bool fromBelow = false) {
  cursor.SetScale({1, fromBelow ? -1.0f : 1.0f});
  cursor.SetGlobalPosition(area.At({0.5f, fromBelow ? 0.0f : 1.0f}));
}

constexpr float spotMargin = 14;
