#pragma once
// What a buff looks like on the body of its unit: components of the effect's file.
#include <vector>

#include "engine/figures/Clips.h"
#include "engine/figures/SkeletonPlayer.h"
#include "net/messages/Names.h"

// Shows how often a buff has piled up as one moment of a clip, whose end is `maxStack`.
class BuffStackController : public Component {
  FIELDS(Component, animator, stack, maxStack)
 public:
  Maybe<Clips> animator;  // else the first at or below its node
  int stack = 0, maxStack = 1;

  void Refresh();
  void Started() override { Refresh(); }

 private:
  std::string state;  // the clip
};

class UnitBuff : public Component {
  FIELDS(Component, spines, stackController)
 public:
  std::vector<Ref<SkeletonPlayer>> spines;
  Maybe<BuffStackController> stackController;

  void Refresh(const network::TBuff& buff);
  void Animate();  // the buff has just cast a skill

 private:
  std::string animation;
};
