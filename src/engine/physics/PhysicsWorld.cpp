/*
 * Keeps bodies with their shapes, moves them step by step and finds out who touches whom. Move
 * brings the bodies to their new places, lets the sliding ones slide among solids and then
 * compares the shapes that the grid reports as near; TellContacts afterwards hands the outcome to
 * hear. Both share pairs and oldPairs, which each Move replaces: an end not told before the next
 * Move is lost, and hear must not call Move. The grid holds a box over the last way of each
 * enabled shape, so whatever changes a position has to refresh the shapes.
 */
#include "engine/physics/PhysicsWorld.h"

#include <algorithm>
#include <span>
#include <stdexcept>

// A sliding body keeps this distance from solids, and leans on those that are nearer than twice of it.
constexpr float Space = 0.005f, Leaning = 2 * Space;

// What the bounds pass over on their way.
static Rect Covered(const Rect& bounds, Vec2 from, Vec2 to) {
  // The margin makes the grid also report solids that are near without touching, which PushOut and
  // Meets have to see.
  Vec2 min{std::min(from.x, to.x) - Leaning, std::min(from.y, to.y) - Leaning};
  Vec2 max{std::max(from.x, to.x) + Leaning, std::max(from.y, to.y) + Leaning};
  return Rect::Between(bounds.Min() + min, bounds.Max() + max);
}

static void CheckLayer(int layer) {
  if (layer < 0 || layer >= 32) throw std::invalid_argument("there are 32 layers");
}

// What is left of the wish along one of the walls without pushing into another; nothing in a corner.
static Vec2 Along(std::span<const Vec2> walls, Vec2 wish) {
  for (Vec2 wall : walls) {
    // Takes away the part of the wish that points into the wall, whose normal has length 1. A wish
    // of (3, -4) on a floor with the normal (0, 1) leaves (3, 0).
    Vec2 way = wish - wall * Dot(wish, wall);
    if (std::ranges::all_of(walls, [&](Vec2 other) { return Dot(way, other) >= -1e-3f * way.Length(); })) return way;
  }
  return {};
}

// --- bodies and their shapes

BodyId PhysicsWorld::Add(BodyKind kind, Vec2 position, Ref<Node> node) {
  BodyRecord body;
  body.kind = kind;
  body.position = body.before = position;
  body.node = node;
  return bodies.Add(std::move(body));
}

void PhysicsWorld::Remove(BodyId id) {
  if (!Has(id)) return;
  while (bodies[id].firstShape != None) Remove(shapes.IdOf(bodies[id].firstShape));
  bodies.Remove(id);
}

void PhysicsWorld::SetKind(BodyId id, BodyKind kind) { bodies[id].kind = kind; }

void PhysicsWorld::SetEnabled(BodyId id, bool enabled) {
  BodyRecord& body = bodies[id];
  body.enabled = enabled;
  RefreshShapes(body);
}

void PhysicsWorld::Place(BodyId id, Vec2 position) {
  BodyRecord& body = bodies[id];
  // With both places equal the jump covers no way, so a flying body touches nothing between the
  // old place and the new.
  body.position = body.before = position;
  body.target.reset();
  RefreshShapes(body);
}

void PhysicsWorld::Shift(BodyId id, Vec2 by) {
  BodyRecord& body = bodies[id];
  body.position += by;
  body.before += by;
  if (body.target) *body.target += by;
  RefreshShapes(body);
}

ShapeId PhysicsWorld::Add(BodyId body, const Shape& shape, int layer, bool solid) {
  CheckLayer(layer);
  BodyRecord& owner = bodies[body];
  // Solids are read with std::get as hulls, which would throw on a sector.
  solid &= std::holds_alternative<Hull>(shape);
  ShapeId id = shapes.Add({body.slot, shape, BoundsOf(shape), layer, solid, shapesMade++});
  uint32_t* last = &owner.firstShape;
  while (*last != None) last = &shapes[*last].nextOfBody;
  *last = id.slot;
  byAge.push_back(id);
  Refresh(id.slot);
  return id;
}

// The shape is unlinked before its record goes, since the record holds the rest of the body's
// list. byAge keeps the id until the next FindPairs.
void PhysicsWorld::Remove(ShapeId id) {
  if (!Has(id)) return;
  uint32_t* link = &bodies[shapes[id].body].firstShape;
  while (*link != id.slot) link = &shapes[*link].nextOfBody;
  *link = shapes[id].nextOfBody;
  grid.Remove(id.slot);
  shapes.Remove(id);
}

void PhysicsWorld::SetShape(ShapeId id, const Shape& shape) {
  ShapeRecord& record = shapes[id];
  record.shape = shape;
  record.bounds = BoundsOf(shape);
  record.solid &= std::holds_alternative<Hull>(shape);
  Refresh(id.slot);
}

void PhysicsWorld::SetMeeting(int layer, int other, bool meet) {
  CheckLayer(layer);
  CheckLayer(other);
  // Kept the same in both directions, because only one of two shapes looks for the other, by its
  // own layer.
  for (auto [one, two] : {std::pair(layer, other), std::pair(other, layer)}) {
    metLayers[one] = meet ? metLayers[one] | 1u << two : metLayers[one] & ~(1u << two);
  }
}

void PhysicsWorld::RefreshShapes(const BodyRecord& body) {
  for (uint32_t shape = body.firstShape; shape != None; shape = shapes[shape].nextOfBody) Refresh(shape);
}

void PhysicsWorld::Refresh(uint32_t slot) {
  ShapeRecord& shape = shapes[slot];
  const BodyRecord& body = bodies[shape.body];
  if (body.enabled) {
    grid.Put(slot, shape.layer, Covered(shape.bounds, body.before, body.position));
  } else if (shape.present) {
    grid.Remove(slot);
    // A pair remembers the presences of its shapes, so a body switched off and on between two
    // steps ends its old contacts and begins new ones.
    ++shape.presences;
  }
  shape.present = body.enabled;
}

FoundShape PhysicsWorld::Describe(uint32_t slot) const {
  uint32_t body = shapes[slot].body;
  return {bodies.IdOf(body), shapes.IdOf(slot), bodies[body].node};
}

// --- motion

void PhysicsWorld::Move(float seconds) {
  bodies.ForEach([&](BodyRecord& body) {
    if (body.kind == BodyKind::Static || !body.enabled) return;
    body.before = body.position;
    body.position = body.target.value_or(body.position);
    body.target.reset();
    if (body.kind == BodyKind::Flying) body.position += body.velocity * seconds;
    RefreshShapes(body);
  });
  bodies.ForEach([&](BodyRecord& body) {  // among solids that have moved
    if (body.kind != BodyKind::Sliding || !body.enabled) return;
    Slide(body, body.velocity * seconds);
    PushOut(body);
    RefreshShapes(body);
  });
  FindPairs();
}

// Calls visit(hull, obstacle), both seen from the body, for solids that may stand in its way.
template <class Visit>
void PhysicsWorld::ForObstacles(const BodyRecord& body, Vec2 way, Visit visit) const {
  for (uint32_t slot = body.firstShape; slot != None; slot = shapes[slot].nextOfBody) {
    const ShapeRecord& shape = shapes[slot];
    if (!shape.solid || !shape.present) continue;
    Rect area = Covered(shape.bounds, body.position, body.position + way);
    grid.Find(area, metLayers[shape.layer], [&](uint32_t otherSlot) {
      const ShapeRecord& other = shapes[otherSlot];
      const BodyRecord& otherBody = bodies[other.body];
      bool stands = otherBody.kind == BodyKind::Static || otherBody.kind == BodyKind::Placed;
      if (!other.solid || !stands) return;
      Shape obstacle = Shifted(other.shape, otherBody.position - body.position);
      visit(std::get<Hull>(shape.shape), std::get<Hull>(obstacle));
    });
  }
}

// Goes in up to three straight stretches. A wish of (3, -4) that a floor stops after 2 of 5 leaves
// 0.6 of the time, so the next stretch is (3, 0) * 0.6 = (1.8, 0). Each time the full wish is
// turned along the walls met so far, not what the last turn left of it.
void PhysicsWorld::Slide(BodyRecord& body, Vec2 wish) {
  std::array<Vec2, 3> walls;
  Vec2 way = wish;
  float left = 1;  // the share of the step's time
  for (size_t count = 0; count < walls.size() && way.LengthSquared() > 1e-12f; ++count) {
    Vec2& wall = walls[count];
    float length = way.Length(), free = FreeWay(body, way, wall);
    body.position += way * (free / length);
    if (free == length) return;
    left *= 1 - free / length;
    way = Along(std::span(walls).first(count + 1), wish) * left;
  }
}

// How far the body gets; if not all the way, `wall` becomes the normal of what stops it.
float PhysicsWorld::FreeWay(const BodyRecord& body, Vec2 way, Vec2& wall) const {
  float free = way.Length();
  Vec2 direction = way / free;
  ForObstacles(body, way, [&](const Hull& hull, Hull& obstacle) {
    // Stops the body at half of Space; PushOut then brings it to the full distance.
    obstacle.radius += Space / 2;
    Separation gap = SeparationOf(hull, obstacle);
    bool pushes = Dot(direction, gap.normal) < -1e-3f;
    // Within the margin the distance until touch is 0, so without this line a body that goes along
    // a wall or away from it would stick.
    if (gap.distance <= 0 && !pushes) return;
    float distance = DistanceUntilTouch(hull, direction, free, obstacle);
    if (distance >= free) return;
    free = distance;
    Shape there = Shifted(hull, direction * distance);
    wall = SeparationOf(std::get<Hull>(there), obstacle).normal;
  });
  return free;
}

void PhysicsWorld::PushOut(BodyRecord& body) {
  for (int round = 0; round < 8; ++round) {
    // The threshold lies a little below Space, so that rounding after a push does not cause
    // another. A gap of 0.002 is widened by 0.003, an overlap of 0.1 by 0.105. Each round treats
    // only the nearest solid, because its push changes the distance to the others.
    Separation nearest{Space * 0.99f, {}};
    ForObstacles(body, {}, [&](const Hull& hull, const Hull& obstacle) {
      Separation gap = SeparationOf(hull, obstacle);
      if (gap.distance < nearest.distance) nearest = gap;
    });
    if (nearest.normal == Vec2{}) break;
    body.position += nearest.normal * (Space - nearest.distance);
  }
  body.normals.clear();
  ForObstacles(body, {}, [&](const Hull& hull, const Hull& obstacle) {
    Separation gap = SeparationOf(hull, obstacle);
    if (gap.distance <= Leaning && body.normals.size() < MostNormals) body.normals.push_back(gap.normal);
  });
}

// --- contacts

void PhysicsWorld::FindPairs() {
  std::swap(pairs, oldPairs);
  pairs.clear();
  std::erase_if(byAge, [&](ShapeId id) { return !Has(id); });
  for (ShapeId id : byAge) {
    ShapeRecord& shape = shapes[id];
    // Here firstPair and pairCount still count in oldPairs; they are overwritten below. The shapes
    // touched before get a mark that leads to the old pair, so an encounter is recognised without
    // a search.
    auto old = std::span(oldPairs).subspan(shape.firstPair, shape.pairCount);
    for (Pair& pair : old) {
      if (StillTouch(pair)) shapes[pair.sides[1].shape].knownPair = &pair;
    }
    shape.firstPair = uint32_t(pairs.size());
    FindEncounters(shape);
    for (const Encounter& met : encounters) {
      const ShapeRecord& other = shapes[met.shape];
      Pair pair{{Describe(id.slot), Describe(met.shape)}, {shape.presences, other.presences}, met};
      if (other.knownPair) {
        pair.told = other.knownPair->told;
        other.knownPair->lasts = true;
      }
      pairs.push_back(pair);
    }
    shape.pairCount = uint32_t(pairs.size()) - shape.firstPair;
    // Goes by slot, as an id would throw if that shape has been removed. A mark left behind would
    // mislead the next shape that looks.
    for (Pair& pair : old) shapes[pair.sides[1].shape.slot].knownPair = nullptr;
  }
}

void PhysicsWorld::FindEncounters(const ShapeRecord& shape) {
  encounters.clear();
  const BodyRecord& body = bodies[shape.body];
  if (!shape.present || body.kind == BodyKind::Static) return;
  grid.Find(Covered(shape.bounds, body.before, body.position), metLayers[shape.layer], [&](uint32_t other) {
    if (!LooksFor(shape, shapes[other])) return;
    Encounter met{.shape = other};
    if (Meets(shape, shapes[other], met)) encounters.push_back(met);
  });
  std::ranges::sort(encounters, {}, [&](const Encounter& met) { return std::pair(met.time, shapes[met.shape].age); });
}

// Of two that may touch one looks for the other: what flies, else what moves, else the older one.
bool PhysicsWorld::LooksFor(const ShapeRecord& shape, const ShapeRecord& other) const {
  if (shape.body == other.body) return false;
  BodyKind kind = bodies[shape.body].kind, otherKind = bodies[other.body].kind;
  // The looker is not static, as FindEncounters returns early for those. Of two shapes that are
  // not static exactly one looks, so no pair is found twice.
  if (otherKind == BodyKind::Static) return true;
  bool flies = kind == BodyKind::Flying, otherFlies = otherKind == BodyKind::Flying;
  return flies != otherFlies ? flies : shape.age < other.age;
}

bool PhysicsWorld::Meets(const ShapeRecord& shape, const ShapeRecord& other, Encounter& met) const {
  const BodyRecord &body = bodies[shape.body], &otherBody = bodies[other.body];
  Vec2 from = body.position, otherFrom = otherBody.position, way;
  // Only a flying body sweeps its way, relative to the other: if it goes 10 to the right and the
  // other 2, the way is 8, and a touch after 2 has the time 0.25. The rest are compared where they
  // stand now, at time 0.
  if (body.kind == BodyKind::Flying) {
    from = body.before;
    otherFrom = otherBody.before;
    way = (body.position - from) - (otherBody.position - otherFrom);
  }
  float length = way.Length();
  Vec2 direction = way.Normalized();
  Shape there = Shifted(other.shape, otherFrom - from);
  met.solid = shape.solid && other.solid;
  // Sliding bodies are held at Space from solids and would otherwise not touch them.
  if (met.solid) std::get<Hull>(there).radius += Leaning;
  float distance = DistanceUntilTouch(shape.shape, direction, length, there);
  if (distance == NeverTouches) return false;
  met.time = length > 0 ? distance / length : 0;
  if (met.solid) {
    Shape here = Shifted(shape.shape, direction * distance);
    met.normal = SeparationOf(std::get<Hull>(here), std::get<Hull>(there)).normal;
    // The point is found on the grown surface, so Leaning is taken off again.
    met.point = from + TouchingPoint(std::get<Hull>(here), std::get<Hull>(there), met.normal) - met.normal * Leaning;
  }
  return true;
}

void PhysicsWorld::TellContacts() {
  for (const Pair& pair : oldPairs) {
    if (pair.lasts) continue;
    for (int side : {0, 1}) {
      if (pair.told[side] && Has(pair.sides[side].body)) Tell(pair, side, Contact::Ended);
    }
  }
  for (Pair& pair : pairs) {
    for (int side : {0, 1}) {
      if (!StillTouch(pair)) break;  // ended by somebody who heard of a contact
      Contact::Phase phase = pair.told[side] ? Contact::Lasts : Contact::Began;
      // Noted for each side alone, since the first hearer may end the contact before the second
      // hears; only who was told hears of the end.
      pair.told[side] = true;
      Tell(pair, side, phase);
    }
  }
}

// Asks whether both shapes have been present without a break, not where they are: one moved away
// by a hearer still counts until the next step.
bool PhysicsWorld::StillTouch(const Pair& pair) const {
  return std::ranges::all_of(std::array{0, 1}, [&](int side) {
    ShapeId id = pair.sides[side].shape;
    return Has(id) && shapes[id].present && shapes[id].presences == pair.presences[side];
  });
}

void PhysicsWorld::Tell(const Pair& pair, int side, Contact::Phase phase) const {
  if (!hear) return;
  const Encounter& met = pair.met;
  Vec2 normal = side == 0 ? met.normal : -met.normal;
  hear({phase, pair.sides[side], pair.sides[1 - side], met.solid, met.point, normal});
}

// --- questions

void PhysicsWorld::Find(const Shape& area, uint32_t layers, std::vector<FoundShape>& found) const {
  found.clear();
  grid.Find(BoundsOf(area), layers, [&](uint32_t slot) {
    const ShapeRecord& shape = shapes[slot];
    // The grid's boxes also cover the last way of a body, so the present place has to be tested
    // exactly.
    if (AreTouching(area, Shifted(shape.shape, bodies[shape.body].position))) found.push_back(Describe(slot));
  });
  std::ranges::sort(found, {}, [&](const FoundShape& one) { return shapes[one.shape].age; });
}

std::optional<RayHit> PhysicsWorld::Cast(Vec2 from, Vec2 direction, float length, uint32_t layers, float radius) const {
  direction = direction.Normalized();
  const Hull circle = Hull::Circle(radius);
  std::optional<RayHit> first;
  grid.Find(Covered(BoundsOf(circle), from, from + direction * length), layers, [&](uint32_t slot) {
    const ShapeRecord& shape = shapes[slot];
    if (!shape.solid) return;
    const Shape there = Shifted(shape.shape, bodies[shape.body].position - from);
    const float distance = DistanceUntilTouch(circle, direction, length, there);
    if (distance == NeverTouches) return;
    // At equal distances the older shape wins, so the result does not depend on the order in which
    // the grid reports them.
    if (first && std::pair(first->distance, shapes[first->shape].age) < std::pair(distance, shape.age)) return;
    const Hull here = Hull::Circle(radius, direction * distance);
    const Vec2 normal = SeparationOf(here, std::get<Hull>(there)).normal;
    // The distance is that of the circle's centre. With the centre at (5, 0), radius 2 and the
    // normal (-1, 0) the point is (7, 0).
    first = RayHit{Describe(slot), distance, from + here.corners[0] - normal * radius, normal};
    length = distance;
  });
  return first;
}
