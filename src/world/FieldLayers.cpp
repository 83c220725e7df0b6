#include "world/FieldLayers.h"

#include "engine/physics/Body.h"
#include "engine/physics/PhysicsLayers.h"

namespace {

// Before any file is read that has colliders.
[[maybe_unused]] const bool areNamed = (NamePhysicsLayers(TableOf(FieldLayer{})), true);

constexpr std::pair<FieldLayer, FieldLayer> meetings[] = {
    {FieldLayer::Feet, FieldLayer::Default},    {FieldLayer::Feet, FieldLayer::Wall},
    {FieldLayer::Feet, FieldLayer::PlayerWall}, {FieldLayer::Feet, FieldLayer::SkillThroughWall},
    {FieldLayer::Skill, FieldLayer::Unit},      {FieldLayer::Skill, FieldLayer::Wall},
};

}  // namespace

void SetUpFieldLayers() {
  static const bool isDone = [] {
    int count = int(TableOf(FieldLayer{}).All().size());
    for (int one = 0; one < count; one++) {
      for (int other = one; other < count; other++) Physics().SetMeeting(one, other, false);
    }
    for (auto [one, other] : meetings) Physics().SetMeeting(int(one), int(other), true);
    return true;
  }();
  (void)isDone;
}
