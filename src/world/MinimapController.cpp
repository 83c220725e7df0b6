#include "world/MinimapController.h"

#include "data/ResourceUnit.h"
#include "engine/draw/Shapes.h"
#include "shell/player/PlayState.h"
#include "units/MyPlayerUnit.h"
#include "units/body/Mission_NPC.h"
#include "units/body/UnitSkin.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"

REGISTER(MinimapController)

namespace {

constexpr Color ink{0.12f, 0.08f, 0.2f, 0.9f};

constexpr struct {
  Color color;
  float radius;
  const char* icon = nullptr;
  bool isArea = false;    // it fades towards its edge
  bool isBubble = false;  // it stays in the window, and points to where it is
} looks[size_t(MinimapMark::Count)] = {
    {.color = {0.9f, 0.2f, 0.25f, 0.45f}, .radius = 44, .isArea = true},
    {.color = {0.3f, 0.45f, 1, 0.5f}, .radius = 44, .isArea = true},
    {.color = {0.21f, 0.82f, 0.77f, 1}, .radius = 11, .icon = "shinto-shrine"},
    {.color = {0.95f, 0.42f, 0.3f, 1}, .radius = 4.5f},
    {.color = {0.5f, 0.92f, 0.62f, 1}, .radius = 6},
    {.color = {0.5f, 0.78f, 1, 1}, .radius = 6},
    {.color = {0.95f, 0.73f, 0.27f, 1}, .radius = 12, .icon = "tied-scroll", .isBubble = true},
    {.color = {1, 0.36f, 0.42f, 1}, .radius = 14, .icon = "crowned-skull", .isBubble = true},
};

bool OffersMission(const MovableUnit& unit) {
  if (!unit.unitSkin || !unit.unitSkin->node->GetInChildren<Mission_NPC>()) return false;
  MissionNews news = Mission_NPC::news();
  return news.ready && !news.completed && !news.doing;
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

void MinimapController::LateUpdate() { btSetFlag->SetActive(playState.map && playState.map->IsHuntable()); }

void MinimapController::Draw(Painter& painter) {
  GameContainer* field = GameContainer::Get();
  if (!field || !field->mapRoot) return;
  if (field->camera->target && !playState.powerSaving) {
    followed = field->camera->target->GlobalPosition();
    FindMarks(*field);
  }
  const MapRoot2& map = *field->mapRoot;
  const float scale = Ratio(float(map.minimapMagnifier), mapSizeFitter);  // canvas units in a world unit
  const Rect window = node->LaidRect();
  const Vec2 size = map.PaddedBounds().Size() * scale;
  auto onPicture = [&](Vec2 place) { return (place - map.paddingOffset) * scale; };
  const Vec2 shift = window.Center() - Scroll(onPicture(followed), size, window.Size());

  if (const Picture* picture = field->resMap->minimapTexture.Get()) {
    DrawPicture(painter, *picture, {shift.x - size.x / 2, shift.y - size.y / 2, size.x, size.y}, {.color = color});
  }
  for (const Mark& mark : marks) DrawMark(painter, mark.kind, onPicture(mark.place) + shift);
  if (MyPlayerUnit* me = MyPlayerUnit::Get()) {
    Vec2 at = onPicture(followed) + shift, ahead = me->Direction().Normalized();
    DrawArrow(painter, at, ahead, 15, ink);
    DrawArrow(painter, at, ahead, 10.5f, Color());
  }
}

void MinimapController::FindMarks(GameContainer& field) {
  constexpr MinimapMark ofObjects[] = {MinimapMark::PORTAL, MinimapMark::SPAWNER, MinimapMark::SPAWNER_BLUE};
  marks.clear();
  for (const MapRoot2::MinimapObject& one : field.mapRoot->minimapObjects) {
    bool isThere = one.target && one.target->IsActive();  // a map may switch its ways off
    if (isThere) marks.push_back({ofObjects[int(one.minimapObjectTag)], one.target->GlobalPosition()});
  }
  for (MovableUnit* unit : field.Units()) {
    if (auto mark = MarkOf(*unit)) marks.push_back({*mark, unit->position});
  }
  std::ranges::stable_sort(marks, {}, &Mark::kind);
}

std::optional<MinimapMark> MinimapController::MarkOf(const MovableUnit& unit) {
  const ResourceUnit& data = *unit.resUnit;
  if (unit.isLocalPlayer || data.ContainsTag(Tag::NOT_SHOW_MINIMAP)) return {};
  for (auto [tag, mark] : {std::pair{Tag::BOSS, MinimapMark::BOSS},
                           {Tag::AVATAR, MinimapMark::PLAYER},
                           {Tag::NPC, MinimapMark::NPC},
                           {Tag::ENEMY, MinimapMark::ENEMY}}) {
    if (data.ContainsTag(tag)) return mark == MinimapMark::NPC && OffersMission(unit) ? MinimapMark::QUEST : mark;
  }
  return {};
}

Vec2 MinimapController::Scroll(Vec2 followed, Vec2 picture, Vec2 window) {
  Vec2 room = (picture - window) * 0.5f;
  auto limit = [](float at, float most) { return most > 0 ? std::clamp(at, -most, most) : 0; };
  return {limit(followed.x, room.x), limit(followed.y, room.y)};
}

void MinimapController::DrawMark(Painter& painter, MinimapMark mark, Vec2 place) const {
  const auto [tint, radius, icon, isArea, isBubble] = looks[size_t(mark)];
  if (isArea) {
    DrawArc(painter, place, 0, radius / 2, 0, 360, tint, tint);
    DrawArc(painter, place, radius / 2, radius, 0, 360, tint, Color(tint.r, tint.g, tint.b, 0));
    return;
  }
  const Rect window = node->LaidRect();
  const Vec2 way = place - window.Center();
  const float farthest = std::min(window.width, window.height) / 2 - radius - 16;
  if (isBubble && way.Length() > farthest) {
    place = window.Center() + way.Normalized() * farthest;
    const Vec2 ahead = way.Normalized(), edge = place + ahead * (radius + 2);
    DrawArrow(painter, edge, ahead, 15, ink);
    DrawArrow(painter, edge, ahead, 11, tint);
  }
  auto draw = [&](const Picture& picture, float half, Color tone) {
    DrawPicture(painter, picture, {place.x - half, place.y - half, half * 2, half * 2}, {.color = tone});
  };
  const Picture& disc = *FindPicture("disc");
  draw(disc, radius + 2, ink);
  draw(disc, radius, tint);
  if (icon) draw(*FindPicture(icon), radius * 0.8f, ink);
}
