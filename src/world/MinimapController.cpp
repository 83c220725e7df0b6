#include "world/MinimapController.h"

#include <optional>

#include "data/ResourceUnit.h"
#include "engine/draw/Shapes.h"
#include "shell/PlayState.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"

REGISTER(MinimapController)

namespace {

constexpr Color ink{0.12f, 0.08f, 0.2f, 0.9f};
constexpr struct {
  Color color;
  float radius;
} looks[size_t(MinimapMark::Count)] = {
    {{0.85f, 0.3f, 0.3f, 0.35f}, 40}, {{0.35f, 0.5f, 0.95f, 0.35f}, 40}, {{0.95f, 0.42f, 0.3f, 1}, 4.5f},
    {{0.5f, 0.92f, 0.62f, 1}, 6},     {{1, 0.84f, 0.4f, 1}, 8},          {{0.5f, 0.78f, 1, 1}, 6},
    {{1, 0.25f, 0.3f, 1}, 10},
};

std::optional<MinimapMark> MarkOf(const MovableUnit& unit) {
  const ResourceUnit& data = *unit.resUnit;
  if (unit.isLocalPlayer || data.ContainsTag(Tag::NOT_SHOW_MINIMAP)) return {};
  for (auto [tag, mark] : {std::pair{Tag::BOSS, MinimapMark::BOSS},
                           {Tag::AVATAR, MinimapMark::PLAYER},
                           {Tag::NPC, MinimapMark::NPC},
                           {Tag::ENEMY, MinimapMark::ENEMY}}) {
    if (data.ContainsTag(tag)) return mark;
  }
  return {};
}

void DrawArrow(Painter& painter, Vec2 at, Vec2 ahead, float length, Color color) {
  constexpr uint16_t corners[] = {0, 1, 2, 0, 2, 3};
  Vec2 aside{-ahead.y, ahead.x}, end = at - ahead * (length * 0.8f);
  Vec2 points[] = {at + ahead * length, end + aside * (length * 0.8f), at - ahead * (length * 0.35f),
                   end - aside * (length * 0.8f)};
  Vertex* arrow = painter.Triangles(0, 4, corners);
  for (int i = 0; i < 4; i++) arrow[i] = {.at = points[i], .uv = {}, .color = color};
}

}  // namespace

Vec2 MinimapController::Scroll(Vec2 followed, Vec2 picture, Vec2 window) {
  Vec2 room = (picture - window) * 0.5f;
  auto limit = [](float at, float most) { return most > 0 ? std::clamp(at, -most, most) : 0; };
  return {limit(followed.x, room.x), limit(followed.y, room.y)};
}

void MinimapController::Draw(Painter& painter) {
  GameContainer* field = GameContainer::Get();
  const Picture* picture = field && field->resMap ? field->resMap->minimapTexture.Get() : nullptr;
  if (!picture || !field->mapRoot || !field->camera->target || playState.powerSaving) return;
  const MapRoot2& map = *field->mapRoot;
  const float scale = float(map.minimapMagnifier) / mapSizeFitter;  // canvas units in a world unit
  const Rect window = node->LaidRect();
  const Vec2 size = map.PaddedBounds().Size() * scale;
  auto onPicture = [&](Vec2 place) { return (place - map.paddingOffset) * scale; };
  const Vec2 shift = window.Center() - Scroll(onPicture(field->camera->target->GlobalPosition()), size, window.Size());

  DrawPicture(painter, *picture, {shift.x - size.x / 2, shift.y - size.y / 2, size.x, size.y}, {.color = color});

  std::vector<std::pair<MinimapMark, Vec2>> marks;
  for (const MapRoot2::MinimapObject& one : map.minimapObjects) {
    constexpr MinimapMark ofObjects[] = {MinimapMark::PORTAL, MinimapMark::SPAWNER, MinimapMark::SPAWNER_BLUE};
    if (one.target) marks.push_back({ofObjects[int(one.minimapObjectTag)], one.target->GlobalPosition()});
  }
  for (MovableUnit* unit : field->Units()) {
    if (auto mark = MarkOf(*unit)) marks.push_back({*mark, unit->position});
  }
  std::ranges::stable_sort(marks, {}, [](auto& one) { return one.first; });
  for (auto& [mark, place] : marks) DrawMark(painter, mark, onPicture(place) + shift);

  if (MyPlayerUnit* me = MyPlayerUnit::Get()) {
    Vec2 at = onPicture(me->node->GlobalPosition()) + shift, ahead = me->Direction().Normalized();
    DrawArrow(painter, at, ahead, 15, ink);
    DrawArrow(painter, at, ahead, 10.5f, Color());
  }
}

void MinimapController::DrawMark(Painter& painter, MinimapMark mark, Vec2 place) const {
  auto [tint, radius] = looks[size_t(mark)];
  const Rect window = node->LaidRect();
  if (mark == MinimapMark::BOSS) {  // stays inside the round window
    Vec2 way = place - window.Center();
    float most = std::min(window.width, window.height) / 2 - radius - 18;
    if (way.Length() > most) {
      place = window.Center() + way.Normalized() * most;
      const Vec2 ahead = way.Normalized(), edge = place + ahead * (radius + 2);
      DrawArrow(painter, edge, ahead, 15, ink);
      DrawArrow(painter, edge, ahead, 11, tint);
    }
  }
  if (mark >= MinimapMark::ENEMY) DrawArc(painter, place, 0, radius + 2, 0, 360, ink, ink);
  DrawArc(painter, place, 0, radius, 0, 360, tint, tint);
}
