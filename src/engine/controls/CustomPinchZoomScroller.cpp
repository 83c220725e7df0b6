/*
 * Scrolls with one finger as its base does; with more, it scales the content and keeps the point
 * between the first two under them. `fingers` holds the dragging ones in order of arrival. When
 * another joins or one of several leaves, GrabAnew notes a new start, and OnDrag works from that
 * start, not from the last step, so errors do not add up. Zooming scales first, then moves, then
 * calls KeepInside.
 */
#include "engine/controls/CustomPinchZoomScroller.h"

REGISTER(CustomPinchZoomScroller)

void CustomPinchZoomScroller::SetZoom(float scale, Vec2 around) {
  if (!content) return;
  // In the content's own coordinates, and taken before the scale changes the matrix.
  Vec2 point = content->GlobalMatrix().Inverse() * around;
  // The inner max keeps the bounds in order for clamp when `maxScale` is below `minScale`.
  content->SetScale(std::clamp(scale, minScale, std::max(minScale, maxScale)));
  // Scaling has moved the point; the difference, measured in the view, brings it back to `around`.
  MoveContent(InView(around) - InView(content->GlobalMatrix() * point));
  KeepInside();
}

void CustomPinchZoomScroller::OnMayDrag(const Touch& touch) {
  ScrollRectEx::OnMayDrag(touch);
  for (const Touch& other : Touches()) {
    bool isHere = other.touched && (other.touched.Get() == node || other.touched->IsBelow(node));
    // A second finger down in this view makes a pinch, so both drags are taken over, also from
    // whatever inside the view was touched.
    if (other.finger == touch.finger || !other.IsDown() || !isHere) continue;
    TakeDrag(other, this);
    TakeDrag(touch, this);
  }
}

void CustomPinchZoomScroller::OnBeginDrag(const Touch& touch) {
  fingers.push_back(touch.finger);
  if (fingers.size() == 1) return ScrollRectEx::OnBeginDrag(touch);
  GrabAnew();
}

CustomPinchZoomScroller::Pinch CustomPinchZoomScroller::PinchNow() const {
  const Touch* one = FindTouch(fingers[0]);
  const Touch* other = FindTouch(fingers[1]);
  if (!one || !other) return {};
  // At least 1, because OnDrag divides by the width noted at the start.
  return {(one->at + other->at) / 2, std::max(Distance(one->at, other->at), 1.0f)};
}

// The content follows from here on what is left of the fingers.
void CustomPinchZoomScroller::GrabAnew() {
  if (!content) return;
  if (fingers.size() == 1) {
    if (const Touch* last = FindTouch(fingers[0])) Grab(last->at);
    return;
  }
  Pinch pinch = PinchNow();
  pointHeld = content->GlobalMatrix().Inverse() * pinch.middle;
  scaleThen = content->Scale().x;
  widthThen = pinch.width;
}

void CustomPinchZoomScroller::OnDrag(const Touch& touch) {
  if (fingers.size() < 2) return ScrollRectEx::OnDrag(touch);
  if (!content) return;
  Pinch pinch = PinchNow();
  // Relative to the start of the pinch: scale 1.5 and fingers that go from 100 to 200 apart give
  // 3.
  float scale = scaleThen * pinch.width / widthThen;
  content->SetScale(std::clamp(scale, minScale, std::max(minScale, maxScale)));
  MoveContent(InView(pinch.middle) - InView(content->GlobalMatrix() * pointHeld));
  KeepInside();
}

void CustomPinchZoomScroller::OnEndDrag(const Touch& touch) {
  std::erase(fingers, touch.finger);
  if (fingers.empty()) return ScrollRectEx::OnEndDrag(touch);
  GrabAnew();
  Stop();
}

bool CustomPinchZoomScroller::OnWheel(Vec2 steps) {
  if (!content || steps.y == 0) return false;
  // Each step multiplies, so two steps up give 1.21, and as many down lead back unless a limit was
  // reached.
  SetZoom(content->Scale().x * std::pow(1.1f, steps.y), PointerInCanvas());
  return true;
}
