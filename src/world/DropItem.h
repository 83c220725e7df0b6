#pragma once
// An item that bursts out on the field, lies there for a moment and flies to somebody who takes it: the player's unit,
// or a button on the screen. content/fx/DropItem.xml is its file.
#include <functional>
#include <optional>

#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"
#include "engine/frame/Routine.h"

class DropItem : public Component {
  FIELDS(Component, spriteRenderer, parabolaHeight, eruptTime, eruptRandomRange, pickupWaitTime, pickupTime,
         pickupEndDistance)
 public:
  // --- What its file says. World units and seconds.
  Maybe<Sprite> spriteRenderer;
  float parabolaHeight = 5, eruptTime = 1;
  Vec2 eruptRandomRange{1, 1};  // how far from where it began it comes down
  float pickupWaitTime = 1, pickupTime = 1, pickupEndDistance = 0.5f;

  // `onEndPickup` runs once, when it has arrived or when its target has gone.
  void Initialize(int itemID, Ref<Node> pickupTarget, bool erupt, std::function<void()> onEndPickup = {});

 private:
  Routine Live(bool erupt);
  Routine Erupt();
  Routine Pickup();

  Ref<Node> pickupTarget;
  std::function<void()> onEndPickup;
};
