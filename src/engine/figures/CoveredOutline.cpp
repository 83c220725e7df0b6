#include "engine/figures/CoveredOutline.h"

#include <algorithm>

#include "engine/figures/Meshes.h"
#include "engine/figures/Particles.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"
#include "engine/frame/Time.h"

REGISTER(CoveredOutline)

namespace {

constexpr double patience = 0.15;  // seconds, after which a throw has left the hand

template <class... Kinds>
bool IsOneOf(const Drawable& drawable) {
  return (dynamic_cast<const Kinds*>(&drawable) || ...);
}

bool HasBody(const Drawable& drawable) {
  return IsOneOf<Sprite, SkeletonPlayer>(drawable) && !IsOneOf<Shadow>(drawable);
}

// Words and the thin trails of what flies do not.
bool MayHide(const Drawable& drawable) {
  return HasBody(drawable) || IsOneOf<Particles, Beam, Ribbon, FanMesh>(drawable);
}

Rect Around(const Vertex* corners) {
  const auto [left, right] = std::minmax({corners[0].at.x, corners[1].at.x, corners[2].at.x, corners[3].at.x});
  const auto [low, high] = std::minmax({corners[0].at.y, corners[1].at.y, corners[2].at.y, corners[3].at.y});
  return {left, low, right - left, high - low};
}

}  // namespace

void CoveredOutline::Draw(Painter& painter) {
  if (!figure || !figure->IsActive()) return;
  const Matrix place = figure->GlobalMatrix();
  imprint.Take(*figure, HasBody);
  Rect upperHalf = imprint.Area(place);
  upperHalf.height /= 2;
  upperHalf.y += upperHalf.height;
  if (!FindCovers(upperHalf)) seenAt = Time().game;
  if (Time().game < seenAt + (isBuried ? 0 : patience)) return;

  painter.PushMask(false);
  painter.Begin({}, 1);
  covers.Draw(painter, Color(), Color{0, 0, 0});
  painter.MaskReady();
  DrawLine(painter, place);
  painter.Begin(place, 1);
  imprint.Draw(painter, shade, Color{0, 0, 0});
  painter.PopMask();
}

// False while it is in sight. What one can see through does not count.
bool CoveredOutline::FindCovers(const Rect& upperHalf) {
  constexpr uint8_t solid = 128;
  constexpr float enough = 0.2f;  // of the upper half
  constexpr float farthest = 12;  // world units, that petals and flames come from
  constexpr float buries = 12;    // times the upper half
  FindBetween(*figure, *node, upperHalf, inFront);
  covers.Clear();
  for (const InFront& one : inFront) {
    const bool isNear = Distance(one.matrix.origin, upperHalf.Center()) < farthest;
    if (isNear && MayHide(*one.drawable)) covers.Add(*one.drawable, one.matrix, one.opacity);
  }
  float covered = 0;
  isBuried = false;
  covers.KeepSolid([&](const Vertex* corners) {
    const bool isSolid = std::max(corners[0].color.a, corners[2].color.a) >= solid;
    const Rect area = Around(corners);
    const float shared = isSolid ? area.CommonPart(upperHalf).Area() : 0;
    covered += shared;
    isBuried |= shared > 0 && area.Area() > buries * upperHalf.Area();
    return shared > 0;
  });
  return covered > enough * upperHalf.Area();
}

// Copies of the figure, which will stand in their middle.
void CoveredOutline::DrawLine(Painter& painter, const Matrix& place) const {
  constexpr int copies = 12;
  for (int i = 0; i < copies; i++) {
    Matrix beside = place;
    beside.origin += Matrix::Placed({}, i * 360.f / copies).right * width;
    painter.Begin(beside, 1);
    imprint.Draw(painter, color, color);
  }
}
