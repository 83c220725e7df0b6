#pragma once
// What becomes as large as a text elsewhere. What the text stands on needs none of this: it grows with it by itself.
#include "engine/elements/Label.h"

class TextSizeFitter : public Component {
  FIELDS(Component, target, additionalSize, minWidth, minHeight, maxWidth, maxHeight, fitWidth, fitHeight)
 public:
  Maybe<Label> target;
  Vec2 additionalSize;
  float minWidth = -1, minHeight = -1;
  float maxWidth = -1, maxHeight = -1;  // above 0 only
  bool fitWidth = true, fitHeight = true;

  void Fit();
  void SetMaxHeight(float height);

  void Started() override {
    if (target) Fit();
  }
  void Follow() override;  // when the words have changed

 private:
  Vec2 fitted;  // what the words wished then
};

class TextBackground : public Component {
  FIELDS(Component, targetText, AdditionalSize, minWidth, minHeight, maxWidth, maxHeight)
 public:
  Maybe<Label> targetText;
  Vec2 AdditionalSize;
  float minWidth = -1, minHeight = -1;
  float maxWidth = -1, maxHeight = -1;  // above 0 only

  void Follow() override;
};
