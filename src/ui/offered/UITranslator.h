#pragma once
#include "engine/object/Node.h"

// Writes the text of a key into the label on its node, once, and can make a node as large as the words.
class UITranslator : public Component {
  FIELDS(Component, key, traSetTarget, shouldTraceWidth, shouldTraceHeight, additionalSize, maxTargetSize)
 public:
  std::string key;
  Maybe<Node> traSetTarget;
  bool shouldTraceWidth = false, shouldTraceHeight = false;
  Vec2 additionalSize;
  Vec2 maxTargetSize{-1, -1};  // no bound unless both are 0 or more

  void Created() override;
  void Fit();

 private:
  bool isStarted = false;
};
