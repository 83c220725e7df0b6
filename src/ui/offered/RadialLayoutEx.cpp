/*
 * Places children around a circle at equal angles, each in its preferred size.
 */
#include "ui/offered/RadialLayoutEx.h"

#include <algorithm>

REGISTER(RadialLayoutEx)

void RadialLayoutEx::Arrange() {
  std::vector<Node*> children;
  if (OnlyLayoutVisible)
    Layout::Arranged(*node, children);
  else
    std::ranges::copy_if(node->Children(), std::back_inserter(children),
                         [](Node* child) { return !child->LayoutShare().ignored; });
  // The range sets only the spacing, while `StartAngle` sets the first place: 0 to 180 with three
  // children gives steps of 60, so the last lies 120 past the start. The maximum avoids division
  // by zero.
  float angle = StartAngle, step = (MaxAngle - MinAngle) / float(std::max(children.size(), size_t(1)));
  const Vec2 center = fitCenterWithPivot ? node->LaidRect().Center() : Vec2();
  for (Node* child : children) {
    child->SetPivot({0.5f, 0.5f});  // around which it turns
    Vec2 size{child->WishedWidth().preferred, 0};
    size.y = child->WishedHeight(size.x).preferred;
    Vec2 middle = center + Matrix::Placed({}, angle).right * fDistance;
    child->PlaceIn({middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y});
    if (applyRotationToChildren) child->SetRotation(angle + rotationOffset);
    angle += step;
  }
}
