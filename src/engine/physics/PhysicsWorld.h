#pragma once
// Bodies on a plane that move, and tell what they touch. Nothing is pushed, except that solids stop a sliding body: the
// player's own unit.
#include <array>
#include <functional>
#include <optional>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/object/Object.h"
#include "engine/physics/BoxGrid.h"
#include "engine/physics/Shape.h"
#include "engine/physics/Slots.h"

class Node;

// Static: a wall, or an area that waits for others; two of them never touch.
// Placed: goes where it is told to.
// Sliding: has a velocity and slides along solids.
// Flying: has a velocity and passes through everything. However fast, it touches all that lies on its way.
ENUM(BodyKind, Static, Placed, Sliding, Flying)

struct BodyId : SlotId {};
struct ShapeId : SlotId {};

struct BodyState {
  BodyKind kind = BodyKind::Static;
  Vec2 position, before;      // after and before the last step
  Vec2 velocity;              // units a second
  std::vector<Vec2> normals;  // of the solids that a sliding body leans on: away from them
};

// A shape and its body. They may be gone by the time that somebody hears of them.
struct FoundShape {
  BodyId body;
  ShapeId shape;
  Ref<Node> node;  // the body's
};

struct Contact {
  enum Phase { Began, Lasts, Ended };  // Lasts comes with each step after the first

  Phase phase;
  FoundShape self, other;  // both sides hear of it, each as `self`, as long as they exist
  bool solid;              // both are; only then there are a point and a normal
  Vec2 point, normal;      // away from the other
};

struct RayHit : FoundShape {
  float distance;
  Vec2 point, normal;  // away from what was hit
};

class PhysicsWorld {
 public:
  static constexpr uint32_t AllLayers = ~0u;
  static constexpr float Unlimited = 1e6f;
  static constexpr size_t MostNormals = 16;

  PhysicsWorld() { metLayers.fill(AllLayers); }

  // --- bodies and their shapes. Ids of what was removed throw, except in Has and Remove.
  BodyId Add(BodyKind kind, Vec2 position, Ref<Node> node = nullptr);
  void Remove(BodyId id);
  bool Has(BodyId id) const { return bodies.Has(id); }
  const BodyState& operator[](BodyId id) const { return bodies[id]; }
  void SetKind(BodyId id, BodyKind kind);
  void SetEnabled(BodyId id, bool enabled);
  void SetVelocity(BodyId id, Vec2 velocity) { bodies[id].velocity = velocity; }
  void Place(BodyId id, Vec2 position);                                    // at once
  void Shift(BodyId id, Vec2 by);                                          // at once, with its last step and its next
  void MoveTo(BodyId id, Vec2 position) { bodies[id].target = position; }  // within the next step

  // The shape is seen from the body's position, and lies in one of 32 layers. Sectors are never solid.
  ShapeId Add(BodyId body, const Shape& shape, int layer = 0, bool solid = false);
  void Remove(ShapeId id);
  bool Has(ShapeId id) const { return shapes.Has(id); }
  void SetShape(ShapeId id, const Shape& shape);
  void SetMeeting(int layer, int other, bool meet);  // at first all layers meet

  // --- a step has two halves. Everything moves ...
  void Move(float seconds);
  // ... then `hear` is called with what touches, and may move, add and remove anything. Contacts that ended come first,
  // the others in the order in which their shapes were made; those of a flying one in the order in which it met them.
  void TellContacts();
  std::function<void(const Contact&)> hear;

  // --- questions about the shapes in some layers (a bit each) as they stand now
  // All that touch the area, in the order in which they were made. A point is a circle without radius.
  void Find(const Shape& area, uint32_t layers, std::vector<FoundShape>& found) const;
  // The first solid that a ray meets, or a circle on its way.
  std::optional<RayHit> Cast(Vec2 from, Vec2 direction, float length = Unlimited, uint32_t layers = AllLayers,
                             float radius = 0) const;

 private:
  static constexpr uint32_t None = ~0u;

  struct BodyRecord : BodyState {
    bool enabled = true;
    std::optional<Vec2> target;
    Ref<Node> node;
    uint32_t firstShape = None;
  };
  // Two shapes that touch. The first has looked for the second.
  struct Encounter {
    uint32_t shape;  // the second
    float time;      // within the step, from 0 to 1
    bool solid;
    Vec2 point, normal;
  };
  struct Pair {
    std::array<FoundShape, 2> sides;
    std::array<uint32_t, 2> presences;
    Encounter met;
    std::array<bool, 2> told{false, false};
    bool lasts = false;
  };
  struct ShapeRecord {
    uint32_t body;
    Shape shape;
    Rect bounds;
    int layer;
    bool solid;
    uint64_t age;
    bool present = false;    // its body is enabled
    uint32_t presences = 0;  // a contact does not outlast one of them
    uint32_t nextOfBody = None;
    uint32_t firstPair = 0, pairCount = 0;  // those for which it looked
    Pair* knownPair = nullptr;
  };

  void RefreshShapes(const BodyRecord& body);
  void Refresh(uint32_t shape);
  FoundShape Describe(uint32_t shape) const;

  void Slide(BodyRecord& body, Vec2 wish);
  float FreeWay(const BodyRecord& body, Vec2 way, Vec2& wall) const;
  void PushOut(BodyRecord& body);
  template <class Visit>
  void ForObstacles(const BodyRecord& body, Vec2 way, Visit visit) const;

  void FindPairs();
  void FindEncounters(const ShapeRecord& shape);
  bool LooksFor(const ShapeRecord& shape, const ShapeRecord& other) const;
  bool Meets(const ShapeRecord& shape, const ShapeRecord& other, Encounter& met) const;
  void Tell(const Pair& pair, int side, Contact::Phase phase) const;
  bool StillTouch(const Pair& pair) const;

  Slots<BodyRecord, BodyId> bodies;
  Slots<ShapeRecord, ShapeId> shapes;
  std::vector<ShapeId> byAge;
  uint64_t shapesMade = 0;
  std::array<uint32_t, 32> metLayers;  // of each layer, a bit each
  BoxGrid grid;
  std::vector<Pair> pairs, oldPairs;
  std::vector<Encounter> encounters;
};
