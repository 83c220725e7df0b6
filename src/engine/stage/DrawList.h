#pragma once
// What this frame shows, from back to front. Drawing and presses walk the same list.
#include <functional>

#include "engine/stage/Stage.h"

class Drawable;
class Renderer;

// Off, only what outlives scenes is seen and pressed; the scene goes on all the same.
inline bool isSceneDrawn = true;

// The frame loop's draw step: what is visible below both roots.
void DrawStage(Renderer& renderer);
// The same without drawing, for frames that nobody looks at.
void CollectStage();

// What is drawn between two nodes of the field.
struct InFront {
  Drawable* drawable;
  Matrix matrix;
  float opacity;
};
// While the stage is drawn: all that may touch `area`, which is in world units. Both nodes have an order of their own.
void FindBetween(const Node& back, const Node& front, const Rect& area, std::vector<InFront>& found);

// What the last frame has shown on a canvas, from the front, until the answer is false. `area` is what masks leave of
// it.
struct Seen {
  const Drawable& drawable;
  Rect area;  // canvas units
  float opacity;
};
void WalkSeen(const std::function<bool(const Seen& one)>& walk);

// The foremost thing on a canvas that takes presses at this point; nullptr when there is none and the field is meant.
Node* TouchedAt(Vec2 canvasPoint);
// All of them, from the front.
void TouchedAt(Vec2 canvasPoint, std::vector<Ref<Node>>& nodes);
