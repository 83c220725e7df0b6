#include "ui/layout/Followers.h"

#include "engine/base/Guard.h"

REGISTER(LayoutCoverParent)
REGISTER(UIScrollFollower)

void LayoutCoverParent::Follow() {
  if (!node->Parent()) return;
  Vec2 room = node->Parent()->LaidRect().Size(), own = node->LaidRect().Size();
  node->SetScale(std::max(Ratio(room.x, own.x), Ratio(room.y, own.y)));
}
