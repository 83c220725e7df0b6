#pragma once
// The shapes of a body, which follow their nodes in place, rotation and size. They belong to the nearest Body from
// their node upwards; without any, their node becomes a static one. So an area on a unit that wants to hear of its own
// contacts needs a Body of its own.
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsLayers.h"

class Collider : public Component {
  FIELDS(Component, physicsLayer, solid)
 public:
  PhysicsLayer physicsLayer;  // these two count from the next activation on
  bool solid = false;

  // For who changes another field while it is active.
  void Refresh();
  // The smallest upright rectangle around it, in the world.
  Rect Bounds() const { return BoundsOf(Placed(Form(), node->GlobalMatrix())); }

  void Activated() override;
  void Deactivated() override;
  void Resized() override { Refresh(); }

 protected:
  // Seen from the node's pivot, in its own units.
  virtual Shape Form() const = 0;
  // The node's rectangle; 1 by 1 for a node without a size.
  Rect Area() const;

 private:
  friend class Body;
  void TakeForm();

  Ref<Body> body;
  ShapeId shape;
  Matrix place;  // seen from the body, but as large and turned as in the world
};

// These three fill the rectangle of their node.
class BoxCollider : public Collider {
  Shape Form() const override;
};
class CircleCollider : public Collider {
  Shape Form() const override;
};
class CapsuleCollider : public Collider {
  Shape Form() const override;
};

class PolygonCollider : public Collider {
  FIELDS(Collider, points)
 public:
  std::vector<Vec2> points;  // their hull counts; it has 8 corners at most

 private:
  Shape Form() const override;
};
