/*
 * Passes touches on as events. Each handler stores the touch before it tells, so listeners find
 * the current one in Finger(). What it takes is asked anew from its events.
 */
#include "engine/controls/TouchArea.h"

REGISTER(TouchArea)

bool TouchArea::TakesPress() const { return onClick.IsHeard() || pressed.IsHeard() || released.IsHeard(); }

void TouchArea::OnPress(const Touch& touch) {
  finger = touch;
  pressed();
}

void TouchArea::OnCross(const Touch& touch) {
  finger = touch;
  // A drag may cross the edge and go on; only a finger that isn't dragging is let go.
  if (!isDragged) LetGo();
}

void TouchArea::OnRelease(const Touch& touch, bool inside) {
  finger = touch;
  released(inside);
}

void TouchArea::OnClick(const Touch& touch) {
  finger = touch;
  onClick();
}

bool TouchArea::TakesDrag(const Touch& touch, bool isLeftOver) {
  return dragBegun.IsHeard() || dragged.IsHeard() || dragEnded.IsHeard();
}

void TouchArea::OnBeginDrag(const Touch& touch) {
  finger = touch;
  isDragged = true;
  dragBegun();
}

void TouchArea::OnDrag(const Touch& touch) {
  finger = touch;
  dragged();
}

void TouchArea::OnEndDrag(const Touch& touch) {
  finger = touch;
  isDragged = false;
  dragEnded();
}
