#pragma once
// How the player's own unit plays by itself: whom it fights, where it goes, and which weapon it throws next.
#include "units/controls/PlayerMovement.h"
#include "world/WayFinder.h"

class AutoMode : public PlayerMovement {
 public:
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

 protected:
  void UseSkillsByItself();

 private:
  bool IsWayBlocked();
  bool Flee();
  bool IsAttackDue();
  std::optional<Vec2> PressingEnemies() const;
  Vec2 AwayFrom(Vec2 enemies) const;
  void Approach(bool keepsDistance);
  std::optional<Vec2> FindWay(Vec2 goal, float reach);
  bool CanHitFrom(Vec2 center) const;
  void MarkTarget();

  bool walksToTarget = false;
  std::optional<Vec2> autoMoveTarget;
  std::optional<WayFinder> wayFinder;                // once something has stood in its way
  double nextAutoMove = 0, nextRefreshTarget = 0;    // Time().utc
  Ref<MovableUnit> oldTarget;                        // whose circle was shown last
  static inline OfAccount<int> nextEquipSkillIndex;  // the weapon to try first
};
