#pragma once
// What this frame shows, from back to front. Drawing and presses walk the same list.
#include "engine/stage/Stage.h"

class Renderer;

// Collects what is visible below both roots; the frame loop's draw step.
void DrawStage(Renderer& renderer);

// The foremost thing on a canvas that takes presses at this point; nullptr when there is none and the field is meant.
Node* TouchedAt(Vec2 canvasPoint);
// All of them, from the front.
void TouchedAt(Vec2 canvasPoint, std::vector<Ref<Node>>& nodes);
