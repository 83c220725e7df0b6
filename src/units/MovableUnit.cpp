/*
 * Keeps a unit in step with the server's record of it. Make() takes a node from the pool and hands
 * the first record to HandleTUnit(), which swaps the record, changes the body if the kind is
 * another, and only then shows life, buffs, values and place, since these need the body. Smaller
 * news comes through HandleTUnitPart(), which compares before it applies. `unitSkin` is there from
 * the first record until DropBody(). Clear() ends it all: body and node go back to the pool for
 * another unit.
 */
#include "units/MovableUnit.h"

#include "core/EventBus.h"
#include "core/Random.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "data/TableElement.h"
#include "engine/base/Log.h"
#include "engine/figures/Pool.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/physics/Body.h"
#include "net/messages/field.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "units/body/UnitStarter.h"
#include "units/effects/FieldEffects.h"
#include "world/GameContainer.h"
#include "world/MinimapController.h"

// The player's own unit has some body, whatever the tables know of it.
static const ResourceUnit& Unknown() {
  // Lives until the program ends, as units keep a pointer to it.
  static ResourceUnit unknown;
  unknown.prefab.name = "Player";
  return unknown;
}

static void ClearMarker(const MovableUnit& unit) {
  if (MinimapController* minimap = MinimapController::Get()) minimap->ClearMarker(unit);
}

// --- life

MovableUnit::MovableUnit(bool isLocalPlayer)
    : resUnit(&Unknown()), isLocalPlayer(isLocalPlayer), tunit(new network::TUnit) {}

// Stands here because deleting `tunit` needs the complete TUnit, which the header only declares.
MovableUnit::~MovableUnit() = default;

bool MovableUnit::CanShow(const network::TUnit& tunit) {
  if (ResourceUnit::Get(tunit.data_id())) return true;
  LogError("Unknown ResourceUnit: {}", tunit.data_id());
  return false;
}

MovableUnit& MovableUnit::Make(Node* field, const network::TUnit& tunit, bool isMyPlayer) {
  Node* node = TakePooled("Unit", field, {tunit.pos_x(), tunit.pos_y()});
  MovableUnit* unit = isMyPlayer ? node->Add<MyPlayerUnit>() : node->Add<MovableUnit>();
  unit->starter = node->Get<UnitStarter>();
  unit->body = node->GetOrAdd<Body>();
  // Node and Body may have served another unit, so kind, velocity and feet are set each time.
  // `starter` has to be known before HandleTUnit(), which initializes it.
  unit->body->kind = isMyPlayer ? BodyKind::Sliding : BodyKind::Placed;
  unit->body->velocity = {};
  if (Node* feet = node->Find("Feet")) feet->SetActive(isMyPlayer);  // what walls stop
  unit->HandleTUnit(tunit, true);
  return *unit;
}

void MovableUnit::Destroy(bool unitLeft) {
  constexpr float later = 0.5f;  // seconds
  if (!unitLeft) return Clear();
  ClearMarker(*this);
  ShowDeadPrefab();
  starter->SetCanvasUIEnabled(false);
  unitSkin->node->SetActive(false);
  After(this, later, [this] { Clear(); });
}

void MovableUnit::Clear() {
  ClearMarker(*this);
  DropShots();
  DropBody();
  // Kept apart, as the node is still needed after Destroy() has ended this component.
  Ref<Node> place = node;
  // The node will serve another unit, whom nobody has meant.
  GameContainer* field = GameContainer::Get();
  if (field && field->camera && field->camera->target == place) field->camera->target = nullptr;
  if (MyPlayerUnit* me = MyPlayerUnit::Get(); me && me->moveTarget == place) me->moveTarget = nullptr;
  Destroy();
  GiveBack(place.Get());
}

// --- its record

void MovableUnit::HandleTUnit(const network::TUnit& updated, bool fixPosition) {
  const network::TUnit before = TakeRecord(updated);
  const bool isFirst = !std::exchange(isKnown, true);
  // TakeKind() is asked only for the first record or another data_id, and may still keep the old
  // kind. Then the body stays too.
  const bool isOtherBody = (isFirst || before.data_id() != tunit->data_id()) && TakeKind(isFirst);

  // What it is: clothes hang on the body, and the plate floats above both.
  if (isOtherBody) TakeBody();
  // Clothes that are left out have not changed, but a new body starts bare and has to get them
  // again.
  if (isOtherBody || updated.has_clothes()) RefreshClothes();
  if (isFirst) starter->Initialize(*this);
  if (isOtherBody) starter->RefreshScale();

  // How it is: whoever comes to life is seen, unless a buff hides it.
  ShowLife(isFirst ? nullptr : &before, isOtherBody);
  if (isOtherBody || updated.has_buffs()) RefreshBuff();
  ShowValues(isFirst ? nullptr : &before);

  // Where it is: who runs looks to where it goes.
  if (fixPosition) StandStill();
  // Forced for a new body, which has shown no state yet, and after death, even if the flags are
  // the same.
  SetState(tunit->state(), true, isOtherBody || before.dead());

  starter->Refresh(*this);
  if (resUnit->ContainsTag(Tag::BOSS)) gameEvents.DispatchEvent(GameEventType::BOSS_UNIT_UPDATED, Ref(this));
}

// Gives back the one before. What the new one leaves out of buffs and clothes stays as it was.
network::TUnit MovableUnit::TakeRecord(const network::TUnit& updated) {
  network::TUnit before;
  // The swap hands out the old record without copying it and leaves `tunit` empty, so `updated`
  // must not be this unit's own record. If `updated` has no buffs or clothes, the old ones move
  // back, and `before` no longer has them. A list that is sent empty does replace the old one.
  before.Swap(tunit.get());
  *tunit = updated;
  if (!updated.has_buffs() && before.has_buffs()) tunit->mutable_buffs()->Swap(before.mutable_buffs());
  if (!updated.has_clothes() && before.has_clothes()) tunit->mutable_clothes()->Swap(before.mutable_clothes());
  return before;
}

bool MovableUnit::TakeKind(bool isFirst) {
  // An unknown kind leaves `resUnit` as it was. On the first record that is Unknown(), and true
  // makes TakeBody() run for it; later on the unit keeps the body it has.
  if (!CanShow(*tunit)) return isFirst;  // the player's own needs some body
  const ResourceUnit* kind = ResourceUnit::Get(tunit->data_id());
  return std::exchange(resUnit, kind) != kind;
}

void MovableUnit::TakeBody() {
  if (!isLocalPlayer) {
    // Has to come before DropBody(), which clears the buffs whose ids are noted here.
    for (auto& [id, buff] : shownBuffs) heardBuffs.insert(id);
  }
  DropBody();
  SetNextIdleSound();
  Node* visual = TakePooled(resUnit->prefab, node);
  if (!visual) {
    LogError("Unknown ResourceUnit.prefab: {}", tunit->data_id());
    // Without this `unitSkin` would be null for the lines below and for all who show something on
    // the body.
    visual = node->Add("Nothing");  // to see, but its own
  }
  unitSkin = visual->GetOrAdd<UnitSkin>();
  unitSkin->Reset();
  unitSkin->isMine = isLocalPlayer;
  unitSkin->SetDirection({isLeft ? -1.0f : 1.0f, 0});
  unitSkin->SetTintColor(resUnit->tintColor, resUnit->tintDarkColor);
  unitSkin->ApplyGrayScale(resUnit->ContainsTag(Tag::APPLY_GRAYSCALE));
  for (Ref<SkeletonPlayer>& spine : unitSkin->spines) spine->SetSkin(resUnit->skin);
  if (auto* figure = visual->GetInChildren<GeneHolder>()) figure->SetGenes(tunit->genes());
}

// Bare, as it will serve another unit.
void MovableUnit::DropBody() {
  ClearBuffs();
  DropClothes();
  if (unitSkin) GiveBack(unitSkin->node);
  // A further call then finds no body to give back twice.
  unitSkin = nullptr;
}

void MovableUnit::StandStill() {
  unitMove.valid = false;  // it is older than the record
  ClearState({tunit->pos_x(), tunit->pos_y()}, {tunit->dir_x(), tunit->dir_y()});
}

// Tells a change from a mere arrival: without `before` a living unit still gets its revival, while
// a dead one is laid down as dead already. If neither life nor body has changed, only the stun is
// looked at.
void MovableUnit::ShowLife(const network::TUnit* before, bool isOtherBody) {
  ShowStun();  // first: its end would take the place of a fall
  const bool isNews = !before || before->dead() != IsDead();
  if (!IsDead()) {
    if (isNews) HandleRevive();
  } else if (isNews) {
    networkState.valid = unitMove.valid = false;  // it falls where it is, instead of going on as it went
    unitSkin->dust->Stop();
    HandleDead(!before);
  } else if (isOtherBody) {
    // Death is no news here, only the body is. The base version, called by name, lays the new body
    // down without running an override a second time.
    MovableUnit::HandleDead(true);
  }
}

void MovableUnit::ShowValues(const network::TUnit* before) {
  using network::TUnit;
  // True if at least one of the fields differs, and for a first record, which thus shows all its
  // values.
  auto isOther = [&](auto... values) { return !before || (((tunit.get()->*values)() != (before->*values)()) || ...); };
  if (isOther(&TUnit::hp, &TUnit::max_hp)) {
    ShowHP(before ? before->hp() : tunit->hp(), false);
    GameContainer* field = GameContainer::Get();
    if (tunit->item_id() > 0 && field) field->RefreshPetButton(*this);
  }
  if (isOther(&TUnit::mp, &TUnit::max_mp)) ShowMP(before ? before->mp() : tunit->mp(), false);
  if (isOther(&TUnit::shield, &TUnit::max_shield)) ShowShield();
  if (isOther(&TUnit::sp, &TUnit::max_sp)) ShowSP();
}

void MovableUnit::HandleTUnitPart(const network::UnitPartUpdated& part) {
  const network::TUnit& now = part.unit();
  const int64_t hp = tunit->hp(), mp = tunit->mp();
  // All comparisons come before ApplyPart() overwrites the record. The old `hp` and `mp` are kept
  // for the display: a fall from 100 to 70 calls ShowHP(100, true) when the record already says
  // 70.
  const bool hasOtherHP = hp != now.hp() || tunit->extra_hp() != now.extra_hp(),
             hasOtherShield = tunit->shield() != now.shield(), hasOtherSP = tunit->sp() != now.sp();
  ApplyPart(*tunit, now);
  if (hasOtherHP) ShowHP(hp, true);
  if (mp != now.mp()) ShowMP(mp, true);
  if (hasOtherShield) ShowShield();
  if (hasOtherSP) ShowSP();
  if (now.has_buffs()) RefreshBuff();
  if (now.has_move_speed()) ShowStun();
  ShowAmount(part);
}

void MovableUnit::SetNextIdleSound() {
  float pause = Utility::RandomRange(resUnit->idleSoundPeriodMin, resUnit->idleSoundPeriodMax);
  // The pause is drawn from the kind's own range, so TakeBody() calls this for each new body.
  nextIdleSoundAt = resUnit->idleSound.empty() ? 0 : Time().utc + pause;
}

// --- what it is

int64_t MovableUnit::ID() const { return tunit->id(); }
int MovableUnit::UnitID() const { return tunit->data_id(); }
int MovableUnit::UnitType() const { return tunit->type(); }
bool MovableUnit::IsDead() const { return tunit->dead(); }
bool MovableUnit::IsMonster() const { return UnitType() == Type::PET && tunit->parent_player_id() <= 0; }
// Without the first test a playerID of 0 would own every unit that has no owner.
bool MovableUnit::BelongsTo(int64_t playerID) const { return playerID > 0 && tunit->parent_player_id() == playerID; }

float MovableUnit::UnitScale() const { return resUnit->unitScale * multiplyUnitScale; }
// Only the buffs' factor widens the range, not the kind's own scale: with unitScale 2, range 3 and
// a factor of 1.5 the unit is drawn at 3 and reaches 4.5.
float MovableUnit::AttackRange() const { return resUnit->attackRange * multiplyUnitScale; }
Vec2 MovableUnit::Center() const { return position + resUnit->attackOffset; }

float MovableUnit::AwareDistance() const {
  GameContainer* field = GameContainer::Get();
  // The map's share is added to that of the kind; without a field or a map it is 0.
  return resUnit->awareDistance + (field && field->resMap ? field->resMap->playerAwareDistanceDelta : 0);
}
