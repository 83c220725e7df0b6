/*
 * Builds the quads of four shapes anew at each Draw, in the node's units, with a picture stretched
 * or repeated along them. Trail is the one that keeps a history: Follow records where the node
 * was, seen from the root, and Draw and Bounds bring these points back into the node's space, so
 * the trail stays put while the node moves on. Beam, Ribbon and FanMesh depend on their fields
 * alone and, for the first two, on the game time.
 */
#include "engine/figures/Meshes.h"

#include "engine/frame/Time.h"

REGISTER(Trail)
REGISTER(Beam)
REGISTER(Ribbon)
REGISTER(FanMesh)

constexpr Rect plain{0, 0, 1, 1};

static TextureId TextureOf(const Picture* picture) { return picture ? picture->texture : 0; }

static Rect PlaceIn(const Picture* picture) { return picture ? picture->uv : plain; }

// --- trail

void Trail::Clear() { points.clear(); }

void Trail::Follow() {
  constexpr size_t most = 64;
  double now = Time().game;
  Vec2 here = node->GlobalPosition();
  // Points leave by age even while the node stands still, so the trail of a resting node shrinks
  // away.
  std::erase_if(points, [&](const Point& point) { return now - point.made > seconds; });
  if (!points.empty() && points.back().at == here) return;
  if (points.size() == most) points.erase(points.begin());
  points.push_back({here, now});
}

Rect Trail::Bounds() const {
  if (points.size() < 2) return Nowhere;
  const Matrix toNode = node->GlobalMatrix().Inverse();
  Vec2 low = toNode * points[0].at, high = low;
  for (const Point& point : points) {
    const Vec2 at = toNode * point.at;
    low = {std::min(low.x, at.x), std::min(low.y, at.y)};
    high = {std::max(high.x, at.x), std::max(high.y, at.y)};
  }
  float widest = 0;
  for (const auto& key : widths.keys) widest = std::max(widest, key.value);
  const Vec2 reach = Vec2{width, width} * (widest / 2);
  return Rect::Between(low - reach, high + reach);
}

void Trail::Draw(Painter& painter) {
  if (points.size() < 2) return;
  Matrix toNode = node->GlobalMatrix().Inverse();
  double now = Time().game;
  edges.clear();
  Vec2 older = toNode * points.back().at, at = older;
  // Runs from the newest point to the oldest. Each edge stands across the line between its two
  // neighbours; at both ends the point itself takes the place of the missing one.
  for (size_t i = points.size(); i-- > 0;) {
    Vec2 newer = std::exchange(at, older);
    if (i > 0) older = toNode * points[i - 1].at;
    Vec2 along = (newer - older).Normalized();
    // With 0.3 seconds, a point made 0.15 s ago is at 0.5: by the default widths it has half the
    // width, and it shows the middle of the picture.
    float share = Clamp01(float(now - points[i].made) / std::max(seconds, 1e-3f));
    Vec2 side = Vec2{-along.y, along.x} * (width / 2 * widths.At(share));
    edges.push_back({at + side, at - side, share});
  }
  if (additive) painter.AddLight();
  Rect uv = PlaceIn(picture);
  Vertex* vertices = painter.Quads(TextureOf(picture), int(edges.size()) - 1);
  Color32 olderTint = color * colors.At(edges[0].share);
  for (size_t i = 0; i + 1 < edges.size(); i++, vertices += 4) {
    const Edge &newer = edges[i], &older = edges[i + 1];
    // Takes over the colour of the shared edge from the quad before, so that only the older edge
    // is worked out.
    Color32 tint = std::exchange(olderTint, color * colors.At(older.share));
    vertices[0] = {older.right, uv.At({1 - older.share, 0}), olderTint};
    vertices[1] = {older.left, uv.At({1 - older.share, 1}), olderTint};
    vertices[2] = {newer.left, uv.At({1 - newer.share, 1}), tint};
    vertices[3] = {newer.right, uv.At({1 - newer.share, 0}), tint};
  }
}

// --- beam

void Beam::Draw(Painter& painter) {
  constexpr int most = 64;
  if (!(length > 0) || !(width > 0)) return;
  float tile = picture && picture->size.y > 0 ? width * picture->size.x / picture->size.y : length;
  // Short pictures are stretched so that a long beam needs at most about 64 of them, and one more
  // while it scrolls.
  tile = std::max(tile, length / most);
  float moved = scroll == 0 ? 0 : float(std::fmod(Time().game * scroll, 1.0));
  // It lies at or before the node, so that scrolling leaves no gap there. With tiles of 0.6, a
  // length of 1 and 0.25 moved it is -0.45: three pictures, the first cut to its last quarter.
  float first = (moved > 0 ? moved - 1 : moved) * tile;  // where the first picture would begin
  int count = int(std::ceil((length - first) / tile));
  if (additive) painter.AddLight();
  Rect uv = PlaceIn(picture);
  Vertex* vertices = painter.Quads(TextureOf(picture), count);
  for (int i = 0; i < count; i++, vertices += 4) {
    float begin = first + float(i) * tile, from = std::max(begin, 0.0f), to = std::min(begin + tile, length);
    float left = (from - begin) / tile, right = (to - begin) / tile, half = width / 2;
    vertices[0] = {{from, -half}, uv.At({left, 0}), color};
    vertices[1] = {{from, half}, uv.At({left, 1}), color};
    vertices[2] = {{to, half}, uv.At({right, 1}), color};
    vertices[3] = {{to, -half}, uv.At({right, 0}), color};
  }
}

// --- ribbon

// A smooth curve through all points
Vec2 Ribbon::At(float share) const {
  const int last = int(way.size()) - 1;
  const float passed = Clamp01(share) * float(last);
  // At share 1 this stays on the last stretch with t = 1 instead of reading past the end. Five
  // points and a share of 0.6 give stretch 2 and t = 0.4.
  const int from = std::min(int(passed), last - 1);
  const float t = passed - float(from);
  const Vec2 a = way[size_t(from)], b = way[size_t(from + 1)];
  // At either end the missing neighbour is mirrored, as if the way went straight on.
  const Vec2 before = from > 0 ? way[size_t(from - 1)] : a * 2 - b,
             after = from + 2 <= last ? way[size_t(from + 2)] : b * 2 - a;
  return (a * 2 + (b - before) * t + (before * 2 - a * 5 + b * 4 - after) * (t * t) +
          (a * 3 - before - b * 3 + after) * (t * t * t)) *
         0.5f;
}

void Ribbon::Draw(Painter& painter) {
  constexpr int slices = 40;
  constexpr float step = 1.0f / slices;
  if (way.size() < 2 || !(width > 0)) return;
  if (additive) painter.AddLight();
  const Rect uv = PlaceIn(picture);
  // From 0 to 1 the waves move on by exactly one, so the fall back to 0 cannot be seen.
  const float passed = float(std::fmod(Time().game * speed, 1.0));
  Vertex* vertices = painter.Quads(TextureOf(picture), slices);
  Vec2 left, right;
  for (int i = 0; i <= slices; i++) {
    const float share = float(i) * step;
    // At clamps its share, so at the two ends this becomes a difference to one side.
    const Vec2 along = (At(share + step) - At(share - step)).Normalized(), side{-along.y, along.x};
    const float swing = std::sin((waves * share - passed) * 2 * std::numbers::pi_v<float>) * wave * (1 - share);
    const Vec2 middle = At(share) + side * swing;
    const Vec2 newLeft = middle + side * (width / 2), newRight = middle - side * (width / 2);
    if (i > 0) {
      vertices[0] = {right, uv.At({share - step, 0}), color};
      vertices[1] = {left, uv.At({share - step, 1}), color};
      vertices[2] = {newLeft, uv.At({share, 1}), color};
      vertices[3] = {newRight, uv.At({share, 0}), color};
      vertices += 4;
    }
    left = newLeft, right = newRight;
  }
}

Rect Ribbon::Bounds() const {
  if (way.empty()) return {};
  Vec2 low = way[0], high = way[0];
  for (Vec2 point : way) {
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
  }
  const float room = width + wave;
  return {low.x - room, low.y - room, high.x - low.x + 2 * room, high.y - low.y + 2 * room};
}

// --- sector

void FanMesh::Draw(Painter& painter) {
  float inner = std::max(innerRadius, 0.0f), outer = std::max(inner, outerRadius);
  float angle = std::clamp(theta, 0.0f, 2 * std::numbers::pi_v<float>);
  int count = std::clamp(slices, 1, 50);
  if (outer == inner || angle == 0) return;
  if (additive) painter.AddLight();
  Rect uv = PlaceIn(picture);
  Vertex* vertices = painter.Quads(TextureOf(picture), count);
  auto ray = [&](int i) {
    float a = angle * float(i) / float(count);
    // Sine comes first, so 0 points straight up and growing angles turn clockwise.
    return Vec2{std::sin(a), std::cos(a)};
  };
  for (int i = 0; i < count; i++, vertices += 4) {
    float left = float(i) / float(count), right = float(i + 1) / float(count);
    vertices[0] = {ray(i) * inner, uv.At({left, 0}), color};
    vertices[1] = {ray(i) * outer, uv.At({left, 1}), color};
    vertices[2] = {ray(i + 1) * outer, uv.At({right, 1}), color};
    vertices[3] = {ray(i + 1) * inner, uv.At({right, 0}), color};
  }
}
