#include "engine/figures/CoveredOutline.h"

#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"

REGISTER(CoveredOutline)

namespace {

constexpr float solid = 0.5f;  // what is paler can be seen through

// Light, smoke and shadows do not.
bool Hides(const Drawable& drawable) {
  if (drawable.color.a < solid || dynamic_cast<const Shadow*>(&drawable)) return false;
  const auto* sprite = dynamic_cast<const Sprite*>(&drawable);
  return sprite ? sprite->picture && !sprite->additive : dynamic_cast<const SkeletonPlayer*>(&drawable) != nullptr;
}

}  // namespace

void CoveredOutline::Draw(Painter& painter) {
  if (!figure || !figure->IsActive()) return;
  const Matrix place = figure->GlobalMatrix();
  imprint.Take(*figure, Hides);
  Rect upperHalf = imprint.Area(place);
  upperHalf.height /= 2;
  upperHalf.y += upperHalf.height;
  FindInFront(*figure, upperHalf, covers);
  std::erase_if(covers, [](const InFront& one) { return one.opacity < solid || !Hides(*one.drawable); });
  if (covers.empty()) return;

  painter.PushMask(false);
  for (const InFront& cover : covers) {
    painter.Begin(cover.matrix, 1);
    cover.drawable->Draw(painter);
  }
  painter.MaskReady();
  DrawLine(painter, place);
  painter.Begin(place, 1);
  imprint.Draw(painter, shade, Color{0, 0, 0});
  painter.PopMask();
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
