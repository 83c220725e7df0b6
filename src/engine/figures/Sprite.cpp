/*
 * Draws pictures as quads in the world and sets how their nodes are sorted. Activated looks up the
 * nearest map light, and Draw multiplies it into the picture's colour but leaves it out for the
 * glowing part. DrawOne takes its area from Bounds, so whatever changes Bounds moves the drawn
 * quad too. Shadow only sets the spread that Bounds reads, then draws as a sprite.
 */
#include "engine/figures/Sprite.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "engine/draw/PictureTones.h"
#include "engine/draw/Shapes.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/stage/Stage.h"

REGISTER(MapLight)
REGISTER(Sprite)
REGISTER(Shadow)
REGISTER(SortByY)

void Sprite::Activated() { light = additive ? nullptr : node->GetInParents<MapLight>(); }

Rect Sprite::Bounds() const {
  Rect area = node->LaidRect();
  if (area.width > 0 && area.height > 0) return area;
  if (!picture) return {};
  Vec2 size = picture->size * (spread / CanvasUnitsPerWorldUnit), pivot = picture->pivot;
  // With a width of 2 and a pivot at 0.25 it reaches from -0.5 to 1.5, flipped from -1.5 to 0.5.
  return {size.x * (flip ? pivot.x - 1 : -pivot.x), size.y * -pivot.y, size.x, size.y};
}

void Sprite::Draw(Painter& painter) {
  if (!picture) return;
  if (additive) painter.AddLight();
  Color tint = color * MiddleToneOf(*picture);
  DrawOne(painter, *picture, light ? tint * light->color : tint);
  if (picture->light) DrawOne(painter, *picture->light, color);
}

void Sprite::DrawOne(Painter& painter, const Picture& shown, Color32 tint) const {
  Rect area = Bounds(), uv = shown.uv;
  Color32 darkAndGrey = dark.WithAlpha(grey);
  if (tiled || shown.Stretches()) {
    constexpr float unit = 1 / CanvasUnitsPerWorldUnit;
    const Borders& edge = shown.stretch;
    Picture inWorld{.texture = shown.texture,
                    .uv = uv,
                    .size = shown.size * unit,
                    .stretch = {edge.left * unit, edge.top * unit, edge.right * unit, edge.bottom * unit}};
    return DrawPicture(painter, inWorld, area, {.color = tint, .dark = darkAndGrey, .mirrorX = flip, .isTiled = tiled});
  }
  // Starting at the right edge with a negative width swaps the texels while the corners of the
  // area stay.
  if (flip) uv = {uv.x + uv.width, uv.y, -uv.width, uv.height};
  Vertex* vertices = painter.Quads(shown.texture, 1);
  vertices[0] = {area.Min(), uv.Min(), tint, darkAndGrey};
  vertices[1] = {{area.x, area.Max().y}, {uv.x, uv.Max().y}, tint, darkAndGrey};
  vertices[2] = {area.Max(), uv.Max(), tint, darkAndGrey};
  vertices[3] = {{area.Max().x, area.y}, {uv.Max().x, uv.y}, tint, darkAndGrey};
}

void Shadow::Created() {
  if (node->layer == Layer::Inherited) Lift(node, Layer::Default, order);
}

void Shadow::Draw(Painter& painter) {
  // A lift of 1 halves the shadow. Without the lower bound a lift of -1 would divide by zero.
  if (figure) spread = 1 / (1 + std::max(figure->Lift(), 0.0f));  // who falls down sinks below 0
  Sprite::Draw(painter);
}

void SortByY::Activated() {
  node->isGroup = true;
  if (node->layer == Layer::Inherited) node->layer = Layer::Game;
  Follow();
}

void SortByY::Follow() {
  constexpr float stepsPerUnit = 64;  // orders reach from -32767 to 32767, so maps may be 1000 units high
  float y = node->GlobalPosition().y + offset;
  // A y of 10 gives -640, so what stands lower gets the higher order.
  node->order = std::clamp(Saturate<int>(-y * stepsPerUnit), -32767, 32767);
}
