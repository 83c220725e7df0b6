#include "engine/figures/Meshes.h"

#include "engine/frame/Time.h"

REGISTER(Trail)
REGISTER(Beam)
REGISTER(FanMesh)

namespace {

constexpr Rect plain{0, 0, 1, 1};

TextureId TextureOf(const Picture* picture) { return picture ? picture->texture : 0; }
Rect PlaceIn(const Picture* picture) { return picture ? picture->uv : plain; }

}  // namespace

// --- trail

void Trail::Clear() { points.clear(); }

void Trail::Follow() {
  constexpr size_t most = 64;
  double now = Time().game;
  Vec2 here = node->GlobalPosition();
  std::erase_if(points, [&](const Point& point) { return now - point.made > seconds; });
  if (!points.empty() && points.back().at == here) return;
  if (points.size() == most) points.erase(points.begin());
  points.push_back({here, now});
}

void Trail::Draw(Painter& painter) {
  if (points.size() < 2) return;
  Matrix toNode = node->GlobalMatrix().Inverse();
  double now = Time().game;
  edges.clear();
  for (size_t i = points.size(); i-- > 0;) {
    Vec2 at = toNode * points[i].at;
    Vec2 newer = i + 1 < points.size() ? toNode * points[i + 1].at : at;
    Vec2 older = i > 0 ? toNode * points[i - 1].at : at;
    Vec2 along = (newer - older).Normalized();
    float share = Clamp01(float(now - points[i].made) / std::max(seconds, 1e-3f));
    Vec2 side = Vec2{-along.y, along.x} * (width / 2 * widths.At(share));
    edges.push_back({at + side, at - side, share});
  }
  if (additive) painter.AddLight();
  Rect uv = PlaceIn(picture);
  Vertex* vertices = painter.Quads(TextureOf(picture), int(edges.size()) - 1);
  for (size_t i = 0; i + 1 < edges.size(); i++, vertices += 4) {
    const Edge &newer = edges[i], &older = edges[i + 1];
    Color32 tint = color * colors.At(newer.share), olderTint = color * colors.At(older.share);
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
  tile = std::max(tile, length / most);
  float moved = scroll == 0 ? 0 : float(std::fmod(Time().game * scroll, 1.0));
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
