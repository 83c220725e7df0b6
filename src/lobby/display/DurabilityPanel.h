#pragma once
#include "core/EventBehaviour.h"
#include "engine/object/Node.h"

// Warns of worn armour that is about to break: a sign for each piece, with a ring that says how much is left.
class DurabilityPanel : public EventBehaviour {
  FIELDS(EventBehaviour, cellPiece)
  REDRAWS_ON(MY_UNIT_CLOTHES_UPDATED, MY_UNIT_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  void Refresh() override;

 private:
  Ref<Node> cellPiece;
};
