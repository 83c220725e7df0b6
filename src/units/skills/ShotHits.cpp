// Whom a shot hits, and what is left when it ends.
#include "core/Clock.h"
#include "core/Random.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "engine/figures/Pool.h"
#include "engine/frame/Routine.h"
#include "net/messages/units.pb.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "units/effects/EffectParts.h"
#include "units/effects/FieldEffects.h"
#include "units/skills/ChainedSkills.h"
#include "units/skills/ShotSkill.h"
#include "world/GameContainer.h"

// --- what it touches

void ShotSkill::ContactBegan(const Contact& contact) {
  if (done || destroyed || !resSkill) return;
  MovableUnit* unit = Other<MovableUnit>(contact);
  if (!unit) return HitWall(contact);
  HandleAttacked(*unit);
  if (!done) collidingUnits.push_back(unit);
}

void ShotSkill::ContactEnded(const Contact& contact) {
  auto left = std::ranges::find(collidingUnits, Ref<MovableUnit>(Other<MovableUnit>(contact)));
  if (left != collidingUnits.end()) collidingUnits.erase(left);
}

// An area that stands still may reach into walls, and what flies away from one has only just begun there.
void ShotSkill::HitWall(const Contact& contact) {
  bool stands = !body || body->velocity.LengthSquared() < 1e-10f;
  if (resSkill->ContainsTag(Tag::IGNORE_WALL) || stands) return;
  if (contact.solid && Dot(body->velocity, contact.normal) > 0) return;
  if (sender && sender->UnitType() == MovableUnit::Type::PLAYER) ShowHitPrefab(resSkill->hitWallPrefab, nullptr);
  SkillDone();
}

void ShotSkill::HitTouched() {
  double now = edgeClock.ServerTime();
  if (done || collidingUnits.empty() || (penetrationInterval > 0 && now <= nextAttackAt)) return;
  std::erase_if(collidingUnits, [](const Ref<MovableUnit>& unit) { return !unit; });
  if (resSkill->ContainsTag(Tag::SHUFFLE_TARGETS)) Utility::Shuffle(collidingUnits);
  for (size_t i = 0; i < collidingUnits.size() && !done && now >= nextAttackAt; i++) {
    Ref<MovableUnit> unit = collidingUnits[i];
    if (unit && unit->IsActive()) HandleAttacked(*unit);
  }
}

// --- whom it may hit

bool ShotSkill::MayHit(const MovableUnit& unit) const {
  const ResourceSkill& skill = *resSkill;
  double now = edgeClock.ServerTime();
  if (done || penetrationCnt < 1 || (penetrationInterval > 0 && now < nextAttackAt)) return false;
  if (!sender || sender->IsDead()) return false;
  if (skill.ContainsTag(Tag::SELF_SKILL) ? &unit != sender.Get()
                                         : sender->IsAllyWith(&unit) != skill.ContainsTag(Tag::TEAM_SKILL)) {
    return false;
  }
  const bool isPet = unit.resUnit->ContainsTag(Tag::PET);
  if (skill.ContainsTag(Tag::PLAYER_SKILL) && unit.UnitType() != MovableUnit::Type::PLAYER) return false;
  if ((skill.ContainsTag(Tag::PET_SKILL) && !isPet) || (skill.ContainsTag(Tag::IGNORE_PET) && isPet)) return false;
  if (unit.IsDead() || IsSpared(unit)) return false;
  auto hit = nextAttackAtByUnitIDs.find(unit.ID());
  return hit == nextAttackAtByUnitIDs.end() || now >= hit->second;
}

bool ShotSkill::IsSpared(const MovableUnit& unit) const {
  bool isExcluded = std::ranges::any_of(excludedTargets, [&](auto& other) { return other.Get() == &unit; });
  MyPlayerUnit* me = MyPlayerUnit::Get();
  bool hasDeadOwner = me && me->IsDead() && MyPlayer::Get() && unit.BelongsTo(MyPlayer::Get()->ID());
  return isExcluded || hasDeadOwner || unit.resUnit->ContainsTag(Tag::INVINCIBLE) || unit.HasBuffByTag(Tag::INVINCIBLE);
}

MovableUnit* ShotSkill::GetClosestEnemy(float maxSquaredDistance) const {
  return sender->GetClosestEnemyFromPosition(node->GlobalPosition(), {}, maxSquaredDistance);
}

// --- a hit

void ShotSkill::HandleAttacked(MovableUnit& unit) {
  constexpr double never = 1e300;
  if (!MayHit(unit)) return;
  if (unit.resUnit->ContainsTag(Tag::IMPENETRABLE)) penetrationCnt = 1;
  if (!sender->IsAllyWith(&unit)) ShowHitPrefab(resSkill->hitPrefab, &unit);
  PlayFX(resSkill->hitSound, *unit.node);

  double now = edgeClock.ServerTime();
  nextAttackAtByUnitIDs[unit.ID()] = interval > 0 ? now + interval : never;
  if (penetrationInterval > 0) nextAttackAt = now + penetrationInterval;
  unit.HandleAttackedLocal({.sender = *sender,
                            .position = node->GlobalPosition(),
                            .dataSkillID = resSkill->id,
                            .level = level,
                            .order = order++,
                            .seed = seed,
                            .options = options});
  SlowDown();
  if (--penetrationCnt < 1) SkillDone(&unit, !resSkill->ContainsTag(Tag::PRESERVE_UNTIL_TIME_DONE));
}

void ShotSkill::SlowDown() {
  float share = resSkill->hitVelocityPercent / 100, speed = body ? body->velocity.Length() : 0;
  if (share >= 0.999f || speed <= 0) return;
  body->velocity *= std::max(resSkill->minVelocity, speed * share) / speed;
}

void ShotSkill::ShowHitPrefab(const LazyLoad<Node>& effect, MovableUnit* on) {
  constexpr int most = 200;
  GameContainer* field = playState.powerSaving ? nullptr : GameContainer::Get();
  if (!field) return;
  Ref<Node> shown =
      TakePooled(effect, MovableUnit::SkillRoom(field->node), on ? on->position : node->GlobalPosition(), most);
  if (!shown) return;
  if (TargetFollower* before = shown->Get<TargetFollower>()) before->target = nullptr;
  if (on && resSkill->hitPrefabFollows) {  // not as its child: that node may serve another unit a moment later
    TargetFollower* follower = shown->GetOrAdd<TargetFollower>();
    follower->target = on->node;
    follower->owner = Ref<Component>(on);
  }
  After(field, resSkill->hitPrefabTime, [shown] { GiveBack(shown.Get()); });
}

// --- its end

void ShotSkill::SkillDone(MovableUnit* lastHitUnit, bool destroy) {
  if (destroyed) return;
  done = true;
  if (!destroy) return;  // it is seen until its time is over
  destroyed = true;
  DropTrail();
  Ref<MovableUnit> caster = sender;
  if (caster) caster->ForgetShotSkill(resSkill->id, seed);
  if (caster && resSkill->ContainsTag(Tag::LOOP_ANIMATION)) {
    constexpr float mixDuration = 0.5f;
    caster->unitSkin->StopAnimation(1, resSkill->animation, mixDuration);
  }
  if (caster) CastFollowUps(lastHitUnit);
  GiveBack(node);
}

// Other players' clients tell theirs.
void ShotSkill::CastFollowUps(MovableUnit* lastHitUnit) {
  constexpr size_t mostShots = 256;  // of one caster in the air: a table can let each be followed by two
  const bool isMine = sender->isLocalPlayer;
  if (!isMine && sender->UnitType() == MovableUnit::Type::PLAYER) return;
  for (const UseSkill& entry : resSkill->consecutiveUseSkills) {
    if (!sender || sender->ShotSkills().size() >= mostShots) return;
    if (!IsValid(entry, [this] { return NextRandomFloat(); }, level, lastHitUnit)) continue;
    SkillCast cast{.dataID = entry.id,
                   .level = level,
                   .pos = node->GlobalPosition(),
                   .dir = dir,
                   .forced = !isMine,
                   .send = isMine,
                   .playAnimation = false};
    const ResourceSkill* next = ResourceSkill::Get(entry.id);
    if (!isMine) {
      cast.targetUnitID = target ? target->ID() : 0;
      cast.options = options;
    } else if (next && next->ContainsTag(Tag::TARGET_NEXT)) {
      MovableUnit* found = FindNext(*next, lastHitUnit);
      if (found) {
        cast.targetUnitID = found->ID();
        cast.excludedTargets = excludedTargets;
        if (lastHitUnit) cast.excludedTargets.push_back(lastHitUnit);
      }
    }
    sender->UseSkill(cast);
  }
}

MovableUnit* ShotSkill::FindNext(const ResourceSkill& skill, const MovableUnit* lastHitUnit) const {
  float most = skill.awareSquaredDistance > 0 ? skill.awareSquaredDistance : sender->resUnit->awareSquaredDistance;
  auto accepts = [&](const MovableUnit& unit) {
    return &unit != lastHitUnit && std::ranges::none_of(excludedTargets, [&](auto& one) { return one.Get() == &unit; });
  };
  return sender->GetClosestEnemyFromPosition(node->GlobalPosition(), accepts, most);
}
