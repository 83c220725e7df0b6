#pragma once
#include "engine/frame/Tween.h"
#include "engine/object/Component.h"

// How its node comes, each time it appears, and how it leaves. A window grows from scale="0.9", a page slides in from
// shift="40 0", new rows of a list come one after the other, a toast goes by itself.
class Entrance : public Component {
  FIELDS(Component, scale, shift, fade, fadeEase, after, seconds, ease, apart, mostApart, leaveShift, leaveSeconds,
         stays)
 public:
  float scale = 1;
  Vec2 shift;
  float fade = 0;  // seconds until it is fully visible; 0: at once
  Ease fadeEase = Ease::Linear;
  float after = 0;  // seconds before all that, in which nothing in it can be pressed
  float seconds = 0.2f;
  Ease ease = Ease::OutCubic;
  float apart = 0;    // seconds after the sibling before it, only when it is new ...
  int mostApart = 8;  // ... and one of so many; the rest is there at once

  Vec2 leaveShift;
  float leaveSeconds = 0;  // 0: it is gone at once
  float stays = 0;         // seconds; then it leaves and is destroyed. 0: until somebody ends it

  void Created() override;
  void Activated() override;
  void RestHere();  // its node was placed anew
  Tween Leave();

 private:
  void Come(float delay);

  bool hasCome = false;
  Tween coming;
  Vec2 restPosition, restScale;
  float restOpacity = 1;
  bool hasLeft = false;
};

// Plays how everything at and below the node leaves. Nothing in it can be pressed from now on.
//   Leave(window).Then([=] { window->Destroy(); });
Tween Leave(Node* node);
