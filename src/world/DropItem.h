#pragma once
// An item that bursts out on the field and then flies to whoever gets it. Its file is content/fx/Drop.xml.
#include <functional>

#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"
#include "engine/frame/Routine.h"

namespace network {
class TItem;
}

class DropItem : public Component {
  FIELDS(Component, picture, parabolaHeight, eruptTime, eruptRandomRange, pickupTime, pickupEndDistance, pickupWaitTime)
 public:
  Ref<Sprite> picture;
  float parabolaHeight = 2.4f, eruptTime = 0.5f;  // of the burst: world units, seconds
  Vec2 eruptRandomRange{1.2f, 0.8f};              // how far from its beginning it lands
  float pickupWaitTime = 0.35f;                   // until it flies,
  float pickupTime = 0.6f;                        // and how long that takes at most
  float pickupEndDistance = 0.5f;

  // From the pool; null when too many fly about, or the tables have no such item. `done` is called when it has arrived.
  static DropItem* Spawn(Node* field, const network::TItem& item, Vec2 from, bool erupt, Ref<Node> target,
                         std::function<void()> done);

 private:
  Routine Live(Vec2 from, bool erupt, Ref<Node> target, std::function<void()> done);
};
