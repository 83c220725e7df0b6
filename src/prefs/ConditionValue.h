#pragma once
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "core/StringKey.h"

class TXMLElement;

// A number (or text) of game data that depends on a level and a grade: a table of values, of which a level between two
// takes the lower one, or goes on from the last by an increment for each level, or an equation in the level.
// T is int, int64_t, float or std::string. For the main thread only, and as small as a pointer: records have hundreds.
template <class T>
class ConditionValue {
 public:
  using Entry = std::pair<int, T>;

  ConditionValue() = default;
  ConditionValue(T otherwise);
  // From the children of a record for its field `name`; all of them may be absent:
  //   <Price Level="1" Grade="0" Increment="2.5">100</Price>      one value
  //   <PriceList Level="1" Type="out|in|merge">1,2,3</PriceList>  values of successive levels, of grade 0, 1 or 2
  //   <PriceEquation MaxLevel="30">2*x^2+10</PriceEquation>       for grade 0
  //   <PriceRepeat MaxGrade="2"/>                                 single values hold for grades 0 to 2
  // and, before those, from its attributes Price="1,2,3", PriceList and PriceEquation. Throws when one cannot be read.
  ConditionValue(const TXMLElement& record, StringKey name, T otherwise = {});
  static ConditionValue FromLists(std::span<const TXMLElement* const> lists, T otherwise = {});
  static ConditionValue FromEquation(const TXMLElement& equation, T otherwise = {});

  T Get(int level, int grade = 0) const;
  // The sum of the values for `out` at grade 0, `in` at grade 1 and, with its ratio, `merge` at grade 2.
  struct Levels {
    int out, in, merge = 0;
  };
  float Get(Levels levels, float outRatio, float inRatio) const
    requires std::is_arithmetic_v<T>
  {
    return float(Get(levels.out, 0)) * outRatio + float(Get(levels.in, 1)) * inRatio;
  }
  float Get(Levels levels, float outRatio, float inRatio, float mergeRatio) const
    requires std::is_arithmetic_v<T>
  {
    return Get(levels, outRatio, inRatio) + float(Get(levels.merge, 2)) * mergeRatio;
  }
  void Set(T value, int level, int grade = 0);  // copies of this one stay as they are

  bool Empty() const;
  bool Has() const { return !Entries().empty(); }
  bool ContainsKey(int level, int grade = 0) const;
  int Count() const;                          // the highest level of an equation, else the number of entries
  const std::vector<Entry>& Entries() const;  // by GetKey, ascending

  static constexpr int GRADE_NUMBER = 1000000;
  static constexpr int GetKey(int level, int grade) { return level + grade * GRADE_NUMBER; }
  static constexpr int GetLevel(int key) { return key % GRADE_NUMBER; }
  static constexpr int GetGrade(int key) { return key / GRADE_NUMBER; }

 private:
  struct Table;
  explicit ConditionValue(Table made);

  const Table* table = nullptr;  // null when there is nothing in it, as for most fields of most records
};
