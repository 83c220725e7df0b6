#pragma once
// What an item, an option, a unit or a companion's trait adds to stats, by level; LeveledValues.h tells how it stands
// in tables. A share of one stat may go to another one: <AddStat Source="ATTACK" Target="MAGIC_ATTACK">0.2</AddStat>
#include <span>

#include "data/TableFields.h"

class AddStats {
 public:
  struct AddStat {
    FIELD(UnitStat, key, UnitStat::UNKNOWN);
    FIELD(UnitStat, source, UnitStat::UNKNOWN);
    FIELD(UnitStat, target, UnitStat::UNKNOWN);
    FIELD(int, group, 1);  // of the lines in which screens show it
    ConditionValue<float> value;

    bool IsKnown() const { return key != UnitStat::UNKNOWN || IsSourceToTarget(); }
    bool IsFor(const AddStat& other) const;
    bool IsPlain() const { return source == UnitStat::UNKNOWN && target == UnitStat::UNKNOWN; }
    bool IsSourceToTarget() const { return source != UnitStat::UNKNOWN && target != UnitStat::UNKNOWN; }
    float Get(int outLevel, int inLevel) const { return value.Get({outLevel, inLevel}, 1, 1); }
  };

  AddStats() = default;
  AddStats(const TableElement& element, const FieldName& name);

  bool Empty() const { return plain.empty() && others.empty(); }
  std::span<const AddStat> Stats() const { return {plain.begin(), plain.end()}; }

  // These change lists with a value for every UnitStat. A list that ends before a stat is left as it is.
  using Values = std::span<float>;
  using Originals = std::span<const float>;
  void Apply(Values stats, int outLevel, int inLevel) const { ApplyMultiply(stats, outLevel, inLevel, 1); }
  void ApplyMultiply(Values stats, int outLevel, int inLevel, float multiply) const;
  void InverseApply(Values stats, int outLevel, int inLevel) const { ApplyMultiply(stats, outLevel, inLevel, -1); }
  void ApplyRatio(Values stats, Originals originalStats, int outLevel, int inLevel) const;
  void ResetApply(Values stats, int outLevel, int inLevel) const;  // puts the values in the place of the old ones

  // Adds shares of the stats of `source` to `target`. A stat of 0 or less gives nothing,
  void ApplySourceToTarget(Originals source, Values target, int outLevel, int inLevel) const;
  // except here, where it takes away.
  void ApplySourceToTargetMultiply(Originals source, Values target, int outLevel, int inLevel, float multiply) const;

  // "Attack +12, HP +100", or each in a line of its own.
  std::string GetStatText(int outLevel, int inLevel, bool isLine, bool withStatName) const;

 private:
  List<AddStat> plain, others;  // shares are among the others
};
