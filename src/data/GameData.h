#pragma once
// Numbers, switches, texts and curves that come with the data files, by key. In tables/GameData.xml:
//   <Int Key="UseCouponMinLevel">10</Int>            also Float, Bool and String
//   <LongArray Key="EXPs">120,180,260</LongArray>    also IntArray, FloatArray, BoolArray and StringArray; each value
//                                                    may have an element of its own: <Long>120</Long>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "core/Collections.h"
#include "engine/frame/Routine.h"

namespace pugi {
class xml_node;
}

class GameData {
  struct IgnoresCase {
    using is_transparent = void;
    bool operator()(std::string_view a, std::string_view b) const;
  };

 public:
  using HashSet = std::set<std::string, IgnoresCase>;

  static const GameData& Get() { return current; }  // empty before Load
  static Routine Load();                            // throws when the document is missing or broken

  GameData() = default;
  explicit GameData(const std::string& document);  // entries with a fault are logged and left out

  int GetInt(std::string_view key, int otherwise) const { return Find(ints, key, otherwise); }
  float GetFloat(std::string_view key, float otherwise) const { return Find(floats, key, otherwise); }
  bool GetBool(std::string_view key, bool otherwise) const { return Find(bools, key, otherwise); }
  std::string GetString(std::string_view key, std::string otherwise) const { return Find(strings, key, otherwise); }

  // Empty when there is none
  const std::vector<int>& GetIntArray(std::string_view key) const { return Find(intArrays, key); }
  const std::vector<int64_t>& GetLongArray(std::string_view key) const { return Find(longArrays, key); }
  const std::vector<float>& GetFloatArray(std::string_view key) const { return Find(floatArrays, key); }
  const std::vector<bool>& GetBoolArray(std::string_view key) const { return Find(boolArrays, key); }
  const std::vector<std::string>& GetStringArray(std::string_view key) const { return Find(stringArrays, key); }
  std::vector<int> GetIntSumArray(std::string_view key) const;  // each with all before it
  std::vector<int64_t> GetLongSumArray(std::string_view key) const;
  const std::map<std::string, std::string>& GetDict(std::string_view key) const { return Find(dicts, key); }
  const HashSet& GetHashSet(std::string_view key) const { return Find(sets, key); }

  // --- Experience from a level to the next one; 0 outside of the curve
  int64_t GetEXP(int level) const { return At(GetLongArray("EXPs"), level); }
  int64_t GetWorldEXP(int level) const { return At(GetLongArray("WorldEXPs"), level); }
  int64_t GetRealmEXP(int level) const { return At(GetLongArray("RealmEXPs"), level); }
  int GetMissionEXP(int level) const { return At(GetIntArray("MissionEXPs"), level); }
  int GetSpawnEXP(int level) const { return At(GetIntArray("SpawnEXPs"), level); }
  int GetRelicSpawnEXP(int level) const { return At(GetIntArray("SpawnRelicEXPs"), level); }
  int GetClanEXP(int level) const { return At(GetIntArray("ClanEXPs"), level); }
  int GetClanWishEXP(int level) const { return At(GetIntArray("ClanWishEXPs"), level); }
  // All of it up to the end of a level,
  int GetBaseMissionEXP(int level) const { return SumTo("MissionEXPs", level); }
  // or to its beginning
  int GetClanBaseEXP(int level) const { return SumTo("ClanEXPs", level - 1); }
  int GetClanWishBaseEXP(int level) const { return SumTo("ClanWishEXPs", level - 1); }

  // 1 without a curve
  int MaxLevel() const { return Length(GetLongArray("EXPs")); }
  int MaxWorldLevel() const { return Length(GetLongArray("WorldEXPs")); }
  int MaxRealmLevel() const { return Length(GetLongArray("RealmEXPs")); }
  int GetRelicSpawnMaxLevel() const { return Length(GetIntArray("SpawnRelicEXPs")); }

  std::map<std::string, std::vector<int>, std::less<>> displayGoodsByUIName;  // items in the goods bar of a screen
  std::map<int, std::string> itemMaxCountDisplayFormat;                       // of an item; 0 for all others
  std::map<std::string, std::string, std::less<>> spritesByKey;
  float GetAimDelayTime() const { return aimDelayTime; }

 private:
  template <class T>
  using Values = std::map<std::string, T, std::less<>>;

  template <class T, class Order>
  static const T& Find(const std::map<std::string, T, Order>& values, std::string_view key,
                       const std::type_identity_t<T>& otherwise) {
    auto found = values.find(key);
    return found == values.end() ? otherwise : found->second;
  }
  template <class T, class Order>
  static const T& Find(const std::map<std::string, T, Order>& values, std::string_view key) {
    static const T none;
    return Find(values, key, none);
  }
  template <class T>
  static T At(const std::vector<T>& curve, int level) {
    return Utility::GetSafe(curve, level - 1);
  }
  static int Length(const auto& curve) { return curve.empty() ? 1 : int(curve.size()); }
  int SumTo(std::string_view key, int level) const;

  void Read(const pugi::xml_node& parent, bool isRoot);

  static GameData current;

  Values<int> ints;
  Values<float> floats;
  Values<bool> bools;
  Values<std::string> strings;
  Values<std::vector<int>> intArrays;
  Values<std::vector<int64_t>> longArrays;
  Values<std::vector<float>> floatArrays;
  Values<std::vector<bool>> boolArrays;
  Values<std::vector<std::string>> stringArrays;
  Values<std::map<std::string, std::string>> dicts;
  std::map<std::string, HashSet, IgnoresCase> sets;
  float aimDelayTime = 0.2f;
};
