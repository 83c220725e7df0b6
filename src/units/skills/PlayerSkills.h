#pragma once
// What the player's own unit can cast, and what that costs: the half of MyPlayerUnit that is about skills. Ids stand
// for the skills that have taken their places, but for CanUseSkill and MarkSkillCooling. Cool-downs outlive the unit,
// which comes anew with each map.
//
//   SkillUse.cpp     checks, cool-downs, costs
//   PlayerCasts.cpp  what a cast of the player's does more than another's
#include <unordered_map>

#include "shell/scenes/AccountWatch.h"
#include "units/MovableUnit.h"

struct ResourceItem;

enum class Cooling { AtLeast, Exactly };  // the latter may also end it sooner

class PlayerSkills : public MovableUnit {
 public:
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
  static void MarkSkillCooling(int dataID, float coolTime, Cooling how);
  float GetSkillStackCoolTime(int dataID);
  float GetSkillStackCoolingTime(int dataID);
  void MarkSkillStackCooling(int dataID);
  static void MarkSkillStackCooling(int dataID, float coolTime, Cooling how);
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

  void HandleTUnit(const network::TUnit& updated, bool fixPosition) override;
  void HandleTUnitPart(const network::UnitPartUpdated& part) override;

 protected:
  PlayerSkills() : MovableUnit(true) {}
  virtual void DisableMove(float seconds) = 0;
  int ReplacedSkillID(int skillDataID) const;

  double lastAttackAt = 0, nextAttackAt = 0;  // of the edge server

 private:
  const ::UseSkill* FindReplacement(const ResourceSkill& skill, const ResourceItem* weapon, const SkillCast& cast);
  bool FindTarget(const ResourceSkill& skill, SkillCast& cast);
  void BookUse(const ResourceSkill& skill, const SkillCast& cast);
  void BookElementPoints(const ResourceSkill& skill, const ResourceItem* weapon, const SkillCast& cast);
  bool UseRandomWeapon(const ResourceSkill& skill, const SkillCast& cast);
  void SayManaIsMissing();
  void BeginCooling(int dataID);
  void RefreshReplaceSkillIDs();

  bool CanCastUnseen() const override;
  int CountUse(const ResourceSkill& skill) override;
  void Aim(const ResourceSkill& skill, SkillCast& cast) override;
  void LookAtEnemies();
  void Announce(const ResourceSkill& skill, const SkillCast& cast, int stack) override;
  void Report(const SkillCast& cast, int stack);
  void CastChained(const ResourceSkill& skill, const SkillCast& cast, int stack);
  bool CastEntry(const ::UseSkill& entry, const SkillCast& cast);

  // By skill: when it is ready again, in the edge server's time
  static inline std::unordered_map<int, double> coolTimeUntil, stackCoolTimeUntil;

  int64_t tempMpDelta = 0;          // spent since the server told the last time
  double mpNoticeBlockedUntil = 0;  // Time().utc
  std::unordered_map<int, int> replaceSkillIDs;
  std::unordered_map<int, float> skillCoolTime, skillStackCoolTime;
  std::map<Tag, float> clientElementPoints;
};
