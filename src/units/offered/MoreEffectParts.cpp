#include "units/offered/MoreEffectParts.h"

#include "core/Random.h"
#include "engine/controls/Button.h"
#include "engine/figures/Clips.h"
#include "engine/figures/Particles.h"
#include "engine/frame/Tween.h"
#include "engine/stage/Stage.h"
#include "ui/PopupHost.h"

REGISTER(DeactiveInTime)
REGISTER(DestroyInTime)
REGISTER(DisableWhenInvisible)
REGISTER(AnimationRestarter)
REGISTER(BoundFX)
REGISTER(GameSounds)
REGISTER(DayNightCycle)
REGISTER(LightSetting)

// --- Time

void DeactiveInTime::Activated() {
  After(this, lifetime, [this] { node->SetActive(false); });
}

void DestroyInTime::Created() {
  Animate(this, 0, 1, lifetime, [](float) {}).Then([this] { node->Destroy(); });
}

void DisableWhenInvisible::LateUpdate() {
  const Drawable* drawn = node->Get<Drawable>();
  const Rect bounds = drawn ? drawn->Bounds() : Rect();
  const Shape seen = Placed(Hull::Box(bounds.Size(), bounds.Center()), node->GlobalMatrix());
  Switch(BoundsOf(seen).Overlaps(Rect::Between(ToWorld(TheScreen().size / -2), ToWorld(TheScreen().size / 2))));
}

void DisableWhenInvisible::Switch(bool on) {
  if (std::exchange(isOn, on) != on && target) target->SetEnabled(on);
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
