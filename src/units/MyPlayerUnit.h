#pragma once
// The player's own unit. It goes where pad, keys or the automatic mode lead it, and reports that to the edge server.
// There is one at a time; some of what it knows outlives it.
//
//   skills/PlayerSkills.h      what it can cast, and what that costs
//   controls/PlayerMovement.h  how it moves
//   controls/AutoMode.h        how it plays by itself
#include <string>
#include <unordered_map>

#include "units/controls/AutoMode.h"

class MapNavigator;

class MyPlayerUnit final : public AutoMode {
  FIELDS(AutoMode)
 public:
  static MyPlayerUnit* Get() { return instance.Get(); }  // null while there is none
  static inline int64_t id = 0;                          // the unit's; stays when that has left
  static void Forget() { instance = nullptr; }           // it leaves: from now on there is none
  static double Lifetime();                              // seconds since it came, without those in which it was dead

  // The points of the map in whose area it stands, by their keys. They enter themselves.
  std::unordered_map<std::string, Ref<MapNavigator>> mapNavigatorsByAccessKey;
  bool TryInteractMapNavigator(std::string_view accessKey);  // as if the player had tapped it; in any case of A-Z

  void RefreshBuff() override;
  void HandleTUnit(const network::TUnit& updated, bool fixPosition) override;
  void HandleDead(bool create) override;
  void HandleRevive() override;
  void Created() override;
  void Destroyed() override;
  void PhysicsStep() override;

 private:
  void UpdateInput();   // asks pad, keys and automatic mode where to go
  void CheckOverlap();  // with enemies, on maps where touching them hurts

  static inline Ref<MyPlayerUnit> instance;
  static inline double createdAt = 0, deadAt = 0, totalDeadTime = 0;  // Time().utc, and seconds
};
