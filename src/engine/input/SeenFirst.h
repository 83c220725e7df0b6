#pragma once
#include "engine/object/Node.h"

// On a button whose tap can't be taken back, as it pays: <Button SeenFirst=""/>. When it appears by itself where
// somebody taps now and then, as to hurry something on, it is seen for a while before it is heard.
class SeenFirst final : public Component {
  FIELDS(Component)
 public:
  void Activated() override;
  bool HasJustCome() const;

 private:
  double shownAt = 0;
};

// A finger there would meet one that is not heard yet.
bool HasJustComeUnder(Vec2 at);
