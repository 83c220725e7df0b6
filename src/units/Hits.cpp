// What hits do to a unit: its bars, its death and its return.
#include "data/ResourceUnit.h"
#include "net/messages/units.pb.h"
#include "units/FieldEffects.h"
#include "units/FieldHud.h"
#include "units/MyPlayerUnit.h"
#include "units/UnitSkin.h"
#include "units/UnitStarter.h"
#include "world/GameContainer.h"

void MovableUnit::ShowHP(bool animated) {
  starter->UpdateHP(animated);
  if (isLocalPlayer) FieldHud::Get().RefreshMyPlayerUnitStatus();
  if (tunit->item_id() > 0) FieldHud::Get().RefreshPet(*this);
  ShowToInspector(animated);
}

void MovableUnit::ShowMP(bool animated) {
  starter->UpdateMP(animated);
  if (isLocalPlayer) FieldHud::Get().RefreshMyPlayerUnitStatus();
}

void MovableUnit::ShowShield() {
  starter->UpdateShield();
  ShowToInspector(false);
}

void MovableUnit::ShowToInspector(bool animated) {
  GameContainer* field = GameContainer::Get();
  // On maps without INSPECT_BOSS, and for units that are no boss, the display hears nothing from
  // here.
  if (!field || !field->HasTag(Tag::INSPECT_BOSS) || !resUnit->ContainsTag(Tag::BOSS)) return;
  // On a map with MULTIPLE_TARGET a boss of the player's own team is the one to protect, and is
  // shown as such instead of as the opponent.
  bool isDefended = field->HasTag(Tag::MULTIPLE_TARGET) && MyPlayerUnit::Get() &&
                    MyPlayerUnit::Get()->TUnit().team_tag() == tunit->team_tag();
  if (isDefended) return FieldHud::Get().UpdateDefenseUnit(*this);
  FieldHud::Get().UpdateUnitInspector(*this, animated);
}

// A move speed that was not sent reads as 0, so has_move_speed() keeps such a unit from looking
// stunned. A dead one never does.
void MovableUnit::ShowStun() { unitSkin->HandleStun(!IsDead() && tunit->has_move_speed() && tunit->move_speed() <= 0); }

// With `create` it was dead before it came, so a kind without AVATAR makes no death sound. The
// animation and the fade follow in either case.
void MovableUnit::HandleDead(bool create) {
  if (resUnit->ContainsTag(Tag::AVATAR)) {
    starter->SetCanvasUIEnabled(false);
    unitSkin->HandleDead(create);
  } else if (!create) {
    PlaySound(resUnit->deadSound, position);
  }
  unitSkin->SetAnimation(0, resUnit->deadAnimation, resUnit->deadAnimationLoop);
  if (resUnit->deadFadeOutDuration > 0) {
    unitSkin->HandleFadeOut(resUnit->deadFadeOutDuration, resUnit->deadFadeOutDelay);
  }
}

// ShowLife() also calls this for a unit that arrives alive, which is how that one gets its spawn
// animation.
void MovableUnit::HandleRevive() {
  skillDisabledUntil = 0;
  starter->SetCanvasUIEnabled(true);
  unitSkin->HandleRevive();
  if (resUnit->spawnAnimation.empty()) return;
  AfterFrames(this, 1, [this] {  // when all that has just come is over
    unitSkin->SetAnimation(0, resUnit->spawnAnimation, resUnit->spawnAnimationLoop);
    // A looping animation has no end after which "Idle" could follow.
    if (!resUnit->spawnAnimationLoop) unitSkin->AddAnimation(0, "Idle", true);
  });
}

void MovableUnit::ShowDeadPrefab() { ShowEffect(resUnit->deadPrefab, position, resUnit->deadPrefabTime); }
