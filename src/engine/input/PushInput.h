#pragma once
// Fingers and keys as if the player used them: real events, which the next frames take up. For tests, for the tour that
// plays by itself, and for guides that hand on a tap.
#include <string_view>

#include "engine/frame/Routine.h"
#include "engine/input/Input.h"

// Places are in canvas units, `finger` is any number.
void PushTouch(int finger, TouchPhase phase, Vec2 at);
void PushTap(Vec2 at, int finger = 0);
Routine Swipe(Vec2 from, Vec2 to, double seconds, int finger = 0);

void PushKey(Key key, bool isDown);
void PushKeyStroke(Key key, bool shift = false, bool control = false);
void PushWords(std::string_view words);
