#include "units/effects/EffectParts.h"

#include <ranges>

#include "core/Random.h"
#include "engine/controls/Button.h"
#include "engine/figures/Clips.h"
#include "engine/figures/Particles.h"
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
REGISTER(DeactiveInTime)
REGISTER(DestroyInTime)
REGISTER(ColliderTurnOff)
REGISTER(DisableWhenInvisible)
REGISTER(AnimationRestarter)
REGISTER(PlayFX)
REGISTER(BoundFX)
REGISTER(GameSounds)
REGISTER(DayNightCycle)
REGISTER(LightSetting)

// --- Motion

void TargetFollower::LateUpdate() {
  if (target && !target->Parent()) target = nullptr;  // it is back in its pool, and will serve another unit
  if (target) node->SetGlobalPosition(target->GlobalPosition());
}

void Rotation::Started() {
  if (targetTransforms.empty()) targetTransforms.push_back(node);
}

void Rotation::Update() {
  euler = std::fmod(euler + speed * Time().delta, 360.0f);
  for (const Ref<Node>& target : targetTransforms) {
    if (!target) continue;
    float above = 0;
    for (Node* parent = target->Parent(); parent; parent = parent->Parent()) above += parent->Rotation();
    target->SetRotation(euler - above);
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
  if (animationType == TweenedValue::Rotate) return {node->Rotation(), 0};
  return animationType == TweenedValue::Move ? node->Position() : node->Scale();
}

void CompactTweener::SetValue(Vec2 value) {
  if (animationType == TweenedValue::Rotate) return node->SetRotation(value.x);
  animationType == TweenedValue::Move ? node->SetPosition(value) : node->SetScale(value);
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

void DeactiveInTime::Activated() {
  After(this, lifetime, [this] { node->SetActive(false); });
}

void DestroyInTime::Created() {
  Animate(this, 0, 1, lifetime, [](float) {}).Then([this] { node->Destroy(); });
}

void ColliderTurnOff::Activated() {
  auto turn = [this](bool on) {
    for (Component* component : node->Components()) {
      if (dynamic_cast<Collider*>(component)) component->SetEnabled(on);
    }
  };
  turn(true);
  After(this, timer, [turn] { turn(false); });
}

void DisableWhenInvisible::LateUpdate() {
  if (!target) return;
  const Drawable* drawn = node->Get<Drawable>();
  const Vec2 reach = drawn ? Vec2{drawn->Bounds().width, drawn->Bounds().height} : Vec2();
  const Vec2 away = node->GlobalPosition() - fieldView.center, view = ToWorld(TheScreen().size / 2) - fieldView.center;
  target->SetEnabled(std::abs(away.x) <= view.x + reach.x && std::abs(away.y) <= view.y + reach.y);
}

void AnimationRestarter::Created() {
  if (Button* button = node->Get<Button>()) button->onClick.Add(this, OnRestart);
}

void AnimationRestarter::OnRestart() {
  for (Particles* particles : Scene()->AllInChildren<Particles>()) {
    if (particles->IsActive()) particles->Restart();
  }
  for (Clips* clips : Scene()->AllInChildren<Clips>()) {
    if (clips->IsActive()) clips->Play(clips->start);
  }
}

// --- Sound

void PlayFX::PlayFx(std::string_view names) {
  for (auto name : std::views::split(names, ',')) PopupHost::Get().PlayFX({name.begin(), name.end()});
}

void PlayFX::Activated() {
  for (const FX& fx : onAwake) After(this, fx.delay, [name = fx.soundName] { PlayFx(name); });
}

void BoundFX::ContactBegan(const Contact&) {
  if (!sounds.empty()) PopupHost::Get().PlayFX(Utility::PickOne(sounds));
}

const GameSound* GameSounds::Find(GameSoundTypes type, int id) const {
  const GameSound* usual = nullptr;
  for (const GameSound& sound : gameSounds) {
    if (sound.type != type) continue;
    if (id == 0 || sound.id == id) return &sound;
    if (sound.id == 0 && !usual) usual = &sound;
  }
  return usual;
}

void GameSounds::PlayFX(const GameSound& sound) const {
  if (!sound.soundName.empty()) PopupHost::Get().PlayFX(sound.soundName);
}

void GameSounds::PlayFX(GameSoundTypes type, int id) const {
  if (const GameSound* sound = Find(type, id)) PlayFX(*sound);
}

// --- Light

void DayNightCycle::Created() {
  if (MapLight* light = node->GetInParents<MapLight>()) light->color = ambientColor;
}

void LightSetting::Update() {
  if (MapLight* light = node->GetInParents<MapLight>()) light->color = ambientColor;
  directionLight->color = lightColor;
}
