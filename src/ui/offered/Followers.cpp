#include <algorithm>

#include "engine/controls/ScrollRectEx.h"

// Moves with the content of a scrolled view, but slower or faster, so that it seems to lie deeper.
class UIScrollFollower : public Component {
  FIELDS(Component, rectContent, speed, multiplySizeValue)
 public:
  Ref<Node> rectContent;
  float speed = 1;
  Vec2 multiplySizeValue;  // its size as a multiple of the content's; 0 keeps its own

  void Follow() override {
    if (!rectContent) return;
    Vec2 own = node->WantedSize(), size = rectContent->LaidRect().Size() * multiplySizeValue;
    size = {multiplySizeValue.x > 0 ? size.x : own.x, multiplySizeValue.y > 0 ? size.y : own.y};
    if (size != own) node->SetSize(size);
    node->SetY(rectContent->Position().y * speed);
  }
};
REGISTER(UIScrollFollower)

class UIScrollRectEx2 : public ScrollRectEx {
  FIELDS(ScrollRectEx)
};
REGISTER(UIScrollRectEx2)

static Rect AreaOfAll(const Node& node) {
  Rect all = node.GlobalRect();
  for (const Node* child : node.Children()) {
    if (!child->IsActiveSelf()) continue;
    Rect one = AreaOfAll(*child);
    all = Rect::Between({std::min(all.x, one.x), std::min(all.y, one.y)},
                        {std::max(all.Max().x, one.Max().x), std::max(all.Max().y, one.Max().y)});
  }
  return all;
}

// Moves so that the middle of `target` and all that is shown below it lies on its own anchor.
class CenterPivotFitter : public Component {
  FIELDS(Component, target)
 public:
  Maybe<Node> target;

  void Follow() override {
    if (target) node->SetPosition(Vec2() - target->GlobalMatrix().Inverse() * AreaOfAll(*target).Center());
  }
};
REGISTER(CenterPivotFitter)
