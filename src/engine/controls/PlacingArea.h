#pragma once
#include "engine/object/Node.h"

// Marks a place on which only some things may be dropped: those that have one of its keys.
class PlacingArea : public Component {
  FIELDS(Component, snap, keyPair)
 public:
  bool snap = false;                 // what is dropped shall sit in its middle
  std::vector<std::string> keyPair;  // none is the same as the empty key

  bool KeyPairChecker(const std::vector<std::string>& keys) const;
};
