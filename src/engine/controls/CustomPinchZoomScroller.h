#pragma once
#include "engine/controls/ScrollRectEx.h"

// A view whose content two fingers, or the wheel, also make larger and smaller. Switch the component off to block both.
class CustomPinchZoomScroller : public ScrollRectEx {
  FIELDS(ScrollRectEx, minScale, maxScale)
 public:
  float minScale = 1, maxScale = 3;

  CustomPinchZoomScroller() { horizontal = true; }
  // Keeps what stands at this point of the canvas where it is.
  void SetZoom(float scale, Vec2 around);

  void OnMayDrag(const Touch& touch) override;
  void OnBeginDrag(const Touch& touch) override;
  void OnDrag(const Touch& touch) override;
  void OnEndDrag(const Touch& touch) override;
  bool OnWheel(Vec2 steps) override;

 private:
  struct Pinch {
    Vec2 middle;  // on the canvas
    float width = 1;
  };
  Pinch PinchNow() const;
  void GrabAnew();

  std::vector<int> fingers;  // that drag the content
  Vec2 pointHeld;            // of the content, between the fingers
  float scaleThen = 1, widthThen = 1;
};
