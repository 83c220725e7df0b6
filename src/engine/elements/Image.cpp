#include "engine/elements/Image.h"

#include "engine/base/Guard.h"
#include "engine/draw/PictureTones.h"
#include "engine/elements/Surface.h"
#include "engine/frame/Time.h"

REGISTER(Image)

void Image::SetPicture(const Picture* to) {
  if (picture == to) return;
  bool fits = picture && to && picture->size == to->size;
  picture = to;
  if (!fits) node->LayoutChanged();
}

void Image::Activated() {
  if (Node* parent = node->Parent()) ground = parent->GetInParents<Surface>();
}

Node::Wish Image::WishWidth() { return {0, picture ? picture->size.x : 0, 0}; }

Node::Wish Image::WishHeight(float width) { return {0, picture ? picture->size.y : 0, 0}; }

void Image::Draw(Painter& painter) {
  if (!picture) return;
  Color tint = ground && color != Color{} ? ground->Tone(color) : color;
  Tones shown = tones == Tones() ? TonesOf(*picture) : tones;
  PictureStyle style{
      .color = {shown.top * tint, shown.bottom * tint},
      .dark = dark.WithAlpha(isGrey),
      .mirrorX = mirrorX,
      .mirrorY = mirrorY,
      .isTiled = tiled,
      .scroll = scroll * float(Time().real),
      .fill = share,
      .fillWay = shareWay,
  };
  Rect place = Place();
  if (share < 1 && share > 0 && picture->Stretches() && !tiled && shareWay < FillWay::Clockwise) {
    place = Shortened(place);
    style.fill = 1;
  }
  if (light) painter.AddLight();
  DrawPicture(painter, *picture, place, style);
}

Rect Image::Place() const {
  Rect area = node->LaidRect();
  if (fills || tiled || picture->Stretches()) return area;
  float scale = std::min(Ratio(area.width, picture->size.x), Ratio(area.height, picture->size.y));
  Vec2 size = picture->size * scale;
  return {area.Center().x - size.x / 2, area.Center().y - size.y / 2, size.x, size.y};
}

Rect Image::Shortened(Rect place) const {
  const Borders& ends = picture->stretch;
  bool isAcross = shareWay <= FillWay::FromRight;
  float& length = isAcross ? place.width : place.height;
  float whole = length, least = isAcross ? ends.left + ends.right : ends.top + ends.bottom;
  length = std::min(std::max(whole * share, least), whole);
  if (shareWay == FillWay::FromRight) place.x += whole - length;
  if (shareWay == FillWay::FromTop) place.y += whole - length;
  return place;
}
