#pragma once
// What the player's fingers and keys do, sampled once a frame. The frame loop's first step is
//
//   window.Poll([](const SDL_Event& event) { HandleInput(event); });
//   UpdateInput();
//
// Controls hear of fingers through TouchHandler and of typing through KeyboardHandler; this is for all who look for
// themselves.
#include <span>

#include "engine/base/Enum.h"
#include "engine/base/Math.h"
#include "engine/object/Object.h"

class Node;
union SDL_Event;

ENUM(TouchPhase, Began, Held, Ended, Cancelled)

// A finger on the screen, from the frame in which it comes down to the one in which it leaves. A pressed mouse is one
// too. Places are in canvas units.
struct Touch {
  int finger = 0;  // the smallest number that was free
  TouchPhase phase = TouchPhase::Began;
  Vec2 start, at;
  Vec2 moved;            // since the last frame
  Vec2 dragStart;        // where the way was too long for a tap
  double since = 0;      // Time().real of the start
  Ref<Node> touched;     // what lay under it at the start; empty when that was the field
  bool isInside = true;  // it is where it pressed

  bool IsDown() const { return phase == TouchPhase::Began || phase == TouchPhase::Held; }

  int64_t device = 0;  // the system's name for the finger
};

std::span<const Touch> Touches();  // in the order in which they came
const Touch* FindTouch(int finger);

// The mouse, or the finger that came or left last: another one may rest on the screen. It stays where it was last;
// TouchedAt says what lies there.
Vec2 PointerInCanvas();
bool PointerWentDown();
bool PointerIsHeld();
bool PointerWentUp();

ENUM(Key, A, C, D, S, V, W, X, Left, Right, Up, Down, Home, End, Backspace, Delete, Enter, Back, Control)

// None of them while the player types.
bool KeyWentDown(Key key);
bool KeyIsHeld(Key key);
// Where the arrows or W, A, S and D point: -1, 0 or 1 on each axis.
Vec2 KeyDirection();

// The window is in front; fingers and keys end when it no longer is.
bool WindowHasFocus();

// What the on-screen keyboard covers of the canvas; 0 while it is hidden. The platform reports it.
float ScreenKeyboardHeight();
void SetScreenKeyboardHeight(float pixels);

void HandleInput(const SDL_Event& event);
void UpdateInput();
