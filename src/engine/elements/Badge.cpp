#include "engine/elements/Badge.h"

#include "engine/draw/Shapes.h"

REGISTER(Badge)

constexpr float besideNumber = 15;  // room on each side

void Badge::Created() { SetLiteralText(count > 0 ? std::to_string(count) : ""); }

void Badge::SetCount(int to) {
  bool appears = count < 0 && to >= 0;
  count = to;
  SetLiteralText(count > 0 ? std::to_string(count) : "");
  if (!appears) return;
  StopTweens(node);
  node->SetScale(0);
  ScaleTo(node, 1, 0.3f).SetEase(Ease::OutBack).SetRealTime();
}

Node::Wish Badge::WishWidth() {
  if (count <= 0) return {0, dot ? dot->size.x : 0, 0};
  return {0, std::max(Label::WishWidth().preferred + 2 * besideNumber, plate ? plate->size.x : 0), 0};
}

Node::Wish Badge::WishHeight(float width) {
  const Picture* shown = count > 0 ? plate : dot;
  return {0, shown ? shown->size.y : 0, 0};
}

void Badge::Draw(Painter& painter) {
  const Picture* shown = count > 0 ? plate : dot;
  if (count < 0 || !shown) return;
  DrawPicture(painter, *shown, node->LaidRect());
  Label::Draw(painter);
}
