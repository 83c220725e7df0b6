// What a unit casts, whoever decides that: the player, the server, or another skill.
#include <ranges>

#include "core/Geometry.h"
#include "core/Random.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "engine/base/Log.h"
#include "engine/figures/Pool.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "net/messages/field.pb.h"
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

bool IsInTown() {
  GameContainer* field = GameContainer::Get();
  return field && field->resMap && field->resMap->type == MapType::LOBBY;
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
  if (IsDead() || IsTooDeep(given) || (HasBuffByTag(Tag::INVISIBLE) && !CanCastUnseen())) return false;
  if (given.dataID == SkillIDs::SYNCHRONIZATION) return TurnShot(given);
  const ResourceSkill* skill = ResourceSkill::Get(given.dataID);
  if (!skill || (skill->ContainsTag(Tag::EXCEPT_LOBBY) && IsInTown())) return false;

  SkillCast cast = given;
  if (cast.seed < 0) cast.seed = Utility::RandomRange(0, INT_MAX);
  const ::UseSkill* awakened = isLocalPlayer ? nullptr : AwakenedSkill(*skill, cast.options);
  if (awakened && IsValid(*awakened, *this, cast.level)) {
    cast.dataID = awakened->id;
    cast.depth++;
    return UseSkill(cast);
  }
  const int stack = CountUse(*skill);
  Aim(*skill, cast);
  if (!cast.dir) cast.dir = direction == Vec2() ? Vec2{-1, 0} : direction;
  if (!cast.pos) cast.pos = position;
  if (cast.level < 0) cast.level = 1;
  Announce(*skill, cast, stack);
  Launch(*skill, cast);
  return true;
}

// One that flies already takes another way.
bool MovableUnit::TurnShot(const SkillCast& cast) {
  auto shot = shotSkills.find({cast.param1, cast.param2});
  if (shot != shotSkills.end() && shot->second) shot->second->SetParameter(cast.dir);
  return true;
}

// What a monster or pet sets off is drawn from the same seed everywhere. The server tells the casts of other players
// one by one.
void MovableUnit::Announce(const ResourceSkill& skill, const SkillCast& cast, int) {
  if (UnitType() != Type::PET || skill.useSkills.empty()) return;
  SkillCast next = cast;
  next.depth++;
  next.playAnimation = next.send = false;
  next.forced = true;
  SeededRandom random(cast.seed);
  for (const ::UseSkill& entry : skill.useSkills) {
    next.seed = random.Next();
    next.dataID = entry.id;
    if (IsValid(entry, *this, cast.level)) UseSkill(next);
  }
}

void MovableUnit::Launch(const ResourceSkill& skill, const SkillCast& cast) {
  if (skill.prefab && skill.shotDelay != 0) {
    After(this, skill.shotDelay, [this, skill = &skill, cast] { Shoot(*skill, cast); });
  } else if (skill.prefab) {
    Shoot(skill, cast);
  }
  PlayFX(skill.sound, *node);
  if (cast.playAnimation && !skill.ContainsTag(Tag::NO_ANIMATION)) {
    unitSkin->SetAnimation(1, skill.animation, skill.ContainsTag(Tag::LOOP_ANIMATION), true);
  }
  ShakeCamera(skill.globalCameraShake, skill.globalCameraShakeDuration, skill.globalCameraShakeDelay);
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

// As the player wants to see them
static void SetSkillTransparency(Node& skills) { skills.opacity = gameSettings.skillTransparency.Get(); }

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
