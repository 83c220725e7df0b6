#pragma once
#include "core/EventBehaviour.h"

// Shows its node only while the room is in one of these states.
class RoomStateActive : public EventBehaviour {
  FIELDS(EventBehaviour, idle, finalReady, playing, willEnded, ended)
  REDRAWS_ON(MY_ROOM_UPDATED)
 public:
  bool idle = false, finalReady = false, playing = false, willEnded = false, ended = false;

  void Refresh() override;
};
