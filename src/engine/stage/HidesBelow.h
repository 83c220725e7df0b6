#pragma once
// Marks a picture that nothing shows through, except near its edges: what lies behind it is not painted.
//
//   <Image picture="window" HidesBelow.inset="40"/>
#include <vector>

#include "engine/object/Node.h"

class HidesBelow : public Component {
  FIELDS(Component, inset)
 public:
  float inset = 0;

  static const std::vector<HidesBelow*>& Shown() { return shown; }

  void Activated() override { shown.push_back(this); }
  void Deactivated() override { std::erase(shown, this); }

 private:
  static inline std::vector<HidesBelow*> shown;
};
