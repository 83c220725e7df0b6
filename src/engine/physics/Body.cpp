#include "engine/physics/Body.h"

#include <unordered_map>

#include "engine/base/Guard.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/physics/Collider.h"

REGISTER(Body)

// What the frame loop does with all active bodies.
struct BodyLoop {
  static inline std::vector<Body*> bodies;

  static void Begin() {
    for (Body* body : bodies) body->ShowAt(1);
  }
  static void Step() {
    for (size_t i = 0; i < bodies.size(); ++i) {
      bodies[i]->TakePlace();
      bodies[i]->TakeFields();
    }
    Physics().Move(Time().step);
    for (Body* body : bodies) body->ShowAt(1);
    Physics().TellContacts();
  }
  static void Settle() {
    for (Body* body : bodies) body->ShowAt(PhysicsShare());
  }

  static bool HearsContacts(const Component& component) {
    static std::unordered_map<const ComponentType*, bool> known;  // asked for each contact of each step
    const auto [type, isNew] = known.try_emplace(&component.Type());
    if (isNew) type->second = dynamic_cast<const ContactHooks*>(&component);
    return type->second;
  }

  static void Tell(const Contact& contact) {
    static constexpr void (ContactHooks::* hooks[])(const Contact&) = {
        &ContactHooks::ContactBegan, &ContactHooks::ContactLasts, &ContactHooks::ContactEnded};
    Ref<Node> node = contact.self.node;
    for (size_t i = 0; node && i < node->Components().size();) {
      Component* component = node->Components()[i];
      if (component->IsEnabled() && HearsContacts(*component)) {
        auto* listener = dynamic_cast<ContactHooks*>(component);
        Guard(component->TypeName(), "a contact", [&] { (listener->*hooks[contact.phase])(contact); });
      }
      // It may have removed itself or one before it.
      if (i < node->Components().size() && node->Components()[i] == component) ++i;
    }
  }
};

PhysicsWorld& Physics() {
  static PhysicsWorld& world = *[] {
    Every(Moment::Clocks, BodyLoop::Begin);
    Every(Moment::Physics, BodyLoop::Step);
    Every(Moment::Settle, BodyLoop::Settle);
    auto* made = new PhysicsWorld;
    made->hear = BodyLoop::Tell;
    return made;
  }();
  return world;
}

Body::~Body() { Physics().Remove(id); }

BodyId Body::Id() {
  if (!Physics().Has(id)) {
    NotePlace();
    id = Physics().Add(kind, found, node);
    Physics().SetEnabled(id, IsEnabled());
  }
  return id;
}

void Body::Activated() {
  Physics().SetEnabled(Id(), true);
  NotePlace();
  Physics().Place(id, found);
  BodyLoop::bodies.push_back(this);
}

void Body::Deactivated() {
  Physics().SetEnabled(id, false);
  std::erase(BodyLoop::bodies, this);
}

void Body::MoveTo(Vec2 position) {
  TakePlace();
  Physics().MoveTo(Id(), position);
}

Vec2 Body::Position() {
  TakePlace();
  return Physics()[Id()].position;
}

std::span<const Vec2> Body::Normals() { return Physics()[Id()].normals; }

void Body::TakePlace() {
  if (FollowParent()) return;
  NotePlace();
  Physics().Place(Id(), found);
}

void Body::NotePlace() {
  found = shown = node->GlobalPosition();
  foundInParent = node->Position();
}

// What its parent carries along keeps its own motion. False when code has put it elsewhere.
bool Body::FollowParent() {
  Vec2 now = node->GlobalPosition();
  if (now == found) return true;
  if (node->Position() != foundInParent || !Physics().Has(id)) return false;
  Physics().Shift(id, now - found);
  shown += now - found;
  found = now;
  return true;
}

void Body::TakeFields() {
  Physics().SetKind(id, kind);
  Physics().SetVelocity(id, velocity);
  for (size_t i = colliders.size(); i-- > 0;) colliders[i]->TakeForm();  // one may leave
}

void Body::ShowAt(float share) {
  if (kind == BodyKind::Static || !FollowParent()) return;
  const BodyState& state = Physics()[id];
  Vec2 place = Lerp(state.before, state.position, share);
  if (place == shown) return;
  node->SetGlobalPosition(place);
  NotePlace();
  shown = place;
}
