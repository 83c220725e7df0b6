/*
 * Drives the figures of one body together, offering motions, speeds and colours to all of them.
 * State, stun and hits choose the motions, and PlayState picks the loop to which the body returns.
 * The colour is mixed by ShowColor from tint, alpha, flashed and faded, so a change to these is
 * seen only once it runs. The tweens flash and fade write such shares over time, and have to be
 * stopped before the shares are set by hand.
 */
#include "units/body/UnitSkin.h"

#include "core/Colors.h"
#include "data/ResourceUnit.h"
#include "engine/base/Log.h"
#include "engine/figures/Clips.h"
#include "engine/frame/Time.h"
#include "engine/template/Template.h"
#include "net/messages/items.pb.h"
#include "net/records/Units.h"
#include "shell/Sounds.h"
#include "units/body/GearAttachment.h"

REGISTER(UnitSkin)
REGISTER(UnitSkinTarget)

static constexpr const char* steps = "footstep";

void UnitSkin::Created() {
  if (spines.empty()) {
    for (SkeletonPlayer* spine : node->AllInChildren<SkeletonPlayer>()) spines.push_back(spine);
  }
  // Noted before the loop, so that points named in the file stay. Among several of one position
  // the last is taken here, while Target returns the first.
  const bool findsRotate = !rotateTarget, findsCanvas = !canvasTarget;
  for (UnitSkinTarget* target : node->AllInChildren<UnitSkinTarget>()) {
    targets.push_back(target);
    if (findsRotate && target->position == UnitSkinPosition::ROTATE) rotateTarget = target;
    if (findsCanvas && target->position == UnitSkinPosition::CANVAS) canvasTarget = target;
  }
  if (!groupColliders) groupColliders = node->Find("Colliders");
  if (!targetCircle) targetCircle = node->Find("UnitTarget");
}

void UnitSkin::Reset() {
  // A tween still running would write its share again after the zeros below.
  for (Tween* tween : {&flash, &fade}) tween->Stop();
  if (tombStone) tombStone->Destroy();
  attackedAt = hitAnimationPlayedAt = 0;
  flashed = faded = 0;
  isRunning = stunned = hasAppeared = false;
  targetCircle->SetActive(false);
  dust->Stop();
  SetGear(nullptr);
  ClearAnimation();
  SetSpineAlpha(1, 1);
  SetTintColor({}, {});
  ApplyGrayScale(false);
}

void UnitSkin::SetSpineEnable() {
  for (Ref<SkeletonPlayer>& spine : spines) spine->SetEnabled(true);
}

Node* UnitSkin::Target(UnitSkinPosition position) {
  auto found = std::ranges::find(targets, position, [](const Ref<UnitSkinTarget>& target) { return target->position; });
  return found == targets.end() ? nullptr : (*found)->node;
}

Vec2 UnitSkin::GetSize() const {
  if (size != Vec2() || spines.empty()) return size;
  Vec2 scale = spines[0]->node->Scale();
  // Absolute values, since a mirrored figure has a negative x: bounds of 100 by 200 at a scale of
  // -0.5 and 0.5 give 50 by 100.
  return spines[0]->RestBounds().Size() * Vec2{std::abs(scale.x), std::abs(scale.y)};
}

// Stays true until Reset once a figure has had its pictures; a body without figures counts as seen
// at once.
bool UnitSkin::HasAppeared() {
  auto isThere = [](const Ref<SkeletonPlayer>& spine) { return spine->HasPictures(); };
  return hasAppeared = hasAppeared || spines.empty() || std::ranges::any_of(spines, isThere);
}

// --- animations

static bool Plays(const SkeletonPlayer& spine, int track, std::string_view name) {
  const Motion* motion = spine.Data() ? spine.Data()->FindMotion(name) : nullptr;
  return motion && spine.Playing(track) == motion->name;
}

bool UnitSkin::SetAnimation(int track, std::string_view name, bool loop, bool resetAfterAnimation,
                            bool setAnimationName, float timeScale) {
  bool isPlayed = false;
  constexpr float alike = 0.1f;
  for (Ref<SkeletonPlayer>& spine : spines) {
    // Looks at track 0 even when another track is asked for. A figure passed over here does not
    // count as played, so the result can be false while the motion runs.
    if (Plays(*spine, 0, name) && std::abs(spine->speed - timeScale) < alike) continue;  // the body does that already
    if (!spine->Play(track, name, loop, timeScale)) continue;
    if (setAnimationName) spine->motion = name;
    if (resetAfterAnimation && !loop) spine->QueueBlendOut(track);
    isPlayed = true;
  }
  return isPlayed;
}

bool UnitSkin::AddAnimation(int track, std::string_view name, bool loop, float delay) {
  bool isPlayed = false;
  for (Ref<SkeletonPlayer>& spine : spines) {
    if (spine->Queue(track, name, loop, delay)) {
      // A motion that does not loop is followed by a blend out unasked, while SetAnimation needs
      // resetAfterAnimation for that.
      if (!loop) spine->QueueBlendOut(track, 0, 0);
      isPlayed = true;
    } else if (!name.empty()) {
      LogWarning("the body {} has no motion \"{}\"", node->name, name);
    }
  }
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
    if (Plays(*spine, track, name)) spine->BlendOut(track, mixDuration);
  }
}

// --- what the unit does

void UnitSkin::SetUnitStateAnimation(int state, float newStepSpeed) {
  isRunning = HasState(state, UnitState::RUNNING);
  stepSpeed = newStepSpeed;
  isRunning ? dust->Play() : dust->Stop();
  PlaySteps();
  // While it is stunned the motion waits: PlayState reads the isRunning and stepSpeed kept here
  // when HandleStun ends the stun.
  if (!stunned) PlayState(false);
}

void UnitSkin::PlaySteps() const {
  if (!isMine) return;
  isRunning && !stunned ? PlayFX(steps, *node) : StopFX(steps, 0.2f);
}

void UnitSkin::Deactivated() {
  if (isMine) StopFX(steps, 0.2f);
}

void UnitSkin::HandleStun(bool stun) {
  // Told the same twice, it leaves at once, so Stun1 does not start over.
  if (std::exchange(stunned, stun) == stun) return;
  bool hasBeginning = stun && SetAnimation(0, "Stun1");
  PlayState(hasBeginning);
  PlaySteps();
}

// What it does over and over while nothing else happens to it.
void UnitSkin::PlayState(bool afterWhatPlays) {
  const float speed = isRunning && !stunned ? stepSpeed : 1;
  for (Ref<SkeletonPlayer>& spine : spines) {
    // Decided for each figure: Stun2 loops only behind a motion that plays first, and a figure
    // without it loops Stun.
    const bool hasSequel = afterWhatPlays && spine->Has("Stun2");
    const char* name = stunned ? (hasSequel ? "Stun2" : "Stun") : isRunning ? "Run" : "Idle";
    afterWhatPlays ? spine->Queue(0, name, true, 0, speed) : spine->Play(0, name, true, speed);
  }
}

void UnitSkin::SetDirection(Vec2 direction) {
  const Vec2 scale = node->Scale();
  // A negative x scale faces left. An x within 0.01 of zero keeps the side, so moving straight up
  // or down does not turn the body.
  const bool isTurned = std::abs(direction.x) > 0.01f && (direction.x < 0) != (scale.x < 0);
  if (isTurned) node->SetScale({-scale.x, scale.y});
}

void UnitSkin::HandleAttacked(const ResourceUnit& resUnit) {
  constexpr float flashSeconds = 0.3f, secondsBetweenFlashes = 0.255f;
  double now = Time().utc;
  if (!IsActive()) return;
  // The flash sinks from 1 to 0 in 0.3 seconds, and a hit may restart it after 0.255, when 0.15 of
  // the red is left. Faster hits thus cannot hold the figure at full red.
  if (now >= attackedAt + secondsBetweenFlashes) {
    attackedAt = now;
    flash.Stop();
    flash = Blend(&UnitSkin::flashed, 1, 0, flashSeconds);
  }
  // A duration of 0.5 with a delay of 1 lets the hit motion come again after 1.5 seconds; hits in
  // between can only flash.
  float pause = resUnit.hitAnimationDuration + resUnit.delayBetweenHitAnimation;
  if (resUnit.hitAnimation.empty() || now < hitAnimationPlayedAt + pause) return;
  hitAnimationPlayedAt = now;
  if (SetAnimation(0, resUnit.hitAnimation)) PlayState(true);
}

void UnitSkin::HandleDead(bool create) {
  if (tombStone) tombStone->Destroy();
  fade.Stop();
  SetSpineAlpha(0, 0);
  tombStone = Instantiate("TombStone", node);
  if (!create) tombStone->GetOrAdd<Clips>()->Play("Spawn");
}

void UnitSkin::HandleRevive() {
  constexpr float seconds = 0.5f;
  if (tombStone) tombStone->Destroy();
  fade.Stop();
  faded = 0;
  // First shown in full and moving again, which is how an inactive body stays; an active one then
  // starts its fade from 0.
  SetSpineAlpha(1, 1);
  if (IsActive()) fade = Blend(&UnitSkin::alpha, 0, 1, seconds);
}

void UnitSkin::HandleFadeOut(float duration, float delay) {
  fade.Finish();  // it may have only just come
  // Blend sets faded to 0 at once, so the figure stays whole during the delay.
  fade = Blend(&UnitSkin::faded, 0, 1, duration).SetDelay(delay);
}

void UnitSkin::SetGear(const network::TItem* gear) {
  auto carrier = std::ranges::find_if(spines, [](auto& spine) { return GearAttachment::CanCarry(*spine); });
  // A record with data_id 0 counts as no gear, and so does one that none of the figures can carry.
  bool isCarried = gear && gear->data_id() != 0 && carrier != spines.end();
  if (isCarried && !gearAttachment) gearAttachment = Instantiate<GearAttachment>("Gear", node);
  if (gearAttachment) gearAttachment->Initialize(gear, isCarried ? carrier->Get() : nullptr);
}

// --- colours

void UnitSkin::SetTintColor(std::optional<Color> tint, std::optional<Color> dark) {
  tintColor = tint.value_or(Color());
  darkColor = dark.value_or(Color{0, 0, 0});
  ShowColor();
}

void UnitSkin::ApplyGrayScale(bool grayScale) {
  for (Ref<SkeletonPlayer>& spine : spines) spine->grey = grayScale;
}

void UnitSkin::SetSpineAlpha(float newAlpha, float timeScale) {
  alpha = newAlpha;
  for (Ref<SkeletonPlayer>& spine : spines) spine->speed = timeScale;
  ShowColor();
}

Tween UnitSkin::Blend(float UnitSkin::* share, float from, float to, float seconds) {
  auto show = [this, share](float now) {
    this->*share = now;
    ShowColor();
  };
  show(from);
  return Animate(this, from, to, seconds, show).SetEase(Ease::Linear);
}

void UnitSkin::ShowColor() {
  static const Color hit = NamedColor("red"), gone{1, 1, 1, 0};
  for (Ref<SkeletonPlayer>& spine : spines) {
    // The tint goes to clear white with faded and then to red with flashed, so a full flash covers
    // both.
    spine->color = Lerp(Lerp(tintColor, gone, faded), hit, flashed);
    spine->dark = darkColor;
    spine->node->opacity = alpha;
  }
  // The shadow keeps its own colour and takes both shares as opacity: alpha 0.8 and faded 0.25
  // give 0.6.
  shadow->opacity = Visibility();
}
