/*
 * Throws out small pictures, moves them and draws them in one run of quads. Play starts with a
 * burst and a warm-up; after that Follow calls Advance, which ages and moves the particles and has
 * Emit add new ones, and it goes on after emission has stopped until the last particle is gone.
 * Places and velocities are kept in the space that SpaceNow gives, the node's own if `local` and
 * otherwise the root's at the node's scale, so Draw and Bounds convert them back with the node's
 * present place.
 */
#include "engine/figures/Particles.h"

#include <optional>

#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"

REGISTER(Particles)

void Particles::Activated() {
  particles.reserve(size_t(std::clamp(most, 0, 10000)));
  if (playing) Restart();
}

void Particles::Play() {
  if (emitting) return;
  emitting = true;
  played = due = 0;
  Space space = SpaceNow();
  for (int i = 0; i < burst; i++) Emit(space);
  constexpr float step = 0.05f;
  // A warm-up of 0.12 s runs as 0.05, 0.05 and 0.02, so that particles are emitted and aged along
  // the way.
  for (float left = warmUp; left > 0; left -= step) Advance(std::min(left, step), space);
}

void Particles::Stop() { emitting = false; }

void Particles::Clear() {
  emitting = false;
  particles.clear();
}

void Particles::Restart() {
  Clear();
  Play();
}

void Particles::RestartAll(Node& below) {
  for (Particles* one : below.AllInChildren<Particles>()) one->Restart();
}

Particles::Space Particles::SpaceNow() const {
  if (local) return {};
  Matrix toRoot = node->GlobalMatrix();
  // For a node twice as large, places seen from the root are halved on the way in and doubled on
  // the way out, so that sizes and speeds stay in the node's units.
  float scale = std::sqrt(std::abs(toRoot.Determinant()));
  if (scale == 0) return {};
  return {Matrix::Placed({}, 0, {1 / scale, 1 / scale}) * toRoot,
          toRoot.Inverse() * Matrix::Placed({}, 0, {scale, scale})};
}

void Particles::Follow() {
  if (emitting || !particles.empty()) Advance(std::min(Time().delta, 0.1f), SpaceNow());
}

void Particles::Advance(float passed, const Space& space) {
  // Without the floor, strong drag over a long step would turn the velocity round.
  float kept = std::max(1 - drag * passed, 0.0f);
  for (size_t i = 0; i < particles.size();) {
    Particle& one = particles[i];
    one.age += passed;
    if (one.age >= one.life) {
      // The last particle fills the gap, and `i` stays where it is so that this one gets its turn
      // too.
      one = particles.back();
      particles.pop_back();
      continue;
    }
    one.velocity = (one.velocity + gravity * passed) * kept;
    one.at += one.velocity * passed;
    one.turn += one.spin * passed;
    i++;
  }
  if (!emitting) return;
  played += passed;
  if (seconds > 0 && played >= seconds) emitting = false;
  // The fraction is carried on: at a rate of 30, a step of 0.016 s adds 0.48, so the third step
  // emits one particle and keeps 0.44.
  for (due += rate * passed; due >= 1; due--) Emit(space);
}

void Particles::Emit(const Space& space) {
  if (int(particles.size()) >= most) return;
  float angle = ToRadians(direction + Random({-spread / 2, spread / 2}));
  Vec2 velocity = Vec2{std::cos(angle), std::sin(angle)} * Random(speed);
  Vec2 at{Random({-area.x / 2, area.x / 2}), Random({-area.y / 2, area.y / 2})};
  particles.push_back({space.fromNode * at, space.fromNode.Direction(velocity), 0, std::max(Random(life), 0.01f),
                       Random(size), Random(turn), Random(spin)});
}

// Good enough for what is gone in a second, and much faster than a good one.
float Particles::Random(Vec2 range) {
  if (range.x == range.y) return range.x;
  static uint32_t seeds = 1;
  // Zero would stay zero through the shifts below, so it can stand for having no seed yet.
  if (seed == 0) seed = seeds += 0x9E3779B9u | 1;
  seed ^= seed << 13;
  seed ^= seed >> 17;
  seed ^= seed << 5;
  // The upper 24 bits fit a float exactly, so the share stays below 1.
  return Lerp(range.x, range.y, float(seed >> 8) / float(1 << 24));
}

Rect Particles::Bounds() const {
  if (particles.empty() || !picture) return Nowhere;
  const Matrix toNode = SpaceNow().toNode;
  Vec2 min = toNode * particles[0].at, max = min;
  auto include = [&](Vec2 at) {
    min = {std::min(min.x, at.x), std::min(min.y, at.y)};
    max = {std::max(max.x, at.x), std::max(max.y, at.y)};
  };
  for (const Particle& one : particles) include(toNode * one.at);
  // The pull moves particles towards the target, so the box has to reach it too.
  if (target) include(node->GlobalMatrix().Inverse() * target->GlobalPosition());
  float largest = std::max(size.x, size.y), growth = 0;
  for (const auto& key : sizes.keys) growth = std::max(growth, key.value);
  const float reach = picture->size.Length() / CanvasUnitsPerWorldUnit * largest * growth;  // turned, and by its rim
  return Rect::Between(min - Vec2{reach, reach}, max + Vec2{reach, reach});
}

void Particles::Draw(Painter& painter) {
  if (particles.empty() || !picture) return;
  if (additive) painter.AddLight();
  Space space = SpaceNow();
  std::optional<Vec2> end;
  if (target) end = node->GlobalMatrix().Inverse() * target->GlobalPosition();
  Vec2 full = picture->size / CanvasUnitsPerWorldUnit;
  const Rect& uv = picture->uv;
  Vertex* vertices = painter.Quads(picture->texture, int(particles.size()));
  for (const Particle& one : particles) {
    float share = one.age / one.life;
    Vec2 at = space.toNode * one.at;
    if (end) at = Lerp(at, *end, Clamp01(pull.At(share, Ease::InQuad)));
    float angle = ToRadians(one.turn);
    if (aligned) {
      Vec2 way = space.toNode.Direction(one.velocity);
      angle += std::atan2(way.y, way.x);
    }
    Vec2 extent = full * (one.size * sizes.At(share));
    Vec2 right = Vec2{std::cos(angle), std::sin(angle)} * extent.x,
         up = Vec2{-std::sin(angle), std::cos(angle)} * extent.y;
    // The pivot of the picture lies on `at`: with a pivot of 0.5, 0.5 the corner is half of each
    // side away from it.
    Vec2 corner = at - right * picture->pivot.x - up * picture->pivot.y;
    Color32 tint = color * colors.At(share);
    vertices[0] = {corner, {uv.x, uv.y}, tint};
    vertices[1] = {corner + up, {uv.x, uv.y + uv.height}, tint};
    vertices[2] = {corner + up + right, {uv.x + uv.width, uv.y + uv.height}, tint};
    vertices[3] = {corner + right, {uv.x + uv.width, uv.y}, tint};
    vertices += 4;
  }
}
