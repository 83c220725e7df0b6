#pragma once
// The stats of a player's unit as the edge server works them out, and the lines in which screens show them. The combat
// power is not one of them: it comes with the room.
#include <array>
#include <span>
#include <string>

#include "core/UnitStat.h"

struct Picture;
struct StatGroup;

struct Stats {
  using Values = std::array<float, size_t(UnitStat::COUNT)>;  // by UnitStat

  Values data{};     // all told
  Values rawData{};  // without what pets would change

  Stats() = default;
  explicit Stats(std::span<const float> values) { Apply(values); }
  void Apply(std::span<const float> values) { data = ToValues(values); }

  float operator[](UnitStat stat) const;
  float AdaptiveForce() const { return (*this)[UnitStat::ADAPTIVE_FORCE]; }
  static float Power();  // of the player in the current room; 0 outside of rooms

  static Values ToValues(std::span<const float> values);  // what a list is too short for is 0
};

// `name` gets the key under which players read the stat: a percentage goes by its stat's when that has a text. Whether
// it is a percentage.
bool ReplacePercent(UnitStat stat, std::string& name);

// --- Lines of the stat sheet. Realm fields count some stats in larger units and by other names.
const std::string& GetName(const StatGroup& line);
const Picture* GetSprite(const StatGroup& line);
float GetTotalValue(const StatGroup& line, const Stats& stats);
std::string GetDescription(const StatGroup& line, const Stats& stats);
