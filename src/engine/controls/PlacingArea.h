#pragma once
#include "engine/object/Node.h"

// Marks a place on which only some things may be dropped: those that have one of its keys.
class PlacingArea : public Component {
  FIELDS(Component, snap, keyPair)
 public:
  bool snap = false;                     // what is dropped shall sit in its middle
  std::vector<std::string> keyPair{""};  // never none: then it is the empty key

  void Started() override {
    if (keyPair.empty()) keyPair = {""};
  }

  // Whether they have one in common
  bool KeyPairChecker(const std::vector<std::string>& keys) const;
};
