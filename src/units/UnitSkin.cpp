/*
 * Passes what happens to a unit on to all the figures of its body: motions, facing, colours, death
 * and return. The state of the body plays on track 0, and isRunning, stunned and stepSpeed
 * remember it so that it can be taken up again after a stun or a hit. Three tweens do the gradual
 * changes: flash and fade for colour and visibility, turn for width. Created must have gathered
 * figures and points before the other methods can reach them.
 */
#include "units/UnitSkin.h"

#include "data/ResourceUnit.h"
#include "engine/figures/Clips.h"
#include "engine/frame/Time.h"
#include "engine/template/Template.h"
#include "net/rules/Units.h"

REGISTER(UnitSkin)
REGISTER(UnitSkinTarget)

void UnitSkin::Created() {
  // Figures named in the file are kept as they are; the search is for a file that names none.
  if (spines.empty()) {
    for (SkeletonPlayer* spine : node->AllInChildren<SkeletonPlayer>()) spines.push_back(spine);
  }
  for (UnitSkinTarget* target : node->AllInChildren<UnitSkinTarget>()) targets.push_back(target);
  if (!groupColliders) groupColliders = node->Find("Colliders");
  if (!targetCircle) targetCircle = node->Find("UnitTarget");
}

void UnitSkin::Reset() {
  // The tweens stop first, or they would go on writing their colours and widths over the values
  // set below.
  for (Tween* tween : {&flash, &fade, &turn}) tween->Stop();
  if (tombStone) tombStone->Destroy();
  attackedAt = hitAnimationPlayedAt = 0;
  stunned = false;
  targetCircle->SetActive(false);
  ClearAnimation();
  SetWidth(1);
  SetSpineAlpha(1, 1);
  SetTintColor({}, {});
  ApplyGrayScale(false);
}

Node* UnitSkin::Target(UnitSkinPosition position) {
  auto found = std::ranges::find(targets, position, [](const Ref<UnitSkinTarget>& target) { return target->position; });
  return found == targets.end() ? nullptr : (*found)->node;
}

Vec2 UnitSkin::GetSize() const {
  if (size != Vec2() || spines.empty()) return size;
  Vec2 scale = spines[0]->node->Scale();
  // A mirrored figure has a negative scale, but its size must stay positive.
  return spines[0]->RestBounds().Size() * Vec2{std::abs(scale.x), std::abs(scale.y)};
}

// --- animations

bool UnitSkin::SetAnimation(int track, std::string_view name, bool loop, bool resetAfterAnimation, float timeScale) {
  bool isPlayed = false;
  for (Ref<SkeletonPlayer>& spine : spines) {
    if (!spine->Play(track, name, loop, timeScale)) continue;
    // A looping motion has no end after which it could blend out.
    if (resetAfterAnimation && !loop) spine->QueueBlendOut(track);
    isPlayed = true;
  }
  return isPlayed;
}

bool UnitSkin::AddAnimation(int track, std::string_view name, bool loop, float delay) {
  bool isPlayed = false;
  for (Ref<SkeletonPlayer>& spine : spines) isPlayed |= spine->Queue(track, name, loop, delay);
  return isPlayed;
}

void UnitSkin::ClearAnimation() {
  for (Ref<SkeletonPlayer>& spine : spines) spine->Clear();
}

void UnitSkin::ClearAnimation(int track, float mixDuration) {
  for (Ref<SkeletonPlayer>& spine : spines) spine->BlendOut(track, mixDuration);
}

void UnitSkin::StopAnimation(int track, std::string_view name, float mixDuration) {
  for (Ref<SkeletonPlayer>& spine : spines) {
    const Skeleton* data = spine->Data();
    const Motion* motion = data ? data->FindMotion(name) : nullptr;
    // Another motion that has since taken the track is left alone.
    if (motion && spine->Playing(track) == motion->name) spine->BlendOut(track, mixDuration);
  }
}

// --- what the unit does

void UnitSkin::SetUnitStateAnimation(int newState, float newStepSpeed) {
  isRunning = newState & UnitState::RUNNING;
  stepSpeed = newStepSpeed;
  isRunning ? dust->Play() : dust->Stop();
  // While stunned, the state is only remembered; HandleStun plays it when the stun ends.
  if (!stunned) SetAnimation(0, isRunning ? "Run" : "Idle", true, false, isRunning ? stepSpeed : 1);
}

void UnitSkin::HandleStun(bool stun) {
  // A repeated call with the same value must not start the motion again.
  if (std::exchange(stunned, stun) == stun) return;
  if (!stun) {
    SetUnitStateAnimation(isRunning ? UnitState::RUNNING : 0, stepSpeed);
  } else if (SetAnimation(0, "Stun1")) {
    AddAnimation(0, "Stun2", true);
  } else {
    SetAnimation(0, "Stun", true);
  }
}

// It turns like a sheet of paper, but is never seen from the edge.
void UnitSkin::SetDirection(Vec2 direction, bool atOnce) {
  constexpr float seconds = 0.12f;
  Vec2 scale = node->Scale();
  // An almost vertical direction says nothing about left or right, so the unit keeps its side.
  if (std::abs(direction.x) <= 0.01f || (direction.x < 0) == (scale.x < 0)) return;
  node->SetScale({-scale.x, scale.y});
  turn.Stop();
  if (atOnce) return SetWidth(1);
  // The node is already mirrored, so a share of -1 still looks like the old side and 1 like the
  // new one.
  turn = Animate(this, -1, 1, seconds, [this](float share) {
    constexpr float narrowest = 0.3f;
    // Shares near 0 are widened but keep their sign: -0.1 becomes -0.3, and 0.1 becomes 0.3.
    SetWidth(std::copysign(std::max(std::abs(share), narrowest), share));
  });
}

void UnitSkin::SetWidth(float share) {
  // The height serves as the figure's true scale, since the width changes during a turn. A height
  // of 0.5 and a share of -1 give -0.5 by 0.5.
  for (Ref<SkeletonPlayer>& spine : spines) spine->node->SetScale(Vec2{share, 1} * spine->node->Scale().y);
}

void UnitSkin::HandleAttacked(const ResourceUnit& resUnit) {
  constexpr float flashSeconds = 0.3f, secondsBetweenFlashes = 0.255f;
  double now = Time().utc;
  if (!IsActive()) return;
  // Under quick hits the flash would otherwise start over each time and stay red. After one at 10,
  // the next can start from 10.255.
  if (now >= attackedAt + secondsBetweenFlashes) {
    attackedAt = now;
    flash.Stop();
    flash = Animate(this, 0, 1, flashSeconds, [this](float share) {
              ShowColor(Lerp(Color{1, 0, 0}, tintColor, share));
            }).SetEase(Ease::Linear);
  }
  float pause = resUnit.hitAnimationDuration + resUnit.delayBetweenHitAnimation;
  // A motion of 0.4 seconds and a delay of 0.6 let the hit motion play once a second at most,
  // however many hits land.
  if (resUnit.hitAnimation.empty() || now < hitAnimationPlayedAt + pause) return;
  hitAnimationPlayedAt = now;
  SetAnimation(0, resUnit.hitAnimation);
  // The hit motion has replaced the state on track 0, so that state is queued behind it.
  if (!stunned) {
    AddAnimation(0, isRunning ? "Run" : "Idle", true);
  } else if (!AddAnimation(0, "Stun2", true)) {
    AddAnimation(0, "Stun", true);
  }
}

void UnitSkin::HandleDead(bool create) {
  if (tombStone) tombStone->Destroy();
  fade.Stop();
  // The figures are hidden and their time stands still; the stone hangs on the skin's own node and
  // stays visible.
  SetSpineAlpha(0, 0);
  tombStone = Instantiate("TombStone", node);
  if (!create) tombStone->GetOrAdd<Clips>()->Play("Spawn");
}

void UnitSkin::HandleRevive() {
  constexpr float seconds = 0.5f;
  if (tombStone) tombStone->Destroy();
  fade.Stop();
  // HandleFadeOut may have left the colour transparent, and raising the opacity alone would not
  // bring the figures back.
  ShowColor(tintColor);
  if (!IsActive()) return SetSpineAlpha(1, 1);
  fade = Animate(this, 0, 1, seconds, [this](float alpha) { SetSpineAlpha(alpha, 1); }).SetEase(Ease::Linear);
}

void UnitSkin::HandleFadeOut(float duration, float delay) {
  fade.Stop();
  // This fades the colour, not the opacity that HandleDead and HandleRevive use. They share one
  // tween, so a new fade ends the old one.
  fade = Animate(this, 0, 1, duration, [this](float share) { ShowColor(Lerp(tintColor, Color{1, 1, 1, 0}, share)); })
             .SetEase(Ease::Linear)
             .SetDelay(delay);
}

// --- colours

void UnitSkin::SetTintColor(std::optional<Color> tint, std::optional<Color> dark) {
  // The tint is kept because flashes and fades start from it or return to it. Without a tint or
  // dark colour, the defaults apply.
  tintColor = tint.value_or(Color());
  for (Ref<SkeletonPlayer>& spine : spines) spine->dark = dark.value_or(Color{0, 0, 0});
  ShowColor(tintColor);
}

void UnitSkin::ShowColor(Color color) {
  for (Ref<SkeletonPlayer>& spine : spines) spine->color = color;
}

void UnitSkin::ApplyGrayScale(bool grayScale) {
  for (Ref<SkeletonPlayer>& spine : spines) spine->grey = grayScale;
}

void UnitSkin::SetSpineAlpha(float alpha, float timeScale) {
  for (Ref<SkeletonPlayer>& spine : spines) {
    spine->node->opacity = alpha;
    spine->speed = timeScale;
  }
}
