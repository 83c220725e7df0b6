#include "engine/physics/Collider.h"

REGISTER(BoxCollider)
REGISTER(CircleCollider)
REGISTER(CapsuleCollider)
REGISTER(PolygonCollider)

void Collider::Activated() {
  body = node->GetInParents<Body>();
  if (!body) body = node->Add<Body>();
  shape = Physics().Add(body->Id(), Hull::Circle(0), physicsLayer.number, solid);
  body->colliders.push_back(this);
  Refresh();
}

void Collider::Deactivated() {
  if (body) std::erase(body->colliders, this);
  Physics().Remove(shape);
}

void Collider::Refresh() {
  place = {{0, 0}, {0, 0}, {0, 0}};
  if (IsActive()) TakeForm();
}

void Collider::TakeForm() {
  Matrix now;
  const Node* above = node;
  for (; above && above != body->node; above = above->Parent()) now = above->LocalMatrix() * now;
  if (!above) {  // it has been moved to another body
    Deactivated();
    return Activated();
  }
  Matrix turn = body->node->GlobalMatrix();
  turn.origin = {};
  now = turn * now;
  if (now == place) return;
  place = now;
  Physics().SetShape(shape, Placed(Form(), place));
}

Rect Collider::Area() const {
  Rect area = node->LocalRect();
  return area.width == 0 && area.height == 0 ? Rect{-0.5f, -0.5f, 1, 1} : area;
}

Shape BoxCollider::Form() const { return Hull::Box(Area().Size(), Area().Center()); }

Shape CircleCollider::Form() const {
  Rect area = Area();
  return Hull::Circle(std::min(area.width, area.height) / 2, area.Center());
}

Shape CapsuleCollider::Form() const {
  Rect area = Area();
  float radius = std::min(area.width, area.height) / 2;
  Vec2 half = area.Size() / 2 - Vec2{radius, radius};
  return Hull::Capsule(area.Center() - half, area.Center() + half, radius);
}

Shape PolygonCollider::Form() const { return Hull::Polygon(points); }
