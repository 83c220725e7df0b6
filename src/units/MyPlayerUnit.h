#pragma once
// The player's own unit. It goes where pad, keys or the automatic mode lead it, and reports that to the edge server.
// There is one at a time; some of what it knows outlives it.
//
//   MyPlayerUnit.cpp    its life and its records     AutoMode.cpp           playing by itself
//   PlayerMovement.cpp  where it goes                skills/PlayerSkills.h  what it can cast, and what that costs
#include <string>
#include <unordered_map>

#include "net/records/Units.h"
#include "units/skills/PlayerSkills.h"
#include "world/WayFinder.h"

class MapNavigator;

class MyPlayerUnit final : public PlayerSkills {
  FIELDS(PlayerSkills)
 public:
  static MyPlayerUnit* Get() { return instance.Get(); }  // null while there is none
  static inline int64_t id = 0;                          // the unit's; stays when that has left
  static void Forget() { instance = nullptr; }           // it leaves: from now on there is none
  static double Lifetime();                              // seconds since it came, without those in which it was dead

  // --- Moving
  void Move(Vec2 towards);  // in this physics step, at full speed
  Ref<Node> moveTarget;     // it walks left or right towards this, whatever Move says
  void StopMove(bool clearTarget = true);
  void DisableMove(float seconds) override;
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

  void HandleStateChanged() override;
  void RefreshBuff() override;
  void HandleTUnit(const network::TUnit& updated, bool fixPosition) override;
  void HandleKnockbacked(const network::UnitKnockbacked& push) override;
  void HandleDead(bool create) override;
  void HandleRevive() override;
  void Created() override;
  void Destroyed() override;
  void Update() override;
  void PhysicsStep() override;

 private:
  void SlideAlongWalls();
  bool HasMoveToReport() const;
  bool IsReversed() const;  // a buff lets it go the other way
  void CheckOverlap();      // with enemies, on maps where touching them hurts

  bool IsWayBlocked();
  bool Flee();
  bool IsAttackDue();
  std::optional<Vec2> PressingEnemies() const;
  Vec2 AwayFrom(Vec2 enemies) const;
  void Approach(bool keepsDistance);
  std::optional<Vec2> FindWay(Vec2 goal, float reach);
  bool CanHitFrom(Vec2 center) const;
  void MarkTarget();
  void UseSkillsByItself();

  static inline Ref<MyPlayerUnit> instance;
  static inline double createdAt = 0, deadAt = 0, totalDeadTime = 0;  // Time().utc, and seconds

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
  std::optional<WayFinder> wayFinder;                // once something has stood in its way
  double nextAutoMove = 0, nextRefreshTarget = 0;    // Time().utc
  Ref<MovableUnit> oldTarget;                        // whose circle was shown last
  static inline OfAccount<int> nextEquipSkillIndex;  // the weapon to try first
};
