#include <algorithm>

#include "engine/base/Guard.h"
#include "engine/object/Node.h"

// Grows or shrinks until it just covers its parent, and keeps its shape.
class LayoutCoverParent : public Component {
  FIELDS(Component, least, upwards)
 public:
  float least = 0;      // 1: it only grows, where it would leave a bare edge
  bool upwards = true;  // false: only from side to side

  void Resized() override { Follow(); }  // one that was made after the others had followed
  void Follow() override {
    if (!node->Parent()) return;
    const Vec2 room = node->Parent()->LaidRect().Size(), own = node->LaidRect().Size();
    node->SetScale(std::max({least, Ratio(room.x, own.x), upwards ? Ratio(room.y, own.y) : 0}));
  }
};
REGISTER(LayoutCoverParent)
