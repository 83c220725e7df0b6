#pragma once
// Where the player steers: by this stick, by a finger that comes down in `touchAreaTransform`, to which the stick then
// jumps, or by the keys. The finger that it takes keeps it, wherever that goes.
#include <algorithm>
#include <vector>

#include "engine/elements/Image.h"
#include "engine/input/TouchHandler.h"

// The fingers that pads have taken. Each drives one of them.
class TouchUtility {
 public:
  static void HandleTouchBegin(int touchID) {
    if (!IsTouching(touchID)) touchIDs.push_back(touchID);
  }
  static void HandleTouchEnd(int touchID) { std::erase(touchIDs, touchID); }
  static bool IsTouching(int touchID) { return std::ranges::count(touchIDs, touchID) > 0; }

 private:
  static inline std::vector<int> touchIDs;
};

class DpadController : public Component, public TouchHandler {
  FIELDS(Component, rtBall, touchAreaTransform, inTouchRange, maxDistance, checkInRectTransform, alwaysTouched,
         showOnlyWhenTouched, button, imgButton, spriteNormal, spriteDown)
 public:
  Maybe<Node> rtBall;  // the knob
  Maybe<Node> touchAreaTransform;
  float inTouchRange = 200;           // a finger has to come so near to the middle,
  bool checkInRectTransform = false;  // or anywhere on the node
  float maxDistance = 200;            // a twentieth of it around each axis counts as that axis
  bool alwaysTouched = false, showOnlyWhenTouched = false;

  // It is only pressed: the knob stays, keys do nothing, and a finger beyond `maxDistance` is lost.
  bool button = false;
  Maybe<Image> imgButton;
  const Picture *spriteNormal = nullptr, *spriteDown = nullptr;

  // Looks at finger and keys, once a frame: whoever needs them first calls this.
  void DOUpdate();
  static void UpdateAll();  // every one in the scene
  // Offers it a finger, whose place is in canvas units. False when it doesn't take that.
  bool HandleTouchMove(int pointerID, Vec2 position);
  int lastPointerID = -1;  // the finger that it has taken

  bool touched = false;  // the player steers, be it nowhere
  bool IsTouchUp() const { return oldTouched && !touched; }
  bool isInTouchRange = false;
  Vec2 direction;      // of length 1, or none. Keys don't change it: whoever walks looks at them by itself
  Vec2 quadDirection;  // the nearest of the four
  Vec2 sizeDirection;  // shorter while the finger is near the middle
  Vec2 diff;           // the finger's way since the last frame

  bool skipInput = false;  // the finger that is on it now does not count
  void Reset();            // lets go of it

  void Created() override { Show(); }
  void Deactivated() override { Reset(); }
  bool TakesPress() const override { return true; }
  void OnPress(const Touch& touch) override;

 private:
  bool IsBlocked() const;
  void MoveToPress();
  bool FollowFinger();
  void ReadKeys();
  void Show();

  int pressedBy = -1;    // the finger that came down on it,
  double pressedAt = 0;  // and its Touch::since
  Vec2 lastPt;
  bool oldTouched = false;
  uint64_t frame = 0;
};
