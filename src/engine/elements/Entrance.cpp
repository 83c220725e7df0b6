#include "engine/elements/Entrance.h"

#include "engine/frame/Routine.h"
#include "engine/input/ScreenChange.h"
#include "engine/object/Node.h"

REGISTER(Entrance)

void Entrance::Created() {
  restPosition = node->Position();
  restScale = node->Scale();
  restOpacity = node->opacity;
}

void Entrance::Activated() {
  if (std::exchange(hasLeft, false)) {
    StopTweens(node);
    node->SetPosition(restPosition);
    node->SetScale(restScale);
    node->opacity = restOpacity;
  }
  bool isNew = !std::exchange(hasCome, true);
  int place = apart > 0 ? node->SiblingIndex() : 0;
  if (apart == 0 || (isNew && place < mostApart)) Come(after + apart * float(place));
  if (after > 0) {
    node->touchable = false;
    After(this, after, [this] {
      node->touchable = true;
      MeansAnother(node);
    });
  }
  if (stays > 0) {
    After(this, after + seconds + stays, [this] { Leave().Then([node = Ref(node)] { node->Destroy(); }); });
  }
}

void Entrance::Come(float delay) {
  if (shift != Vec2{}) {
    node->SetPosition(restPosition + shift);
    coming = MoveTo(node, restPosition, seconds).SetEase(ease).SetDelay(delay).SetRealTime();
  }
  if (scale != 1) {
    node->SetScale(restScale * scale);
    ScaleTo(node, restScale, seconds).SetEase(ease).SetDelay(delay).SetRealTime();
  }
  if (fade > 0) {
    node->opacity = 0;
    FadeTo(node, restOpacity, fade).SetEase(fadeEase).SetDelay(delay).SetRealTime();
  }
}

void Entrance::RestHere() {
  coming.Stop();
  restPosition = node->Position();
  restScale = node->Scale();
}

Tween Entrance::Leave() {
  hasLeft = true;
  StopTweens(node);
  if (leaveShift != Vec2{}) MoveTo(node, restPosition + leaveShift, leaveSeconds).SetRealTime();
  return FadeTo(node, 0, leaveSeconds).SetEase(Ease::InQuad).SetRealTime();
}

Tween Leave(Node* node) {
  node->touchable = false;
  Tween longest = FadeTo(node, node->opacity, 0);
  float seconds = 0;
  for (Entrance* one : node->AllInChildren<Entrance>()) {
    if (!one->IsActive() || one->leaveSeconds <= 0) continue;
    Tween leaving = one->Leave();
    if (one->leaveSeconds > seconds) longest = leaving, seconds = one->leaveSeconds;
  }
  return longest;
}
