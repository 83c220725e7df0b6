#pragma once
// The player's own unit. It goes where pad, keys or the automatic mode lead it and reports that to the edge server, and
// it books what its skills cost. There is one at a time; some of what it knows outlives it.
//
//   MyPlayerUnit.cpp    its life and its records     PlayerMovement.cpp  where it goes
//   AutoMode.cpp        playing by itself            SkillUse.cpp        checks, cool-downs, costs
#include <string>
#include <unordered_map>

#include "net/records/Units.h"
#include "shell/scenes/AccountWatch.h"
#include "units/MovableUnit.h"
#include "world/WayFinder.h"

class MapNavigator;
struct ResourceItem;

class MyPlayerUnit final : public MovableUnit {
  FIELDS(MovableUnit)
 public:
  static MyPlayerUnit* Get() { return instance.Get(); }  // null while there is none
  static inline int64_t id = 0;                          // the unit's; stays when that has left
  static void Forget() { instance = nullptr; }           // it leaves: from now on there is none
  static double Lifetime();                              // seconds since it came, without those in which it was dead

  // --- Moving
  void Move(Vec2 towards);  // in this physics step, at full speed
  Ref<Node> moveTarget;     // it walks left or right towards this, whatever Move says
  void StopMove(bool clearTarget = true);
  void DisableMove(float seconds);
  bool IsMoving() const { return moveVector != Vec2(); }
  void UpdateInput();                           // asks pad, keys and automatic mode where to go
  void UpdateMove();                            // one step
  void SendUnitMove(bool fixPosition = false);  // tells the server at once
  void ClearUnitState() override { RemoveState(UnitState::RUNNING); }

  // The points of the map in whose area it stands, by their keys. They enter themselves.
  std::unordered_map<std::string, Ref<MapNavigator>> mapNavigatorsByAccessKey;
  bool TryInteractMapNavigator(std::string_view accessKey);  // as if the player had tapped it; in any case of A-Z

  // --- Playing by itself
  static bool AutoModeEnabled();
  void UpdateAutoMove();
  void UseEquipSkill() override;  // on the nearest enemy
  void ClearTarget();
  // Looks for another target: for one beyond `targetResetSquaredDistance` if somebody is nearer than
  // `maxSquaredDistance`, and so beyond `targetRefreshSquaredDistance`, unless that is 0.
  void RefreshTarget(float targetResetSquaredDistance, float maxSquaredDistance, float targetRefreshSquaredDistance,
                     bool randomIfNoTarget);
  struct EquipSkill {
    int skillID = 0, index = -1;
  };
  EquipSkill GetNextEquipSkillIDAndIndex();  // the index counts from the weapon whose turn it is
  int GetNextEquipSkillID() { return GetNextEquipSkillIDAndIndex().skillID; }
  bool equipSkillDisabled = false;

  // --- Skills. Ids stand for the skills that have taken their places, but for CanUseSkill and MarkSkillCooling.
  bool UseSkill(const SkillCast& cast) override;  // with all checks and costs
  bool CanUseSkill(int dataID);
  int GetSkillStack(int skillDataID) const override;
  int GetSkillStackMax(int dataID) const;
  void RefreshReplaceSkillIDsFromEquipItems();
  static inline OfAccount<bool> ApplySpecialOptionInGym{true};

  // --- Cool-downs, in seconds
  float GetSkillCoolTime(int dataID);     // how long it is
  float GetSkillCoolingTime(int dataID);  // how much of it is left
  float GetSkillCooling(int dataID);      // the same as a share, from 0 to 1
  void MarkSkillCooling(int dataID);
  static void MarkSkillCooling(int dataID, float coolTime, bool force);  // force: may also end it sooner
  float GetSkillStackCoolTime(int dataID);
  float GetSkillStackCoolingTime(int dataID);
  void MarkSkillStackCooling(int dataID);
  static void MarkSkillStackCooling(int dataID, float coolTime, bool force);
  void ReduceSkillCooltime(int dataID, float percent);  // by a share of its full length
  void ReduceAllSkillCooltimes(float percent);          // by a share of what is left
  void ClearAllSkills();                                // on another map
  void SetBuffSkillsInitCoolTime();
  void ClearSkillStackCoolTime() { skillStackCoolTime.clear(); }

  // --- Costs
  static int GetSkillMpCost(const ResourceSkill* skill);
  static int GetSkillMpCost(int skillID);
  static int GetSkillTotalMpCost(const ResourceSkill* skill);
  static void ResetSkillMpCost();  // they are worked out again; by itself when items or their levels change
  static void ResetSkillTotalMpCost();

  // --- What charges ultimate skills, by the tag of an element
  float GetClientElementPoint(Tag element) const;
  void AddClientElementPoints(float points, Tag element);          // UNKNOWN: to all that have some
  void ClearClientElementPoints(std::optional<Tag> element = {});  // none: of all

  void HandleStateChanged() override;
  void RefreshBuff() override;
  void HandleTUnit(const network::TUnit& updated, bool fixPosition) override;
  void HandleTUnitPart(const network::UnitPartUpdated& part) override;
  void HandleKnockbacked(const network::UnitKnockbacked& push) override;
  void HandleDead(bool create) override;
  void HandleRevive() override;
  void Created() override;
  void Destroyed() override;
  void Update() override;
  void PhysicsStep() override;

  MyPlayerUnit() : MovableUnit(true) {}

 private:
  void SlideAlongWalls();
  bool HasMoveToReport() const;
  bool IsReversed() const;  // a buff lets it go the other way
  void CheckOverlap();      // with enemies, on maps where touching them hurts

  bool IsWayBlocked();
  bool Flee();
  void Approach(bool keepsDistance);
  std::optional<Vec2> FindWay(Vec2 goal, float reach);
  bool CanHitFrom(Vec2 center) const;
  void MarkTarget();
  void UseSkillsByItself();
  const ::UseSkill* FindReplacement(const ResourceSkill& skill, const ResourceItem* weapon, const SkillCast& cast);
  bool FindTarget(const ResourceSkill& skill, SkillCast& cast);
  void BookUse(const ResourceSkill& skill, const SkillCast& cast);
  void BookElementPoints(const ResourceSkill& skill, const ResourceItem* weapon, const SkillCast& cast);
  bool UseRandomWeapon(const ResourceSkill& skill, const SkillCast& cast);
  void SayManaIsMissing();
  void BeginCooling(int dataID);
  void RefreshReplaceSkillIDs();

  static inline Ref<MyPlayerUnit> instance;
  static inline double createdAt = 0, deadAt = 0, totalDeadTime = 0;  // Time().utc, and seconds
  // By skill: when it is ready again, in the edge server's time
  static inline std::unordered_map<int, double> coolTimeUntil, stackCoolTimeUntil;

  // Movement
  Vec2 moveVector;                                   // what the next step is asked for
  bool moved = false, manuallyMoved = false;         // in this frame
  bool collided = false;                             // with what stood in its way, in the last step
  Vec2 knockback;                                    // its velocity
  double knockbackUntil = 0, moveDisabledUntil = 0;  // of the edge server

  // What the server was told last
  float syncTimer = -1;  // seconds until it is told again
  Vec2 sentVelocity, sentDirection;
  int sentState = 0;

  // Playing by itself
  bool walksToTarget = false;
  std::optional<Vec2> autoMoveTarget;
  std::optional<WayFinder> wayFinder;              // once something has stood in its way
  double nextAutoMove = 0, nextRefreshTarget = 0;  // Time().utc
  Ref<MovableUnit> oldTarget;                      // whose circle was shown last
  int nextEquipSkillIndex = 0;                     // the weapon to try first

  // Skills
  double lastAttackAt = 0, nextAttackAt = 0;  // of the edge server
  int64_t tempMpDelta = 0;                    // spent since the server told the last time
  double mpNoticeBlockedUntil = 0;            // Time().utc
  std::unordered_map<int, int> replaceSkillIDs;
  std::unordered_map<int, float> skillCoolTime, skillStackCoolTime;
  std::map<Tag, float> clientElementPoints;
};
