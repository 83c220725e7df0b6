#pragma once
#include <functional>

// The moments of a frame, in order. What runs in between them is said in Frame.cpp.
enum class Moment {
  Input,    // window events become presses, keys and words
  Clocks,   // after the device's clock was sampled
  Physics,  // after the PhysicsStep hooks, each step
  Settle,   // after the last step: bodies are shown between their last two places
  Animate,  // after routines and tweens
  Redraw,   // after the late updates: what shows something that has changed is drawn again
  Badges,
  Draw,  // everything is laid out
  Count,
};

// `call` runs at that moment of every frame, after those that were added before.
void Every(Moment moment, std::function<void()> call);

// How much of the next physics step's time has passed already, from 0 to 1.
float PhysicsShare();
void BeginPhysicsStep();  // as if none of it had passed yet: a new game on another clock

// One turn of the loop.
void RunFrame();
