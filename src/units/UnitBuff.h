#pragma once
// What a buff looks like on the body of its unit: a component of the effect's file.
#include <vector>

#include "engine/figures/SkeletonPlayer.h"

namespace network {
class TBuff;
}

class UnitBuff : public Component {
  FIELDS(Component, spines, stacks)
 public:
  std::vector<Ref<SkeletonPlayer>> spines;
  std::vector<Ref<Node>> stacks;  // as many of them show as the buff has piled up

  void Refresh(const network::TBuff& buff);
  void Animate();  // the buff has just cast a skill

 private:
  std::string animation;
};
