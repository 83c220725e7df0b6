#include "units/effects/EffectParts.h"

#include <ranges>

#include "engine/frame/Time.h"
#include "engine/physics/Collider.h"
#include "engine/stage/Stage.h"
#include "ui/PopupHost.h"

REGISTER(TargetFollower)
REGISTER(Rotation)
REGISTER(Upright)
REGISTER(ParticleScript_eco)
REGISTER(PeriodicShaker)
REGISTER(CompactTweener)
REGISTER(ColliderTurnOff)
REGISTER(PlayFX)

// --- Motion

void TargetFollower::LateUpdate() {
  if (owner && !*owner) target = nullptr;
  if (target) node->SetGlobalPosition(target->GlobalPosition());
}

// What its parents turn it by
static float AngleAbove(const Node& node) {
  float above = 0;
  for (const Node* parent = node.Parent(); parent; parent = parent->Parent()) above += parent->Rotation();
  return above;
}

void Rotation::Started() {
  if (targetTransforms.empty()) targetTransforms.push_back(node);
}

void Rotation::Update() {
  euler = std::fmod(euler + speed * Time().delta, 360.0f);
  for (const Ref<Node>& target : targetTransforms) {
    if (target) target->SetRotation(euler - AngleAbove(*target));
  }
}

void Upright::LateUpdate() {
  const Vec2 scale = node->Scale();
  const float height = std::abs(scale.y);
  node->SetScale({scale.x, node->GlobalMatrix().right.x < 0 ? -height : height});
}

void ParticleScript_eco::Update() { node->SetRotation(std::fmod(node->Rotation() + speed * Time().delta, 360.0f)); }

void PeriodicShaker::Update() {
  const float period =
      curveX.IsEmpty() || curveY.IsEmpty() ? 0 : std::max(curveX.keys.back().at, curveY.keys.back().at);
  if (period <= 0) return;
  const float time = float(std::fmod(Time().real, double(period)));
  node->SetPosition(initPos + Vec2{curveX.At(time), curveY.At(time)} * magnitude);
}

Vec2 CompactTweener::Value() const {
  if (animationType == TweenedValue::Rotate) return {AngleAbove(*node) + node->Rotation(), 0};
  if (animationType == TweenedValue::Scale) return node->Scale();
  return IsOnCanvas(*node) ? node->Position() : node->GlobalPosition();
}

void CompactTweener::SetValue(Vec2 value) {
  if (animationType == TweenedValue::Rotate) return node->SetRotation(value.x - AngleAbove(*node));
  if (animationType == TweenedValue::Scale) return node->SetScale(value);
  IsOnCanvas(*node) ? node->SetPosition(value) : node->SetGlobalPosition(value);
}

void CompactTweener::Activated() {
  SetValue(rest);
  Run(Play());
}

Tween CompactTweener::Move(Vec2 from, Vec2 to) {
  auto show = [=, this](float share) { SetValue(Lerp(from, to, curve.At(share))); };
  return tween = Animate(this, 0, 1, duration, show).SetEase(Ease::Linear);
}

Routine CompactTweener::Play() {
  if (startDelay > 0) co_await Seconds(startDelay);
  const Vec2 start = isInitStart ? startValue : Value();
  do {
    SetValue(start);
    co_await Move(start, endValue);
    if (isLooping && loopType == TweenLoop::Yoyo) co_await Move(endValue, start);
    if (loopDelay > 0 || duration <= 0) co_await Seconds(loopDelay);
  } while (isLooping);
}

// --- Time

void ColliderTurnOff::Activated() {
  auto turn = [this](bool on) {
    for (Component* component : node->Components()) {
      if (dynamic_cast<Collider*>(component)) component->SetEnabled(on);
    }
  };
  turn(true);
  After(this, timer, [turn] { turn(false); });
}

// --- Sound

void PlayFX::PlayFx(std::string_view names) {
  for (auto name : std::views::split(names, ',')) PopupHost::Get().PlayFX({name.begin(), name.end()});
}

void PlayFX::Activated() {
  for (const FX& fx : onAwake) After(this, fx.delay, [name = fx.soundName] { PlayFx(name); });
}
