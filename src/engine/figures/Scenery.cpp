#include "engine/figures/Scenery.h"

#include "engine/draw/Shapes.h"
#include "engine/stage/Stage.h"

REGISTER(Strew)
REGISTER(FieldEdges)

void Strew::Created() {
  std::vector<Ref<Node>> kinds = node->ChildrenNow();
  if (kinds.empty()) return;
  size_t count = 0;
  for (Vec2 place : line.empty() ? PlacesInArea() : PlacesOnLine()) {
    Node* one = kinds[count++ % kinds.size()]->Clone(node, false);
    one->SetPosition(place);
    one->SetRotation(Random(-turn, turn));
    float size = Random(sizes.x, sizes.y);
    one->SetScale(Vec2{mirrored && Random(0, 1) < 0.5f ? -size : size, size});
    one->SetActive(true);  // only now, so that walls stand where they are seen
  }
  for (Ref<Node> kind : kinds) kind->Destroy();
}

// Of some places that chance offers, the one farthest from all others is taken.
std::vector<Vec2> Strew::PlacesInArea() {
  constexpr int offers = 8;
  std::vector<Vec2> places;
  while (int(places.size()) < count) {
    Vec2 best;
    float bestDistance = -1;
    for (int i = 0; i < offers; i++) {
      Vec2 offer{Random(-area.x / 2, area.x / 2), Random(-area.y / 2, area.y / 2)};
      float distance = 1e9f;
      for (Vec2 place : places) distance = std::min(distance, (place - offer).Length());
      if (distance > bestDistance) best = offer, bestDistance = distance;
    }
    places.push_back(best);
  }
  return places;
}

std::vector<Vec2> Strew::PlacesOnLine() {
  std::vector<Vec2> places;
  float due = 0, distance = std::max(step, 0.1f);  // to the next place
  for (size_t i = 1; i < line.size(); i++) {
    Vec2 way = line[i] - line[i - 1];
    float length = way.Length();
    for (; due <= length; due += distance) {
      Vec2 stray{Random(-drift.x, drift.x), Random(-drift.y, drift.y)};
      places.push_back(line[i - 1] + way * Ratio(due, length) + stray);
    }
    due -= length;
  }
  return places;
}

float Strew::Random(float from, float to) {
  seed = seed * 1664525u + 1013904223u;
  return from + (to - from) * float(seed >> 8) / float(1 << 24);
}

Rect FieldEdges::Bounds() const {
  const Vec2 half{fieldView.halfHeight * TheScreen().size.x / TheScreen().size.y, fieldView.halfHeight};
  return Rect::Between(fieldView.center - half, fieldView.center + half);
}

void FieldEdges::Draw(Painter& painter) {
  constexpr float topShare = 0.22f, bottomShare = 0.34f, sideShare = 0.18f;
  Rect view = Bounds();
  Color32 none = color.WithAlpha(0);
  auto shade = [&](Rect share, const Corners& colors) {
    DrawRectangle(painter,
                  {view.x + share.x * view.width, view.y + share.y * view.height, share.width * view.width,
                   share.height * view.height},
                  colors);
  };
  Color32 left = color.WithAlpha(sides);
  shade({0, 1 - topShare, 1, topShare}, {color.WithAlpha(top), none});
  shade({0, 0, 1, bottomShare}, {none, color.WithAlpha(bottom)});
  shade({0, 0, sideShare, 1}, {left, left, none, none});
  shade({1 - sideShare, 0, sideShare, 1}, {none, none, left, left});
}
