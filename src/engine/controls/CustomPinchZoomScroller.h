#pragma once
#include "engine/controls/ScrollRectEx.h"

// A view whose content two fingers, or the wheel, also make larger and smaller.
class CustomPinchZoomScroller : public ScrollRectEx {
  FIELDS(ScrollRectEx, minScale, maxScale)
 public:
  float minScale = 1, maxScale = 3;

  CustomPinchZoomScroller() { horizontal = true; }

  bool EnableInput() const { return IsEnabled(); }
  void SetEnableInput(bool on) { SetEnabled(on); }  // else it neither scrolls nor zooms
  Vec2 StartScale() const { return startScale; }    // of the content

  // Keeps what stands at this point of the canvas where it is.
  void SetZoom(float scale, Vec2 around);

  void Started() override { startScale = content ? content->Scale() : Vec2{1, 1}; }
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

  Vec2 startScale{1, 1};
  std::vector<int> fingers;  // that drag the content
  Vec2 pointHeld;            // of the content, between the fingers
  float scaleThen = 1, widthThen = 1;
};
