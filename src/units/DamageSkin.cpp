/*
 * Lets the number of a hit fly over the field. Show takes a figure of the skin from the pool,
 * Initialize picks and fills one of its two labels, and AnimateShowDamage chooses a random start
 * and side. From then on Update has Fly place it by the game time passed, until it goes back to
 * the pool. A begun of 0 means that it is not flying.
 */
#include "units/DamageSkin.h"

#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "core/Random.h"
#include "data/ResourceItem.h"
#include "engine/figures/Pool.h"
#include "engine/frame/Time.h"
#include "units/FieldEffects.h"
#include "world/GameContainer.h"

REGISTER(DamageSkin)

void DamageSkin::Show(int skinID, int64_t damage, bool isCritical, float opacity, Vec2 place) {
  constexpr int most = 100;
  const ResourceItem* skin = ResourceItem::Get(skinID);
  // An unknown ID, or one of another kind of item, gets the default skin.
  if (!skin || skin->type != ItemType::DAMAGE_SKIN) skin = ResourceItem::Get(ItemIDs::DEFAULT_DAMAGE_SKIN);
  GameContainer* field = GameContainer::Get();
  Node* made = skin && field ? TakePooled(skin->prefab, field->node, place, most) : nullptr;
  if (!made) return;
  auto* number = made->GetOrAdd<DamageSkin>();
  number->Initialize(damage, isCritical, 1);
  number->AnimateShowDamage(place, opacity);
}

void DamageSkin::Initialize(int64_t damage, bool isCriticalHit, int limit) {
  // A miss, or a skin without a critical label, is shown and moved like a normal hit.
  isCritical = isCriticalHit && damage > 0 && txtCritical;
  begun = 0;
  txtNormal->node->SetActive(!isCritical);
  txtCritical->node->SetActive(isCritical);
  Label& text = isCritical ? *txtCritical : *txtNormal;
  damage > 0 ? text.SetLiteralText(sign + Utility::ToUnitString(damage, limit)) : text.SetText("Damage_Miss");
}

// Chance lets numbers of the same moment fly apart; everybody sees others.
void DamageSkin::AnimateShowDamage(Vec2 place, float newOpacity) {
  float side = Utility::RandomRange(0, 2) == 1 ? 1.0f : -1.0f;
  start = place + Vec2{side * Utility::RandomRange(0.5f, 0.75f), Utility::RandomRange(-2.5f, 0.5f)};
  way = {side * 0.8f, -1};
  opacity = newOpacity;
  begun = Time().game;
  Fly(0);
}

void DamageSkin::Update() {
  if (begun > 0) Fly(float(Time().game - begun));
}

// A critical one strikes first, and stands there for a moment.
void DamageSkin::Fly(float seconds) {
  constexpr float strike = 0.4f / 2.6789f, normalSeconds = 0.8f, criticalSeconds = 0.4f;
  const float from = isCritical ? 1.5f : 1, to = from * 0.75f;
  if (isCritical && seconds < 2 * strike) {
    node->SetPosition(start);
    // Shrinks from 3 to 1.5 within about 0.15 seconds and holds that until about 0.3, when the
    // flight begins.
    node->SetScale(std::max(3 - seconds / strike * 1.5f, from));
    return SetAlpha(opacity);
  }
  float share = isCritical ? (seconds - 2 * strike) / criticalSeconds : seconds / normalSeconds;
  if (share > 1) {
    begun = 0;
    return GiveBack(node);
  }
  // Runs from about 0 through -0.75 at a share of 0.28 to about 1.22 at the end, so the number
  // swings one way before it goes the other.
  float fall = std::sin((1.5f * share - 0.92f) * std::numbers::pi_v<float>) + 0.25f;
  node->SetPosition(start + way * Vec2{share, fall});
  node->SetScale(Lerp(from, to, share));
  // A critical one fades from the start of its flight, a normal one only in the second half.
  SetAlpha(opacity * Clamp01(isCritical ? 1 - share : 2 - 2 * share));
}
