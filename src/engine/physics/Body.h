#pragma once
// What moves in the field and touches other things. Its shape are the colliders on its node and below.
#include <span>

#include "engine/object/Node.h"
#include "engine/physics/PhysicsWorld.h"

class Collider;

// The one world in which all bodies live: for ray casts and other questions, and to say which layers meet.
PhysicsWorld& Physics();

class Body : public Component {
  FIELDS(Component, kind, velocity)
 public:
  BodyKind kind = BodyKind::Static;
  Vec2 velocity;  // of a sliding or flying body

  // Where code puts the node, there the body is at once. This moves it within the next physics step instead, and shows
  // it on its way; a static body stays.
  void MoveTo(Vec2 position);
  // From the end of a frame's physics steps until the next frame the node is shown between the last two steps, but this
  // is the place after the last one.
  Vec2 Position();
  // Of the solids that a sliding body leans on: away from them.
  std::span<const Vec2> Normals();

  ~Body() override;
  void Activated() override;
  void Deactivated() override;

 private:
  friend class Collider;
  friend struct BodyLoop;

  BodyId Id();
  void TakePlace();
  void NotePlace();
  bool FollowParent();
  void TakeFields();
  void ShowAt(float share);

  BodyId id;
  std::vector<Collider*> colliders;  // the active ones
  Vec2 shown, found;                 // where the node was put last, and where it then was
  Vec2 foundInParent;
};

// What components on the node of a body hear of its contacts: they derive from this beside Component.
class ContactHooks {
 public:
  virtual void ContactBegan(const Contact& contact) {}
  virtual void ContactLasts(const Contact& contact) {}  // each physics step after the first
  virtual void ContactEnded(const Contact& contact) {}

 protected:
  ~ContactHooks() = default;
};

// The T on the node of the other body; nullptr when it has none, or is gone.
template <class T>
T* Other(const Contact& contact) {
  Node* node = contact.other.node.Get();
  return node ? node->Get<T>() : nullptr;
}
