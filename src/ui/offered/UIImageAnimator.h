#pragma once
#include "engine/object/Node.h"

// Lets the picture of the Image on its node run past without an end.
class UIImageAnimator : public Component {
  FIELDS(Component, xSpeed, ySpeed)
 public:
  float xSpeed = -10, ySpeed = -10;  // pictures a second

  void Activated() override;
};
