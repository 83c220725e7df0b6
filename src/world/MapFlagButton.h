#pragma once
#include "engine/object/Node.h"

// On a button: it plants the player's one flag where the unit stands, as a place to travel back to.
class MapFlagButton : public Component {
  FIELDS(Component)
 public:
  void OnSetFlag();  // asks first

  void Created() override;
};
