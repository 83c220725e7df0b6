#pragma once
#include "core/EventBehaviour.h"

// Warns of worn armour that is about to break: a sign for each piece, with a ring that says how much is left.
class DurabilityPanel : public EventBehaviour {
  FIELDS(EventBehaviour, cellPiece)
 public:
  void HandleEvent(const GameEvent& event) override;
  void Refresh() override;

 private:
  Ref<Node> cellPiece;
};
