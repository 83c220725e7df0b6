#pragma once
// An item that bursts out on the field and lies there. Its file is the DropItemPrefab of the item, such as
// content/fx/Drop.xml; for those that the server puts down, GroundDrop.xml.
#include <functional>

#include "engine/elements/Image.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"
#include "engine/frame/Routine.h"
#include "net/messages/Names.h"

struct ResourceItem;

class DropItem : public Component {
  FIELDS(Component, picture, landed, beam, parabolaHeight, eruptTime, eruptRandomRange, pickupTime, pickupEndDistance,
         spriteSizeFitter)
 public:
  Maybe<Image> picture;  // of the item
  Maybe<Node> landed;    // seen while it lies on the ground
  Maybe<Sprite> beam;    // in the colour of the item's grade; plain things have none

  float parabolaHeight = 5, eruptTime = 1;  // of the burst: world units, seconds
  Vec2 eruptRandomRange{1, 1};              // how far from its beginning it lands
  float pickupTime = 1;                     // how long the flight to the target may take; at least 0.5
  float pickupEndDistance = 0.5f;
  Vec2 spriteSizeFitter{100, 100};  // the size of `picture`, whatever that of the item's own

  std::function<void(DropItem&)> onEndPickup;  // called once: it has arrived, or has nobody to fly to

  // Without `erupt` it has landed already.
  void Initialize(const network::TDropItem& drop, Ref<Node> pickupTarget, bool erupt);
  void Initialize(const network::TItem& item, Vec2 initPos, Ref<Node> pickupTarget, bool erupt);
  Routine Erupt(Vec2 start, Vec2 end);
  virtual void OnEndSpawn() {}  // it has landed
  Routine Pickup();             // it flies to the target, and stays there
  virtual void OnEndPickup();
  virtual void Clear() { onEndPickup = nullptr; }
  void Destroy();  // it goes at once

  void Deactivated() override { Clear(); }

 private:
  void Show(const ResourceItem& item);
  Routine Land(bool erupt);

  Ref<Node> pickupTarget;
};

// Flies to whoever gets it, by itself.
class AutoPickupDropItem : public DropItem {
  FIELDS(DropItem, pickupWaitTime)
 public:
  float pickupWaitTime = 1;  // until then; at least 1

  void OnEndSpawn() override;
};
