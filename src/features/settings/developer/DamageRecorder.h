#pragma once
// Sums what the player's unit and pets deal, take and are healed by, for each skill or buff. What it has recorded
// outlives its panel and the scene, until Reset.
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "net/messages/Names.h"

struct DebugItem {
  int skillID, buffID;
  std::string unit, method;  // of the first message
  double value = 0;
};

ENUM(RecordedKind, Dealt, Taken, Healed)

class DamageRecorder {
 public:
  using Kind = RecordedKind;
  using enum RecordedKind;
  static constexpr int ownUnits = 5;  // the player's, two pets that support, two that fight

  static DamageRecorder& Get();
  static int64_t OwnUnitID(int index);  // -1 when that one is not on the field

  void Start();
  void TogglePause();
  void Stop();
  void Reset();
  bool IsStarted() const { return isStarted; }
  double RunningTime() const;  // seconds, without pauses

  void RecordAttacked(const network::UnitAttacked& attack);
  void RecordHealed(const network::UnitPartUpdated& heal);
  const std::vector<DebugItem>& Rows(Kind kind, int64_t unitID) const;  // in the order in which they came
  int changes = 0;                                                      // for who shows them

 private:
  void Add(Kind kind, int64_t unitID, int64_t namedUnitID, int skillID, int buffID, int64_t amount);

  std::map<std::pair<Kind, int64_t>, std::vector<DebugItem>> rows;
  bool isStarted = false;
  double ranBefore = 0;
  std::optional<double> runsSince;  // nothing while it is paused or stopped
};

void ShowDamageRecorder();  // its panel, over the field
