/*
 * Steers the player's own unit and keeps what the rest of the program knows about it up to date. A
 * physics step takes input or automatic movement, moves the unit, reports the move, then casts
 * skills and looks for touched enemies. Records that arrive go through the base class first and
 * are then mirrored into playState before events tell listeners. The times of creation and death
 * are static, so Lifetime can be asked without an instance; Created starts them afresh, and
 * HandleDead and HandleRevive keep them going.
 */
#include "units/MyPlayerUnit.h"

#include "core/EventBus.h"
#include "core/StringKey.h"
#include "data/ResourceMap.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "net/messages/field.pb.h"
#include "net/messages/units.pb.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"
#include "units/buffs/BuffCells.h"
#include "world/GameContainer.h"
#include "world/MapNavigator.h"
#include "world/Popup_PlayerDead.h"
#include "world/Room.h"

// --- life

void MyPlayerUnit::Created() {
  instance = this;
  createdAt = Time().utc;
  deadAt = totalDeadTime = 0;
}

void MyPlayerUnit::Destroyed() {
  // A successor may already have written its own ID here, so it is cleared only while it is still
  // this unit's.
  if (playState.unitID == ID()) playState.unitID = 0;
}

double MyPlayerUnit::Lifetime() {
  if (createdAt <= 0) return 0;
  // A death that still lasts is not yet in totalDeadTime and is taken off separately. Created at
  // 100, dead from 130 to 140 and again since 150: at 160 this gives 60 - 10 - 10 = 40.
  double now = Time().utc, dying = deadAt > 0 ? now - deadAt : 0;
  return now - createdAt - totalDeadTime - dying;
}

// --- its record

void MyPlayerUnit::HandleTUnit(const network::TUnit& updated, bool fixPosition) {
  PlayerSkills::HandleTUnit(updated, fixPosition);
  playState.unitID = id = ID();
  // The set is rebuilt from the unit's own record, not from the update, and before the events go
  // out, so that listeners find the new items.
  playState.wornItems.clear();
  for (const network::TItem& item : TUnit().clothes().equipments()) {
    if (item.id() > 0) playState.wornItems.insert(item.id());
  }
  if (updated.has_clothes()) gameEvents.DispatchEvent(GameEventType::MY_UNIT_CLOTHES_UPDATED);
  gameEvents.DispatchEvent(GameEventType::MY_UNIT_UPDATED);
}

void MyPlayerUnit::RefreshBuff() {
  MovableUnit::RefreshBuff();
  if (Panel_Buffs* panel = Panel_Buffs::Get()) panel->Refresh(Buffs());
}

// --- a step

void MyPlayerUnit::PhysicsStep() {
  GameContainer* field = GameContainer::Get();
  if (!field || !Room::Get()) return;
  // A block stops movement and its report, but skills and the overlap check below still run.
  if (field->myPlayerMovementBlocked) {
    velocity = body->velocity = {};
  } else {
    if (field->observeTargetUnitID == 0 || field->observeTargetUnitID == ID())
      UpdateInput();
    else
      ClearUnitState();  // who watches another one would run on the spot
    UpdateMove();
    ReportMove();
  }
  UseSkillsByItself();
  CheckOverlap();
}

void MyPlayerUnit::UpdateInput() {
  GameContainer* field = GameContainer::Get();
  DpadController* dpad = field ? field->dpadController.Get() : nullptr;
  if (dpad) dpad->DOUpdate();
  Vec2 way;
  if (dpad && dpad->touched) {
    // A touched pad has priority over the automatic mode, even when no direction comes of it: the
    // unit then stops. Keys are asked when the touched pad itself points nowhere.
    way = dpad->direction != Vec2() ? dpad->direction : KeyDirection().Normalized();
  } else if (AutoModeEnabled()) {
    return UpdateAutoMove();
  }
  if (way == Vec2()) return StopMove();
  Move(way);
  manuallyMoved = true;
}

void MyPlayerUnit::CheckOverlap() {
  GameContainer* field = GameContainer::Get();
  const ResourceMap* map = Room::Get() ? Room::Get()->Map() : nullptr;
  int skill = field && map ? map->enemyOverlapSkillID : 0;
  float ownRange = AttackRange();
  if (skill == 0 || ownRange <= 0) return;
  for (MovableUnit* unit : field->Units()) {
    if (unit->UnitType() != Type::PET || IsAllyWith(unit) || Time().utc < unit->nextOverlapAt) continue;
    // The two ranges add up: with 1 and 0.5, a distance of 1.4 is a touch and 1.5 is not.
    if (Distance(Center(), unit->Center()) >= ownRange + unit->AttackRange()) continue;
    // The pause is kept on the touched unit, so several enemies can be reported in the same step,
    // but the same one not again until this unit's attack interval is over.
    unit->nextOverlapAt = Time().utc + TUnit().attack_interval();
    network::UnitAttacked& touch = *field->packedUnitPackets->add_unit_attacks();
    touch.set_attacker_id(ID());
    touch.set_target_id(unit->ID());
    touch.set_data_skill_id(skill);
    touch.set_pos_x(position.x);
    touch.set_pos_y(position.y);
  }
}

// --- death and return

void MyPlayerUnit::HandleDead(bool create) {
  MovableUnit::HandleDead(create);
  StopMove();
  GameContainer* field = GameContainer::Get();
  GameManager& game = GameManager::Get();
  if (field && !field->HasTag(Tag::NO_RESPAWN) && !game.GetPopup<Popup_PlayerDead>())
    game.ShowPopup<Popup_PlayerDead>()->Initialize();
  if (!create) PopupHost::Get().PlayFX("dead");
  if (field && (field->HasTag(Tag::OBSERVER) || field->HasTag(Tag::OBSERVER_ALIVE))) field->ObserveNextTarget();
  // Lifetime stands still from here on, until HandleRevive moves the span into totalDeadTime.
  deadAt = Time().utc;
  gameEvents.DispatchEvent(GameEventType::MY_UNIT_DEAD);
}

void MyPlayerUnit::HandleRevive() {
  MovableUnit::HandleRevive();
  moveDisabledUntil = 0;
  if (auto screen = GameManager::Get().GetPopup<Popup_PlayerDead>()) screen->Hide();
  GameContainer* field = GameContainer::Get();
  // The camera may have gone to another unit while this one was dead; it is reset only when it has
  // a target that is not this node.
  if (field && field->camera && field->camera->target && field->camera->target != Ref<Node>(node)) {
    field->ResetCameraTarget();
  }
  // The exchange sets deadAt back to 0 as it reads it, so a second revival without a death adds
  // nothing.
  if (deadAt > 0) totalDeadTime += Time().utc - std::exchange(deadAt, 0);
  gameEvents.DispatchEvent(GameEventType::MY_UNIT_REVIVED);
}

bool MyPlayerUnit::TryInteractMapNavigator(std::string_view accessKey) {
  // The keys are compared as StringKeys, which a lookup in the map by its plain text would not do,
  // so the points are walked one by one. The walk ends with the first match.
  for (auto& [key, point] : mapNavigatorsByAccessKey) {
    if (!point || StringKey::GetStringKey(key) != StringKey::GetStringKey(accessKey)) continue;
    point->OnClickCell();
    return true;
  }
  return false;
}
