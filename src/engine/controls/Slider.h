#pragma once
#include "engine/controls/Control.h"

// A number between two ends. Bars that only show something are sliders with touchable="false".
class Slider : public ValueControl<float> {
  FIELDS(ValueControl<float>, min, max, isWhole, fill, handle, pressed, released)
 public:
  Maybe<Node> fill;    // covers its parent from the left end to the value
  Maybe<Node> handle;  // stands at the value
  Event<> pressed, released;

  float Min() const { return min; }
  float Max() const { return max; }
  void SetRange(float min, float max);  // moves a value that lies outside
  float Share() const;                  // of the way from min to max

  void Created() override;
  void OnPress(const Touch& touch) override;
  void OnDrag(const Touch& touch) override;
  void OnRelease(const Touch& touch, bool inside) override;

 protected:
  float Fitting(float wanted) const override;
  void Refresh() override;

 private:
  void FollowFinger(Vec2 finger);

  float min = 0, max = 1;
  bool isWhole = false;
  bool isPressed = false;
  float grip = 0;  // from the finger to the middle of the handle
};
