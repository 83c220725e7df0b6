#pragma once
#include "engine/object/Node.h"

// Marks a place on which only some things may be dropped: those that have one of its keys.
class PlacingArea : public Component {
  FIELDS(Component, Snap, KeyPair)
 public:
  bool Snap = false;                     // what is dropped shall sit in its middle
  std::vector<std::string> KeyPair{""};  // never none: then it is the empty key

  void Started() override {
    if (KeyPair.empty()) KeyPair = {""};
  }

  // Whether they have one in common
  bool KeyPairChecker(const std::vector<std::string>& keys) const;
};
