#pragma once
#include "core/EventBehaviour.h"

// At fishing events: the points that the player has, and how much of each bait that is in season.
class FishingPanel : public EventBehaviour {
  FIELDS(EventBehaviour, cellCounter)
 public:
  void HandleEvent(const GameEvent& event) override;
  void Refresh() override;

 private:
  Ref<Node> cellCounter;
};
