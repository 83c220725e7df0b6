#pragma once
// Where the player steers: by this stick, by a finger that comes down anywhere in `touchArea`, to which the stick then
// jumps, or by the keys. The first finger keeps it, wherever that goes.
#include "engine/elements/Image.h"
#include "engine/elements/Pad.h"

class DpadController : public Pad {
  FIELDS(Pad, touchArea, inTouchRange, maxDistance, checkInRectTransform, alwaysTouched, showOnlyWhenTouched, button,
         imgButton, spriteNormal, spriteDown)
 public:
  Maybe<Node> touchArea;
  float inTouchRange = 200;           // a finger has to come down so near to the middle,
  bool checkInRectTransform = false;  // or anywhere on the node
  float maxDistance = 200;            // a twentieth of it around each axis counts as that axis
  bool alwaysTouched = false, showOnlyWhenTouched = false;

  // It is only pressed: the knob stays, keys do nothing, and a finger beyond `maxDistance` is lost.
  bool button = false;
  Maybe<Image> imgButton;
  const Picture *spriteNormal = nullptr, *spriteDown = nullptr;

  // Looks at finger and keys, once a frame: whoever needs them first calls this.
  void DOUpdate();
  bool touched = false;  // the player steers, be it nowhere
  bool IsTouchUp() const { return oldTouched && !touched; }
  bool isInTouchRange = false;
  Vec2 direction;      // of length 1, or none
  Vec2 quadDirection;  // the nearest of the four
  Vec2 sizeDirection;  // shorter while the finger is near the middle
  Vec2 diff;           // the finger's way since the last frame

  bool skipInput = false;  // the finger that is on it now does not count
  void Reset();            // lets go of it

  void Created() override;
  void Deactivated() override { Reset(); }
  void OnPress(const Touch& touch) override;
  void OnDrag(const Touch& touch) override;
  void OnEndDrag(const Touch& touch) override;

 private:
  bool IsBlocked() const;
  void JumpToFinger();
  void GoHome();
  void ReadFinger();
  void ReadKeys();
  void Show();
  Vec2 FromMiddle(const Touch& touch) const;

  Vec2 finger, lastFinger;  // seen from the middle
  bool isLifted = false;    // in this frame, in which it still counts
  bool oldTouched = false;
  Vec2 home;            // of the stick,
  bool isAway = false;  // which has jumped to a finger
  uint64_t frame = 0;
};
