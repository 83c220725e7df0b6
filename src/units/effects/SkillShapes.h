#pragma once
// What gives a skill its shape on the field. All of it begins anew whenever its node is shown, as shots are used again.
#include "data/UnitEffects.h"
#include "engine/figures/Clips.h"
#include "engine/figures/Meshes.h"
#include "engine/physics/Collider.h"

// The area of a FanMesh: from straight up, clockwise by `theta` radians.
class FanCollider2D : public Collider {
  FIELDS(Collider, outerRadius, innerRadius, theta)
 public:
  float outerRadius = 1, innerRadius = 0, theta = 1;

 private:
  Shape Form() const override;
};

// Changes all fans at and below its node in the course of the clip that plays there or above.
//   <Node FanMotion.theta="0:0 0.3:6.28" FanMotion.outerRadius="3 7">
class FanMotion : public Component {
  FIELDS(Component, outerRadius, innerRadius, theta)
 public:
  Curve<float> outerRadius, innerRadius, theta;

  void Created() override;
  void LateUpdate() override;

 private:
  Ref<Clips> clips;
  std::vector<Ref<FanMesh>> meshes;
  std::vector<Ref<FanCollider2D>> colliders;
};

// Lets the beams at and below its node reach to the right until something stands in their way.
class RaycastBasedMesh : public Component {
  FIELDS(Component, targetTransform, targetLayer, minDistance, trFollowStartPos, trFollowEndPos, area)
 public:
  Maybe<Node> targetTransform;  // from where the way is looked at; else its own node
  PhysicsLayers targetLayer;
  float minDistance = 10;  // the length when nothing is there
  Maybe<Node> trFollowStartPos, trFollowEndPos;
  Maybe<Node> area;  // gets as wide as the beam is long: its collider

  void Created() override;
  void LateUpdate() override;

 private:
  std::vector<Ref<Beam>> beams;
};

// Sends copies of `obj` in waves to the first unit of these kinds that is on the field.
class UnitTargetEmitter : public Component {
  FIELDS(Component, position, targetUnitDataIDs, obj, period, speed, waveAmp, wavePeriod, destroyDelay)
 public:
  UnitSkinPosition position = UnitSkinPosition::NONE;  // on its body
  std::vector<int> targetUnitDataIDs;
  Maybe<Node> obj;
  float period = 1, speed = 1, waveAmp = 0, wavePeriod = 1, destroyDelay = 0;

  void Activated() override { obj->SetActive(false); }
  void LateUpdate() override;
  void Deactivated() override;

 private:
  struct Copy {
    Ref<Node> node;
    double phase;
    std::optional<double> goneAt;  // once it has arrived
  };
  std::optional<Vec2> FindAim() const;
  bool Fly(Copy& copy, Vec2 aim) const;  // false when it is there

  std::vector<Copy> copies;
  double nextSpawnAt = 0;
};

// A circle on the ground that grows for `timer` seconds to the size that its file gives it, and shrinks for as long.
// With `opacity` it keeps its size and fades instead; with `plusAndMinus` it first fades in.
class ProjectorMaterialChanger : public Component {
  FIELDS(Component, timer, opacity, plusAndMinus)
 public:
  float timer = 2;
  bool opacity = false, plusAndMinus = false;

  void Check();  // it shrinks from now on

  void Created() override { fullScale = node->Scale(); }
  void Activated() override;
  void Update() override;

 private:
  void Show();

  Vec2 fullScale;
  float time = 0;  // of its phase
  bool isShrinking = false;
};
