// What hits do to a unit: numbers, bars, its death and its return.
#include "core/ItemIDs.h"
#include "data/ResourceBuff.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "net/messages/field.pb.h"
#include "net/messages/players.pb.h"
#include "prefs/GameSettings.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "units/FieldHud.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "units/body/UnitStarter.h"
#include "units/effects/FieldEffects.h"
#include "world/GameContainer.h"
#include "world/Room.h"

namespace {

// What the player wants to see of damage
enum DamageSkinMode { All, OthersPale, OnlyMine, None };

int64_t MyID() { return MyPlayer::Get() ? MyPlayer::Get()->ID() : 0; }

// 0: not at all. `isMine`: of the player's own unit; `concernsMe`: or of a pet of the player.
float NumberOpacity(bool isMine, bool concernsMe) {
  GameContainer* field = GameContainer::Get();
  int mode = gameSettings.damageSkinMode.Get();
  if (mode == None || playState.powerSaving || (field && field->HasTag(Tag::NO_DAMAGE_SKIN))) return 0;
  if (mode == OnlyMine && !concernsMe) return 0;
  return mode == OthersPale && !isMine ? 0.5f : 1;
}

int DamageSkinOf(const MovableUnit& attacker, const network::UnitAttacked& attack) {
  const network::TPlayer* player = Room::Get() ? Room::Get()->GetRoomPlayer(attacker.TUnit().player_id()) : nullptr;
  if (player) return player->public_().damage_skin_data_id();
  if (attacker.UnitType() != MovableUnit::Type::PET) return ItemIDs::DEFAULT_DAMAGE_SKIN;
  const ResourceBuff* buff = ResourceBuff::Get(attack.data_buff_id());
  const ResourceSkill* skill = ResourceSkill::Get(attack.data_skill_id());
  bool isMagic = (buff && buff->ContainsTag(Tag::MAGIC_DAMAGE)) || (skill && skill->ContainsTag(Tag::MAGIC_DAMAGE));
  return isMagic ? ItemIDs::DEFAULT_ENEMY_MAGIC_DAMAGE_SKIN : ItemIDs::DEFAULT_ENEMY_DAMAGE_SKIN;
}

}  // namespace

// --- what the server says of a hit

MovableUnit* MovableUnit::HandleAttacked(const network::UnitAttacked& attack) {
  GameContainer* field = GameContainer::Get();
  MovableUnit* attacker = field ? field->GetUnitByID(attack.attacker_id()) : nullptr;
  bool isMine = attacker && attacker->isLocalPlayer, concernsMe = isMine || (attacker && attacker->BelongsTo(MyID()));
  float opacity = attacker ? NumberOpacity(isMine, concernsMe) : 0;
  if (opacity > 0) starter->ShowDamage(DamageSkinOf(*attacker, attack), attack.damage(), attack.critical(), opacity);
  if (isLocalPlayer && !targetFixed && IsValidTarget(attacker)) {
    target = attacker;
    targetFixed = true;
  }
  if (attack.damage() < 1) return attacker;

  if (concernsMe) starter->UpdateDamageStatistics(attack.damage());
  const int64_t hp = tunit->hp();
  const bool hasOtherHP = hp != attack.hp() || tunit->extra_hp() != attack.extra_hp(),
             hasOtherShield = tunit->shield() != attack.shield();
  tunit->set_hp(attack.hp());
  tunit->set_extra_hp(attack.extra_hp());
  tunit->set_shield(attack.shield());
  if (hasOtherHP) {
    ShowHP(hp, true);
    if (tunit->item_id() > 0 && field) field->RefreshPetButton(*this);
  }
  if (hasOtherShield) ShowShield();
  unitSkin->HandleAttacked(*resUnit);
  return attacker;
}

// What a potion or a state has given or taken.
void MovableUnit::ShowAmount(const network::UnitPartUpdated& part) {
  if (part.skill_data_id() == 0 && part.buff_data_id() == 0) return;
  float opacity = NumberOpacity(isLocalPlayer, isLocalPlayer);
  if (opacity > 0) starter->ShowDamage(ItemIDs::DEFAULT_HEAL_DAMAGE_SKIN, part.amount(), false, opacity);
}

// --- what this client says of one. Each reports its own player's hits, and those of monsters on that one.

void MovableUnit::HandleAttackedLocal(const LocalHit& hit) {
  MovableUnit& sender = hit.sender;
  const bool isWithMe = isLocalPlayer || BelongsTo(MyID());
  const bool isMyTask = sender.isLocalPlayer || sender.BelongsTo(MyID()) || (isWithMe && sender.IsMonster()) ||
                        resUnit->ContainsTag(Tag::FORCE_ATTACKED_LOCAL);
  GameContainer* field = GameContainer::Get();
  if (!isMyTask || !field) return;
  if (sender.isLocalPlayer && !sender.CountHit(*this, hit)) return;

  network::UnitAttacked& report = *field->packedUnitPackets->add_unit_attacks();
  report.set_attacker_id(sender.ID());
  report.set_target_id(ID());
  report.set_data_skill_id(hit.dataSkillID);
  report.set_level(hit.level);
  report.set_order(hit.order);
  report.set_seed(hit.seed);
  report.set_pos_x(hit.position.x);
  report.set_pos_y(hit.position.y);
  if (hit.options.shuriken) *report.mutable_shuriken_option() = *hit.options.shuriken;
  if (hit.options.ultimate) *report.mutable_ultimate_shuriken_option() = *hit.options.ultimate;
}

// Of the player's own unit. False when the hit was too far away.
bool MovableUnit::CountHit(MovableUnit& victim, const LocalHit& hit) {
  constexpr float usualRange = 100;  // squared
  const ResourceSkill* skill = ResourceSkill::Get(hit.dataSkillID);
  float range = skill ? skill->squaredHitRange : usualRange;
  if ((victim.position - hit.position).LengthSquared() > range) return false;
  if (skill && skill->ContainsTag(Tag::ATTACK_REDUCE_SKILL_COOLTIME)) {
    int reduced = skill->targetSkillID > 0 ? skill->targetSkillID : skill->id;
    static_cast<MyPlayerUnit*>(this)->ReduceSkillCooltime(reduced, skill->param1.Get(hit.level));
  }
  if (!targetFixed && IsValidTarget(&victim)) {
    target = &victim;
    targetFixed = true;
  }
  return true;
}

// --- its bars

void MovableUnit::ShowHP(int64_t before, bool animated) {
  starter->UpdateHP(tunit->hp(), tunit->max_hp(), tunit->extra_hp(), before < tunit->hp(), animated);
  if (isLocalPlayer) FieldHud::Get().RefreshMyPlayerUnitStatus();
  if (!IsInspected()) return;
  const MyPlayerUnit* me = MyPlayerUnit::Get();
  const bool isDefended =
      GameContainer::Get()->HasTag(Tag::MULTIPLE_TARGET) && me && me->TUnit().team_tag() == tunit->team_tag();
  if (isDefended)
    FieldHud::Get().UpdateDefenseUnit(*tunit);
  else
    FieldHud::Get().UpdateUnitInspectorHP(*this, animated);
}

void MovableUnit::ShowMP(int64_t before, bool animated) {
  starter->UpdateMP(tunit->mp(), tunit->max_mp(), before < tunit->mp(), animated);
  if (isLocalPlayer) FieldHud::Get().RefreshMyPlayerUnitStatus();
}

void MovableUnit::ShowShield() {
  starter->UpdateShield(tunit->shield());
  if (IsInspected()) FieldHud::Get().UpdateUnitInspectorShield(*this);
}

void MovableUnit::ShowSP() {
  if (IsInspected()) FieldHud::Get().UpdateUnitInspectorSP(*this);
}

bool MovableUnit::IsInspected() const {
  GameContainer* field = GameContainer::Get();
  return field && field->HasTag(Tag::INSPECT_BOSS) && resUnit->ContainsTag(Tag::BOSS);
}

void MovableUnit::ShowStun() { unitSkin->HandleStun(!IsDead() && tunit->move_speed() <= 0); }

// --- death and return

void MovableUnit::HandleDead(bool create) {
  if (resUnit->ContainsTag(Tag::AVATAR)) {
    starter->SetCanvasUIEnabled(false);
    unitSkin->HandleDead(create);
  } else if (!create) {
    PlayFX(resUnit->deadSound, *node);
  }
  if (!resUnit->deadAnimation.empty()) {
    AfterFrames(this, 1, [this] {  // the rest of this record would start other motions
      if (!IsDead()) return;
      unitSkin->ClearAnimation();
      unitSkin->SetAnimation(0, resUnit->deadAnimation, resUnit->deadAnimationLoop);
    });
  } else {
    unitSkin->SetUnitStateAnimation(0, 1);  // it does not run on
  }
  if (resUnit->deadFadeOutDuration > 0) {
    unitSkin->HandleFadeOut(resUnit->deadFadeOutDuration, resUnit->deadFadeOutDelay);
  }
}

void MovableUnit::HandleRevive() {
  skillDisabledUntil = 0;
  starter->SetCanvasUIEnabled(true);
  unitSkin->HandleRevive();
  if (resUnit->spawnAnimation.empty()) return;
  AfterFrames(this, 1, [this] {
    if (IsDead()) return;
    unitSkin->ClearAnimation();
    unitSkin->SetAnimation(0, resUnit->spawnAnimation, resUnit->spawnAnimationLoop);
    if (!resUnit->spawnAnimationLoop) unitSkin->AddAnimation(0, "Idle", true);
  });
}

void MovableUnit::ShowDeadPrefab() { ShowEffect(resUnit->deadPrefab, position, resUnit->deadPrefabTime); }
