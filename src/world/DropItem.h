#pragma once
// An item that bursts out on the field, lies there for a moment and then flies to whoever gets it. Its file is the
// DropItemPrefab of the item, such as content/fx/Drop.xml; for those that the server puts down, GroundDrop.xml.
#include <functional>

#include "engine/elements/Image.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"
#include "engine/frame/Routine.h"

struct ResourceItem;

class DropItem : public Component {
  FIELDS(Component, picture, landed, beam, parabolaHeight, eruptTime, eruptRandomRange, pickupWaitTime, pickupTime,
         pickupEndDistance)
 public:
  Maybe<Image> picture;  // of the item, which is fitted into it
  Maybe<Node> landed;    // seen while it lies on the ground
  Maybe<Sprite> beam;    // in the colour of the item's grade; plain things have none

  float parabolaHeight = 5, eruptTime = 1;  // of the burst: world units, seconds
  Vec2 eruptRandomRange{1, 1};              // how far from its beginning it lands
  float pickupWaitTime = 1;                 // until it flies; at least 1
  float pickupTime = 1;                     // how long that may take; at least 0.5
  float pickupEndDistance = 0.5f;

  // From where it stands. `onEndPickup` is called when it has arrived, or when there is nobody to fly to.
  void Initialize(const ResourceItem& item, Ref<Node> pickupTarget, bool erupt, std::function<void()> onEndPickup);

 private:
  void Show(const ResourceItem& item);
  Routine Live(Ref<Node> pickupTarget, bool erupt, std::function<void()> onEndPickup);
  Routine Erupt(Vec2 start, Vec2 end);
  Routine Pickup(Ref<Node> target);
};
