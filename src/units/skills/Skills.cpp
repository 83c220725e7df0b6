// What a unit casts, whoever decides that: the player, the server, or another skill.
#include <ranges>

#include "core/Geometry.h"
#include "core/Random.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "engine/base/Log.h"
#include "engine/figures/Pool.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "net/messages/units.pb.h"
#include "prefs/GameSettings.h"
#include "shell/Sounds.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "units/effects/FieldEffects.h"
#include "units/skills/ChainedSkills.h"
#include "units/skills/ShotFan.h"
#include "units/skills/ShotSkill.h"
#include "world/GameContainer.h"

namespace {

constexpr int invisibleSkillsMap = 70000;  // the one on which the player can cast unseen

// Or of a pet of such a player
bool IsOfAnotherPlayer(const MovableUnit& caster) {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  bool isPlayerOrPet = caster.UnitType() != MovableUnit::Type::PET || caster.resUnit->ContainsTag(Tag::PET);
  return me && me != &caster && isPlayerOrPet && !caster.BelongsTo(me->TUnit().player_id());
}

// Who hides the skills of allies still sees attacks, and those for the whole team.
bool IsHidden(const MovableUnit& caster, const ResourceSkill& resSkill) {
  return resSkill.hideable && gameSettings.hideAllySkillPrefabs.Get() && IsOfAnotherPlayer(caster) &&
         caster.IsAllyWith(MyPlayerUnit::Get()) && !resSkill.ContainsTag(Tag::ATTACK) &&
         !resSkill.ContainsTag(Tag::TEAM_SKILL);
}

void ShakeCamera(float strength, float seconds, float delay) {
  GameContainer* field = strength > 0 ? GameContainer::Get() : nullptr;
  if (!field) return;
  After(field, delay, [=] {
    if (!field->camera) return;
    seconds > 0 ? field->camera->Shake2(strength, seconds) : field->camera->Shake(strength);
  });
}

template <class Option>
std::shared_ptr<const Option> Share(bool isThere, const Option& option) {
  return isThere ? std::make_shared<const Option>(option) : nullptr;
}

}  // namespace

// --- casting

void MovableUnit::HandleShotSkill(const network::UnitShotSkill& use) {
  SkillCast cast{.dataID = use.data_skill_id(),
                 .level = use.level(),
                 .pos = Vec2{use.pos_x(), use.pos_y()},
                 .dir = Utility::Normalize({use.dir_x(), use.dir_y()}),
                 .param1 = use.param1(),
                 .param2 = use.param2(),
                 .forced = true,
                 .targetUnitID = use.target_unit_id(),
                 .send = false,
                 .playAnimation = use.play_animation(),
                 .seed = use.seed(),
                 .options = {Share(use.has_shuriken_option(), use.shuriken_option()),
                             Share(use.has_ultimate_shuriken_option(), use.ultimate_shuriken_option())}};
  GameContainer* field = GameContainer::Get();
  for (int64_t id : use.excluded_target_unit_ids()) {
    if (MovableUnit* unit = field ? field->GetUnitByID(id) : nullptr) cast.excludedTargets.push_back(unit);
  }
  UseSkill(cast);
}

bool MovableUnit::UseSkill(const SkillCast& given) {
  GameContainer* field = GameContainer::Get();
  const ResourceMap* map = field ? field->resMap : nullptr;
  if (IsDead() || IsTooDeep(given)) return false;
  if (HasBuffByTag(Tag::INVISIBLE) && !(isLocalPlayer && map && map->id == invisibleSkillsMap)) return false;
  if (given.dataID == SkillIDs::SYNCHRONIZATION) {  // one of its shots turns
    auto shot = shotSkills.find({given.param1, given.param2});
    if (shot != shotSkills.end() && shot->second) shot->second->SetParameter(given.dir);
    return true;
  }

  const ResourceSkill* resSkill = ResourceSkill::Get(given.dataID);
  if (!resSkill || (resSkill->ContainsTag(Tag::EXCEPT_LOBBY) && map && map->type == MapType::LOBBY)) return false;
  SkillCast cast = given;
  if (cast.seed < 0) cast.seed = Utility::RandomRange(0, INT_MAX);
  const ::UseSkill* awakened = isLocalPlayer ? nullptr : AwakenedSkill(*resSkill, cast.options);
  if (awakened && IsValid(*awakened, *this, cast.level, false)) {
    cast.dataID = awakened->id;
    cast.depth++;
    return UseSkill(cast);
  }

  int stack = isLocalPlayer ? CountUse(*resSkill) : 0;
  if (isLocalPlayer) Aim(*resSkill, cast);
  if (!cast.dir) cast.dir = direction == Vec2() ? Vec2{-1, 0} : direction;
  if (!cast.pos) cast.pos = position;
  if (cast.level < 0) cast.level = 1;

  if (cast.send && isLocalPlayer) Report(cast, stack);
  CastChained(*resSkill, cast, stack);
  if (isLocalPlayer && resSkill->ContainsTag(Tag::REDUCE_ALL_SKILL_COOLTIMES)) {
    static_cast<MyPlayerUnit*>(this)->ReduceAllSkillCooltimes(resSkill->param1.Get(cast.level));
  }
  if (resSkill->prefab && resSkill->shotDelay != 0) {
    After(this, resSkill->shotDelay, [this, resSkill, cast] { Shoot(*resSkill, cast); });
  } else if (resSkill->prefab) {
    Shoot(*resSkill, cast);
  }
  PlayFX(resSkill->sound, *node);
  if (cast.playAnimation && !resSkill->ContainsTag(Tag::NO_ANIMATION)) {
    unitSkin->SetAnimation(1, resSkill->animation, resSkill->ContainsTag(Tag::LOOP_ANIMATION), true);
  }
  const ResourceSkill& skill = *resSkill;
  if (isLocalPlayer) ShakeCamera(skill.selfCameraShake, skill.selfCameraShakeDuration, skill.selfCameraShakeDelay);
  ShakeCamera(skill.globalCameraShake, skill.globalCameraShakeDuration, skill.globalCameraShakeDelay);
  return true;
}

int MovableUnit::CountUse(const ResourceSkill& resSkill) {
  bool isReset = resSkill.resetStackBuffID > 0 && HasBuffByDataID(resSkill.resetStackBuffID);
  if (isReset || static_cast<MyPlayerUnit*>(this)->GetSkillStackCoolingTime(resSkill.id) > 0) {
    return skillStack[resSkill.id] = 0;
  }
  return skillStack[resSkill.id]++;
}

void MovableUnit::Aim(const ResourceSkill& resSkill, SkillCast& cast) {
  const float nearby = resUnit->awareSquaredDistance;
  GameContainer* field = GameContainer::Get();
  if (resSkill.ContainsTag(Tag::TARGET_POSITION) ||
      (!cast.pos && resSkill.ContainsTag(Tag::TARGET_POSITION_FALLBACK))) {
    if (lastTargetPosition && (*lastTargetPosition - position).LengthSquared() < nearby)
      cast.pos = lastTargetPosition;
    else if (MovableUnit* enemy = GetClosestEnemy(nearby))
      cast.pos = enemy->position;
  }
  if (resSkill.ContainsTag(Tag::TARGET_DIRECTION) && !(field && field->GetUnitByID(cast.targetUnitID))) {
    if (MovableUnit* enemy = GetClosestEnemy(4 * nearby)) cast.targetUnitID = enemy->ID();
  }
  if (!field || !resSkill.ContainsTag(Tag::TARGET_ENEMY_CENTER)) return;
  Vec2 sum;
  int count = 0;
  for (MovableUnit* unit : field->Units()) {
    Vec2 place = unit->GetClosestAttackPosition(position);
    float distance = AwareDistance();
    if (!IsValidTarget(unit) || (place - position).LengthSquared() >= distance * distance) continue;
    sum += place;
    count++;
  }
  if (count > 0) LookAt(sum / float(count));
}

void MovableUnit::Report(const SkillCast& cast, int stack) {
  GameContainer* field = GameContainer::Get();
  if (!field) return;
  network::UnitShotSkill& use = *field->packedUnitPackets->add_unit_shot_skills();
  use.set_data_skill_id(cast.dataID);
  use.set_target_unit_id(cast.targetUnitID);
  use.set_level(cast.level);
  use.set_stack(stack);
  use.set_seed(cast.seed);
  use.set_pos_x(cast.pos->x);
  use.set_pos_y(cast.pos->y);
  use.set_dir_x(cast.dir->x);
  use.set_dir_y(cast.dir->y);
  use.set_forced(cast.forced);
  use.set_play_animation(cast.playAnimation);
  if (cast.options.shuriken) *use.mutable_shuriken_option() = *cast.options.shuriken;
  if (cast.options.ultimate) *use.mutable_ultimate_shuriken_option() = *cast.options.ultimate;
  for (const Ref<MovableUnit>& unit : cast.excludedTargets) {
    if (unit) use.add_excluded_target_unit_ids(unit->ID());
  }
}

// --- what it sets off

void MovableUnit::CastChained(const ResourceSkill& resSkill, const SkillCast& cast, int stack) {
  SkillCast next = cast;
  next.depth++;
  next.playAnimation = false;
  if (isLocalPlayer) {
    next.level = -1;
    next.forced = false;
    next.send = true;
    for (const ::UseSkill& entry : resSkill.useSkills) {
      if (IsValid(entry, *this, cast.level, false)) CastEntry(entry, next);
    }
    auto* me = static_cast<MyPlayerUnit*>(this);
    int count = int(resSkill.stackUseSkills.size());
    if (count == 0 || me->GetSkillStackCoolingTime(resSkill.id) > 0) return;
    int first = std::clamp(cast.options.shuriken ? cast.options.shuriken->stack() : 0, 0, count - 1);
    const ::UseSkill& entry = resSkill.stackUseSkills[first + stack % (count - first)];
    if (!IsValid(entry, *this, cast.level, false)) return;
    CastEntry(entry, next);
    me->MarkSkillStackCooling(resSkill.id);
  } else if (UnitType() == Type::PET && !resSkill.useSkills.empty()) {
    // The server tells those of other players one by one.
    next.forced = true;
    next.send = false;
    SeededRandom random(cast.seed);
    for (const ::UseSkill& entry : resSkill.useSkills) {
      next.seed = random.Next();
      next.dataID = entry.id;
      if (IsValid(entry, *this, cast.level, false)) UseSkill(next);
    }
  }
}

bool MovableUnit::CastEntry(const ::UseSkill& entry, const SkillCast& cast) {
  auto use = [&](int skill) {
    SkillCast one = cast;
    one.dataID = skill;
    return UseSkill(one);
  };
  if (entry.exclusiveBuffBackup != 0) {
    return use(HasBuffByDataID(entry.exclusiveBuffID) ? entry.exclusiveBuffBackup : entry.id);
  }
  return use(entry.id) || use(entry.backup);
}

// --- its shots

void MovableUnit::Shoot(const ResourceSkill& resSkill, const SkillCast& cast) {
  if (IsHidden(*this, resSkill)) return;
  auto shots = FanOut({.resSkill = resSkill,
                       .resItem = ResourceItem::Get(resSkill.defaultItemID),
                       .level = cast.level,
                       .dir = *cast.dir,
                       .seed = cast.seed,
                       .options = cast.options,
                       .unitShotCnt = tunit->multi_shot_cnt()});
  for (const FannedShot& shot : shots) {
    if (shot.delay <= 0) {
      ShootOne(resSkill, cast, shot);
    } else {
      After(this, shot.delay, [this, &resSkill, cast, shot] { ShootOne(resSkill, cast, shot); });
    }
  }
}

void MovableUnit::ShootOne(const ResourceSkill& resSkill, const SkillCast& cast, const FannedShot& shot) {
  GameContainer* field = GameContainer::Get();
  if (!field) return;
  bool follows = resSkill.ContainsTag(Tag::FOLLOW_SENDER);
  Vec2 dir = Utility::ZRotate({cast.dir->x, cast.dir->y, 0}, shot.angle), offset = resSkill.shotOffset;
  Vec2 from = follows ? Vec2() : *cast.pos + shot.offset;
  if (unitSkin->trShotSkillFrom) from += unitSkin->trShotSkillFrom->Position();
  if (!resSkill.ContainsTag(Tag::ABSOLUTE_POSITION)) {
    offset = Utility::ZRotate(resSkill.shotOffset, std::atan2(dir.y, dir.x));
  } else if (direction.x < 0) {
    offset.x = -offset.x;
  }
  from += offset;

  Node* made = TakePooled(resSkill.prefab, SkillRoom(follows ? node : field->node), from);
  if (!made) return;
  auto* one = made->GetOrAdd<ShotSkill>();
  shotSkills[{resSkill.id, shot.seed}] = one;
  bool isFlying = one->Initialize({.sender = *this,
                                   .resSkill = resSkill,
                                   .resItem = ResourceItem::Get(resSkill.defaultItemID),
                                   .level = cast.level,
                                   .pos = from,
                                   .dir = resSkill.shotDir == Vec3() ? dir : Vec2(resSkill.shotDir),
                                   .target = field->GetUnitByID(cast.targetUnitID),
                                   .excludedTargets = cast.excludedTargets,
                                   .seed = shot.seed,
                                   .options = cast.options});
  if (!isFlying) {
    ForgetShotSkill(resSkill.id, shot.seed);
    GiveBack(made);
  }
}

void MovableUnit::DropShots() {
  shotSkills.clear();
  for (ShotSkill* shot : node->AllInChildren<ShotSkill>()) GiveBack(shot->node);
}

namespace {

// As the player wants to see them
void SetSkillTransparency(Node& skills) { skills.opacity = gameSettings.skillTransparency.Get(); }

}  // namespace

Node* MovableUnit::SkillRoom(Node* parent) {
  constexpr std::string_view name = "Skills";
  const auto fromTheLast = parent->Children() | std::views::reverse;  // which it mostly is
  auto found = std::ranges::find(fromTheLast, name, &Node::name);
  Node* room = found == fromTheLast.end() ? parent->Add(name) : *found;
  room->SetSiblingIndex(-1);  // over the body, which may be a new one
  SetSkillTransparency(*room);
  return room;
}

// --- counters

int MovableUnit::GetSkillStack(int skillDataID) const {
  auto found = skillStack.find(skillDataID);
  return found == skillStack.end() ? 0 : found->second;
}

void MovableUnit::DisableSkill(float seconds) {
  skillDisabledUntil = std::max(skillDisabledUntil, Time().utc + seconds);
}
