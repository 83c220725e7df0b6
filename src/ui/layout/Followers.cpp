/*
 * Each Follow here reads how other nodes are laid out and writes scale, size or position to its
 * own node, worked out anew at each call.
 */
#include "ui/layout/Followers.h"

#include <algorithm>

#include "engine/base/Guard.h"

REGISTER(LayoutCoverParent)
REGISTER(UIScrollFollower)
REGISTER(CenterPivotFitter)
REGISTER(UIScrollRectEx2)

void LayoutCoverParent::Follow() {
  if (!node->Parent()) return;
  const Vec2 room = node->Parent()->LaidRect().Size(), own = node->LaidRect().Size();
  // The larger ratio wins, so that neither side stays bare: 100 by 100 in a room of 300 by 200 is
  // scaled by 3.
  node->SetScale(std::max({least, Ratio(room.x, own.x), upwards ? Ratio(room.y, own.y) : 0}));
}

void UIScrollFollower::Follow() {
  if (!rectContent) return;
  Vec2 own = node->WantedSize(), size = rectContent->LaidRect().Size() * multiplySizeValue;
  size = {multiplySizeValue.x > 0 ? size.x : own.x, multiplySizeValue.y > 0 ? size.y : own.y};
  if (size != own) node->SetSize(size);
  node->SetY(rectContent->Position().y * speed);
}

static Rect AreaOfAll(const Node& node) {
  // Only children are asked whether they are active; the node it starts from counts in either
  // case.
  Rect all = node.GlobalRect();
  for (const Node* child : node.Children()) {
    if (!child->IsActiveSelf()) continue;
    Rect one = AreaOfAll(*child);
    all = Rect::Between({std::min(all.x, one.x), std::min(all.y, one.y)},
                        {std::max(all.Max().x, one.Max().x), std::max(all.Max().y, one.Max().y)});
  }
  return all;
}

void CenterPivotFitter::Follow() {
  // The middle is brought into the target's own space and negated: one at (30, -10) moves the node
  // to (-30, 10).
  if (target) node->SetPosition(Vec2() - target->GlobalMatrix().Inverse() * AreaOfAll(*target).Center());
}
