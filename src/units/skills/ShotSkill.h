#pragma once
// One shot of a skill: a thrown weapon, a beam, a circle on the ground, a blade around its caster. Every client lets
// the same shots fly by itself, so all their random draws come from the seed, in a fixed order. Shots come from the
// pool of their template.
//
//   ShotSkill.cpp  its start and its flight     ShotHits.cpp  whom it hits, and its end
#include <optional>
#include <unordered_map>

#include "core/LazyLoad.h"
#include "core/Random.h"
#include "engine/figures/Clips.h"
#include "engine/physics/Body.h"
#include "units/MovableUnit.h"

struct ResourceItem;

// What is shown for some levels of a skill only
struct ShotSkillConditionObject {
  RECORD(obj, minSkillLevel, maxSkillLevel)
  Ref<Node> obj;
  int minSkillLevel = 0, maxSkillLevel = 9999999;
  bool IsValid(int level) const { return minSkillLevel <= level && level <= maxSkillLevel; }
};

class ShotSkill : public Component, public ContactHooks {
  FIELDS(Component, conditionObjects, animatorRandomKey, animatorRandomValue)
 public:
  // --- What the template says
  std::vector<ShotSkillConditionObject> conditionObjects;
  std::string animatorRandomKey;  // a parameter of its state machine: which of its looks it has,
  int animatorRandomValue = 0;    // and how many there are

  struct Start {
    MovableUnit& sender;
    const ResourceSkill& resSkill;
    const ResourceItem* resItem = nullptr;  // the weapon
    int level = 1;
    Vec2 pos, dir;  // pos is seen from its parent
    MovableUnit* target = nullptr;
    const std::vector<Ref<MovableUnit>>& excludedTargets;
    int seed = 0;
    WeaponOptions options;
  };
  // False when it has no target but needs one: then it is given back to the pool.
  bool Initialize(const Start& start);
  void SetParameter(std::optional<Vec2> towards);  // another client has turned it

  void HandleAttacked(MovableUnit& unit);  // hits it, if the rules of the skill allow that now
  // No more hits. With `destroy` it goes, and what follows it is cast.
  void SkillDone(MovableUnit* lastHitUnit = nullptr, bool destroy = true);
  MovableUnit* GetClosestEnemy(float maxSquaredDistance) const;       // of its sender, seen from here
  void ShowHitPrefab(const LazyLoad<Node>& effect, MovableUnit* on);  // null: where it is itself

  // --- Draws from its seed. One that the other clients don't take would shift all that follow.
  float NextRandomFloat();  // from 0 to 1
  float NextRandomBetweenFloat(float min, float max) { return (max - min) * NextRandomFloat() + min; }
  int NextRandomBetweenInt(int minInclusive, int maxExclusive) {
    return minInclusive + int(NextRandomFloat() * float(maxExclusive - minInclusive));
  }

  void Update() override;
  void PhysicsStep() override;
  void ContactBegan(const Contact& contact) override;
  void ContactEnded(const Contact& contact) override;

 private:
  Vec2 StartDirection(const Start& start);
  Vec2 StartPosition(Vec2 from);
  void TakeSizeAndPower(const Start& start);
  void TakeTimes();
  void Face(Vec2 towards);
  void Fly(Vec2 towards);
  void AddTrail();
  void DropTrail();
  void AddEffects();
  void ShowVariant();

  void FollowSender();
  void Turn();
  void FlyToTarget();
  void Track();
  void Circle();
  void KeepDistance();

  void HitWall(const Contact& contact);
  void HitTouched();
  bool MayHit(const MovableUnit& unit) const;
  bool IsSpared(const MovableUnit& unit) const;
  void SlowDown();
  void CastFollowUps(MovableUnit* lastHitUnit);
  MovableUnit* FindNext(const ResourceSkill& skill, const MovableUnit* lastHitUnit) const;

  Ref<MovableUnit> sender, target;
  Vec2 lastTargetPosition;
  const ResourceSkill* resSkill = nullptr;
  int level = 1, seed = 0;
  WeaponOptions options;
  std::optional<SeededRandom> random;
  std::vector<Ref<MovableUnit>> excludedTargets;

  Ref<Body> body;
  Ref<StateMachine> animator;
  Ref<Node> trail;
  Vec2 dir;
  float velocity = 1, arrivalDistance = 0;
  float untilDirectionIsSent = 0;    // seconds
  double nextRandomDirectionAt = 0;  // Time().utc

  int penetrationCnt = 1;
  int order = 0;  // of its next hit; it goes on when the shot is used again
  float interval = 0, penetrationInterval = 0;
  double destroyAt = 0;                                       // Time().utc
  double nextAttackAt = 0;                                    // of the edge server
  std::unordered_map<int64_t, double> nextAttackAtByUnitIDs;  // the same for those that it has hit
  std::vector<Ref<MovableUnit>> collidingUnits;               // once for each of their shapes
  bool done = false;                                          // no more hits
  bool destroyed = false;                                     // and it is back in the pool
};
