#pragma once
#include "engine/input/TouchHandler.h"
#include "engine/object/Event.h"
#include "engine/stage/Drawable.h"

// Draws nothing and tells of the fingers on its rectangle and on what stands in it. It takes only what somebody listens
// to; without listeners it just keeps presses from what lies behind it.
class TouchArea : public Drawable, public TouchHandler {
  FIELDS(Drawable, onClick, pressed, released, dragBegun, dragged, dragEnded)
 public:
  Event<> onClick;  // released on it, and not dragged
  Event<> pressed;
  Event<bool> released;  // once for each `pressed`; true = inside. A finger that leaves it releases it
  Event<> dragBegun, dragged, dragEnded;

  const Touch& Finger() const { return finger; }  // of the last event

  void Draw(Painter&) override {}

  bool TakesPress() const override;
  void OnPress(const Touch& touch) override;
  void OnCross(const Touch& touch) override;
  void OnRelease(const Touch& touch, bool inside) override;
  void OnClick(const Touch& touch) override;
  bool TakesDrag(const Touch& touch, bool isLeftOver) override;
  void OnBeginDrag(const Touch& touch) override;
  void OnDrag(const Touch& touch) override;
  void OnEndDrag(const Touch& touch) override;

 private:
  Touch finger;
  bool isDragged = false;
};
