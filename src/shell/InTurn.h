#pragma once
// For a button that is made for quick taps, and stays on while its screen asks (see shell/Ask.h):
//
//   void OnLevelUp() { InTurn(*btLevelUp, [this] { LevelUp(); }); }
//
// A tap that comes meanwhile counts as soon as the answer is drawn, if the button is still on then. After a refusal it
// is forgotten.
#include <functional>

class AnimatedButton;
class EventBehaviour;

void InTurn(AnimatedButton& button, std::function<void()> tapped);
void ForgetTaps(const EventBehaviour& screen);
