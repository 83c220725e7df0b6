#pragma once
#include "core/EventBehaviour.h"
#include "engine/object/Node.h"

// At fishing events: the points that the player has, and how much of each bait that is in season.
class FishingPanel : public EventBehaviour {
  FIELDS(EventBehaviour, cellCounter)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  void OnEventFishingWiki();  // to the book of the event that runs

  void Refresh() override;

 private:
  Ref<Node> cellCounter;
};
