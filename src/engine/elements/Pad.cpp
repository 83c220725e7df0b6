#include "engine/elements/Pad.h"

#include "engine/base/Guard.h"

REGISTER(Pad)

void Pad::Take(const Touch& touch) {
  back.Stop();
  isHeld = true;
  TakeDrag(touch, this);
  Point(touch.at);
}

void Pad::Point(Vec2 finger) {
  Vec2 way = node->GlobalMatrix().Inverse() * finger - node->LocalRect().Center();
  float length = way.Length();
  if (length > reach) way = way * (reach / length);
  direction = way / std::max(reach, 1.0f);
  knob->SetPosition(way);
  moved();
}

void Pad::OnEndDrag(const Touch& touch) {
  isHeld = false;
  direction = {};
  back = MoveTo(knob.Get(), {}, 0.16f).SetEase(Ease::OutBack).SetRealTime();
  moved();
}
