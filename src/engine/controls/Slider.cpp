/*
 * Turns a finger's place on a track into a number between two ends, and the number into anchors
 * for fill and handle. A press and each drag go through FollowFinger to Set. Refresh then places
 * the parts by the share of the range.
 */
#include "engine/controls/Slider.h"

#include "engine/base/Guard.h"

REGISTER(Slider)

void Slider::Created() {
  value = Fitting(value);
  ValueControl::Created();
}

void Slider::SetRange(float newMin, float newMax) {
  min = newMin;
  max = newMax;
  Set(value);
  // The share hangs on the ends too: 5 in 0 to 10 stands at 0.5, but in 0 to 20 at 0.25, though
  // the value is the same.
  Refresh();
}

float Slider::Share() const { return Ratio(value - min, max - min); }

float Slider::Fitting(float wanted) const {
  if (isWhole) wanted = std::round(wanted);
  return wanted > min ? std::min(wanted, std::max(min, max)) : min;  // what is no number becomes the smallest
}

void Slider::Refresh() {
  Control::Refresh();
  float share = Share();
  if (fill) fill->SetAnchors({0, fill->AnchorMin().y}, {share, fill->AnchorMax().y});
  if (handle) handle->SetAnchors({share, handle->AnchorMin().y}, {share, handle->AnchorMax().y});
}

void Slider::OnPress(const Touch& touch) {
  if (!IsInteractable()) return;
  Rect knob = handle ? handle->GlobalRect() : Rect{};
  // Pressed at 90 on a handle with its middle at 100, grip is 10, so the handle doesn't jump.
  // Beside the handle its middle comes to the finger.
  grip = knob.Contains(touch.at) ? knob.Center().x - touch.at.x : 0;
  isPressed = true;
  TakeDrag(touch, this);  // it follows the finger at once
  pressed();
  FollowFinger(touch.at);
}

void Slider::OnDrag(const Touch& touch) { FollowFinger(touch.at); }

void Slider::FollowFinger(Vec2 finger) {
  Node* track = handle ? handle->Parent() : fill ? fill->Parent() : node;
  Rect room = track->LocalRect();
  float x = (track->GlobalMatrix().Inverse() * Vec2{finger.x + grip, finger.y}).x;
  Set(min + Clamp01(Ratio(x - room.x, room.width)) * (max - min));
}

void Slider::OnRelease(const Touch& touch, bool inside) {
  if (std::exchange(isPressed, false)) released();
}
