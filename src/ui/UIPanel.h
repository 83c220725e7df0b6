#pragma once
#include "core/EventBehaviour.h"
#include "engine/object/Node.h"

// Shows something of the game and keeps it up to date: a scene or, as a UIPopup, a screen. It hears events from its
// creation on.
class UIPanel : public EventBehaviour {
  FIELDS(EventBehaviour)
 public:
  // One of the fingers on the screen, or the one with this number, touches an element and not the field.
  static bool IsPointerOnUI(int finger = -1);

  void Created() override { Listen(); }
};
