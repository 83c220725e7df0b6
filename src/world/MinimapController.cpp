#include "world/MinimapController.h"

#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/base/Log.h"
#include "engine/draw/Shapes.h"
#include "shell/player/PlayState.h"
#include "units/MyPlayerUnit.h"
#include "units/body/Mission_NPC.h"
#include "units/body/UnitSkin.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"

REGISTER(MinimapController)
REGISTER(MinimapGround)

constexpr Color ink{0.12f, 0.08f, 0.2f, 0.9f};
constexpr float markRadius = 10, areaRadius = 362.88f / 2;

constexpr struct {
  Color color;
  float radius;
  const char* icon = nullptr;
  bool isArea = false;    // it fades towards its edge
  bool isBubble = false;  // it stays in the window, and points to where it is
} looks[size_t(MinimapMark::Count)] = {
    {.color = {0.9f, 0.2f, 0.25f, 0.45f}, .radius = areaRadius, .isArea = true},
    {.color = {0.3f, 0.45f, 1, 0.5f}, .radius = areaRadius, .isArea = true},
    {.color = {0.21f, 0.82f, 0.77f, 1}, .radius = 1.5f * markRadius, .icon = "shinto-shrine"},
    {.color = {0.95f, 0.42f, 0.3f, 1}, .radius = 0.45f * markRadius},
    {.color = {0.5f, 0.92f, 0.62f, 1}, .radius = 0.6f * markRadius},
    {.color = {0.5f, 0.78f, 1, 1}, .radius = 0.6f * markRadius},
    {.color = {0.95f, 0.73f, 0.27f, 1}, .radius = markRadius, .icon = "tied-scroll", .isBubble = true},
    {.color = {1, 0.36f, 0.42f, 1}, .radius = 1.5f * markRadius, .icon = "crowned-skull", .isBubble = true},
};

static bool OffersMission(const MovableUnit& unit) {
  if (!unit.unitSkin || !unit.unitSkin->node->GetInChildren<Mission_NPC>()) return false;
  MissionNews news = Mission_NPC::news();
  return news.ready && !news.completed && !news.doing;
}

static void DrawArrow(Painter& painter, Vec2 at, Vec2 ahead, float length, Color color) {
  constexpr uint16_t corners[] = {0, 1, 2, 0, 2, 3};
  Vec2 aside{-ahead.y, ahead.x}, end = at - ahead * (length * 0.8f);
  Vec2 points[] = {at + ahead * length, end + aside * (length * 0.8f), at - ahead * (length * 0.35f),
                   end - aside * (length * 0.8f)};
  Vertex* arrow = painter.Triangles(0, 4, corners);
  for (int i = 0; i < 4; i++) arrow[i] = {.at = points[i], .uv = {}, .color = color};
}

// Strong where they come up, and a breath of its colour around that.
static void DrawArea(Painter& painter, Vec2 at, float radius, Color color) {
  const float core = 0.12f * radius, glow = 0.3f * radius;
  const Color faint = color.WithAlpha(color.a * 0.2f);
  DrawArc(painter, at, 0, core, 0, 360, color, color);
  DrawArc(painter, at, core, glow, 0, 360, color, faint);
  DrawArc(painter, at, glow, radius, 0, 360, faint, color.WithAlpha(0));
}

// --- where things are

void MinimapController::InitMinimap(const ResourceMap& map) {
  constexpr MinimapMark ofTags[] = {MinimapMark::PORTAL, MinimapMark::SPAWNER, MinimapMark::SPAWNER_BLUE};
  btSetFlag->SetActive(map.IsHuntable());
  markerPool.clear();
  markers.clear();
  GameContainer* field = GameContainer::Get();
  if (!field || !field->mapRoot) return;
  for (const MapRoot2::MinimapObject& one : field->mapRoot->minimapObjects) {
    if (!one.target) {
      LogError(R"(Missing Target for minimap object at Map = {}! Please check "MapRoot"-"Minimap Objects" settings in )"
               "map scene.",
               int(map.id));
      continue;
    }
    InstantiateMarker(ofTags[int(one.minimapObjectTag)]).position = AdjustedPosition(one.target->GlobalPosition());
  }
}

void MinimapController::LateUpdate() {
  if (std::exchange(map, playState.map) != playState.map) {
    btSetFlag->SetActive(false);
    if (map) InitMinimap(*map);
  }
  if (map) UpdateMinimap();
}

void MinimapController::UpdateMinimap() {
  GameContainer* field = GameContainer::Get();
  if (!field || !field->mapRoot || !field->camera->target || playState.powerSaving) return;
  const MapRoot2& root = *field->mapRoot;
  const Vec2 picture = (root.paddedMax - root.paddedMin) * Ratio(float(root.minimapMagnifier), mapSizeFitter);
  const Vec2 followed = field->camera->target->GlobalPosition();
  middle = Scroll(AdjustedPosition(followed), picture, node->LaidRect().Size());
  for (MovableUnit* unit : field->Units()) Show(*unit, followed);
}

void MinimapController::Show(const MovableUnit& unit, Vec2 followed) {
  const std::optional<MinimapMark> sprite = MarkOf(unit);
  auto known = markerPool.find(unit.ID());
  if (known != markerPool.end() && known->second->Icon() != sprite) ClearMarker(unit);
  if (!sprite) return;
  MinimapMarker*& marker = markerPool[unit.ID()];
  if (!marker) marker = &InstantiateMarker(*sprite);
  const bool isFar = looks[size_t(*sprite)].isBubble && IsOutsideMap(unit.position);
  marker->position = AdjustedPosition(unit.position, isFar);
  marker->SetBubble(isFar, followed - unit.position);
}

MinimapMarker& MinimapController::InstantiateMarker(MinimapMark sprite) {
  auto above = std::ranges::find_if(markers, [sprite](const MinimapMarker& other) { return other.Icon() > sprite; });
  return *markers.emplace(above, sprite);
}

void MinimapController::ClearMarker(const MovableUnit& unit) {
  auto known = markerPool.extract(unit.ID());
  if (known) markers.remove_if([&](const MinimapMarker& marker) { return &marker == known.mapped(); });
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

Vec2 MinimapController::AdjustedPosition(Vec2 place, bool clamped) const {
  const GameContainer* field = GameContainer::Get();
  if (!field || !field->mapRoot) return {};
  const MapRoot2& root = *field->mapRoot;
  const Vec2 at = (place - root.paddingOffset) * Ratio(float(root.minimapMagnifier), mapSizeFitter);
  if (!clamped) return at;
  const Vec2 room = node->LaidRect().Size() / 2 - Vec2{1, 1};
  auto limit = [](float at, float middle, float room) {
    return room > 0 ? std::clamp(at, middle - room, middle + room) : middle;
  };
  return {limit(at.x, middle.x, room.x), limit(at.y, middle.y, room.y)};
}

bool MinimapController::IsOutsideMap(Vec2 place) const {
  return Distance(AdjustedPosition(place, true), AdjustedPosition(place)) >= 1e-5f;
}

// --- how they look

Vec2 MinimapController::InWindow(Vec2 onPicture) const { return onPicture - middle + node->LaidRect().Center(); }

void MinimapController::DrawGround(Painter& painter, Color color) const {
  const GameContainer* field = GameContainer::Get();
  if (!map || !field || !field->mapRoot) return;
  const MapRoot2& root = *field->mapRoot;
  if (const Picture* picture = map->minimapTexture.Get()) {
    const Vec2 min = InWindow(AdjustedPosition(root.paddedMin)), max = InWindow(AdjustedPosition(root.paddedMax));
    DrawPicture(painter, *picture, Rect::Between(min, max), {.color = color});
  }
  const Rect window = node->LaidRect();
  for (const MinimapMarker& marker : markers) {
    const Vec2 at = InWindow(marker.position);
    const float reach = looks[size_t(marker.Icon())].radius + 2;
    const bool isSeen = window.Overlaps({at.x - reach, at.y - reach, 2 * reach, 2 * reach});
    if (isSeen && !marker.HasBubble()) marker.Draw(painter, at);
  }
}

void MinimapController::Draw(Painter& painter) {
  const GameContainer* field = GameContainer::Get();
  if (!map || !field || !field->mapRoot) return;
  for (const MinimapMarker& marker : markers) {
    if (marker.HasBubble()) marker.Draw(painter, InWindow(marker.position));
  }
  const MyPlayerUnit* me = MyPlayerUnit::Get();
  const Node* followed = field->camera->target.Get();
  if (!me) return;
  const Vec2 at = InWindow(AdjustedPosition(followed ? followed->GlobalPosition() : me->position)),
             ahead = me->Direction().Normalized();
  DrawArrow(painter, at, ahead, 15, ink);
  DrawArrow(painter, at, ahead, 10.5f, Color());
}

void MinimapMarker::SetBubble(bool on, Vec2 direction) {
  hasBubble = on;
  ahead = -direction.Normalized();
}

void MinimapMarker::Draw(Painter& painter, Vec2 at) const {
  const auto [tint, radius, sign, isArea, isBubble] = looks[size_t(icon)];
  if (isArea) return DrawArea(painter, at, radius, tint);
  if (hasBubble) {
    const Vec2 edge = at + ahead * (radius + 2);
    DrawArrow(painter, edge, ahead, 15, ink);
    DrawArrow(painter, edge, ahead, 11, tint);
  }
  auto draw = [&](const Picture& picture, float half, Color tone) {
    DrawPicture(painter, picture, {at.x - half, at.y - half, half * 2, half * 2}, {.color = tone});
  };
  const Picture& disc = *FindPicture("disc");
  draw(disc, radius + 2, ink);
  draw(disc, radius, tint);
  if (sign) draw(*FindPicture(sign), radius * 0.8f, ink);
}
