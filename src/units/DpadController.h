#pragma once
// Where the player steers: by the stick on its node, by a finger that comes down anywhere in `touchArea`, to which the
// stick then jumps, or by the keys.
#include "engine/elements/Pad.h"

class DpadController : public Component {
  FIELDS(Component, touchArea)
 public:
  Maybe<Node> touchArea;

  // Looks at finger and keys, once a frame: whoever needs them first calls this.
  void DOUpdate();
  bool touched = false;  // the player steers, be it nowhere
  Vec2 direction;        // of length 1, or none

  void Reset();  // lets go of the finger

  void Created() override;
  void Deactivated() override { Reset(); }

 private:
  bool IsBlocked() const;
  void TakeFinger();
  void GoHome();

  Ref<Pad> pad;
  Vec2 home;            // of the stick,
  bool isAway = false;  // which has jumped to a finger
  uint64_t frame = 0;
};
