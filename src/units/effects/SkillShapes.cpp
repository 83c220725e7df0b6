#include "units/effects/SkillShapes.h"

#include <numbers>

#include "core/Random.h"
#include "core/Renew.h"
#include "engine/frame/Time.h"
#include "units/body/UnitSkin.h"
#include "world/GameContainer.h"

REGISTER(FanCollider2D)
REGISTER(FanMotion)
REGISTER(RaycastBasedMesh)
REGISTER(UnitTargetEmitter)
REGISTER(ProjectorMaterialChanger)

constexpr float fullTurn = 2 * std::numbers::pi_v<float>;

template <class T>
static std::vector<Ref<T>> AllBelow(const Node& node) {
  std::vector<T*> found = node.AllInChildren<T>();
  return {found.begin(), found.end()};
}

// --- Fans

Shape FanCollider2D::Form() const {
  const float inner = std::max(innerRadius, 0.0f), sweep = ToDegrees(std::clamp(theta, 0.0f, fullTurn));
  return Sector(inner, std::max(outerRadius, inner), 90 - sweep, sweep);
}

void FanMotion::Created() {
  clips = node->GetInParents<Clips>();
  meshes = AllBelow<FanMesh>(*node);
  colliders = AllBelow<FanCollider2D>(*node);
}

void FanMotion::LateUpdate() {
  if (!clips) return;
  auto move = [&](float& value, const Curve<float>& curve) {
    return !curve.IsEmpty() && Utility::Renew(value, curve.At(clips->Share(), Ease::OutQuad));
  };
  auto shape = [&](auto& fan) {
    return move(fan.outerRadius, outerRadius) + move(fan.innerRadius, innerRadius) + move(fan.theta, theta) > 0;
  };
  for (auto& mesh : meshes) shape(*mesh);
  for (auto& collider : colliders) {
    if (shape(*collider)) collider->Refresh();
  }
}

// --- Beams

void RaycastBasedMesh::Created() { beams = AllBelow<Beam>(*node); }

void RaycastBasedMesh::LateUpdate() {
  const Matrix from = (targetTransform ? *targetTransform : *node).GlobalMatrix();
  const Vec2 way = from.Direction({1, 0});
  if (way == Vec2()) return;
  auto hit = Physics().Cast(from.origin, way.Normalized(), PhysicsWorld::Unlimited, targetLayer.bits);
  const float length = hit ? hit->distance / way.Length() : minDistance;
  for (auto& beam : beams) beam->length = length;
  trFollowStartPos->SetPosition({});
  trFollowEndPos->SetPosition({length, 0});
  area->SetWidth(length);
}

// --- The emitter

std::optional<Vec2> UnitTargetEmitter::FindAim() const {
  for (int dataID : targetUnitDataIDs) {
    MovableUnit* unit = GameContainer::Get() ? GameContainer::Get()->GetUnitByDataID(dataID) : nullptr;
    if (!unit) continue;
    Node* anchor = position == UnitSkinPosition::NONE ? nullptr : unit->unitSkin->Target(position);
    return anchor ? anchor->GlobalPosition() : unit->position;
  }
  return std::nullopt;
}

bool UnitTargetEmitter::Fly(Copy& copy, Vec2 aim) const {
  const Vec2 place = copy.node->GlobalPosition(), way = aim - place;
  const float step = speed * Time().delta;
  if (way.LengthSquared() < step * step || way == Vec2()) return false;
  const Vec2 forward = way.Normalized(), side{-forward.y, forward.x};
  const float wave = float(std::sin(double(Ratio(fullTurn, wavePeriod)) * (copy.phase + Time().real)));
  copy.node->SetGlobalPosition(place + forward * step + side * (waveAmp * Time().delta * wave));
  return true;
}

void UnitTargetEmitter::LateUpdate() {
  if (!obj) return;
  const double now = Time().real;
  const std::optional<Vec2> aim = FindAim();
  for (Copy& copy : copies) {
    if (copy.node && !copy.goneAt && !(aim && Fly(copy, *aim))) copy.goneAt = now + destroyDelay;
    if (copy.node && copy.goneAt && now >= *copy.goneAt) copy.node->Destroy();
  }
  std::erase_if(copies, [](const Copy& copy) { return !copy.node; });
  if (!aim || now < nextSpawnAt) return;
  nextSpawnAt = now + period;
  copies.push_back({obj->Clone(), Utility::RandomRange(0.0f, fullTurn)});
}

void UnitTargetEmitter::Deactivated() {
  for (Copy& copy : std::exchange(copies, {})) {
    if (copy.node) copy.node->Destroy();
  }
}

// --- The circle on the ground

void ProjectorMaterialChanger::Activated() {
  time = 0;
  isShrinking = false;
  Show();
}

void ProjectorMaterialChanger::Check() {
  time = 0;
  isShrinking = true;
}

void ProjectorMaterialChanger::Update() {
  if (opacity && isShrinking) return;  // its fade was cut short
  time += Time().delta;
  if (!opacity && !isShrinking && time >= timer) {
    Check();
    time = Time().delta;  // it shrinks from this frame on
  }
  Show();
}

void ProjectorMaterialChanger::Show() {
  constexpr float smallest = 0.01f / 4, fadingIn = 0.1f;  // shares of its size, and of its time
  const float share = Clamp01(Ratio(time, timer));
  if (!opacity) return node->SetScale(fullScale * Lerp(smallest, 1.0f, isShrinking ? 1 - share : share));
  node->opacity = !plusAndMinus ? 1 - share : share < fadingIn ? share / fadingIn : 1 - Clamp01(share / (1 - fadingIn));
}
