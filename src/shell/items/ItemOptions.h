#pragma once
// What an item adds to its owner's stats, in lines as players read them. Formats take {0} for the name of the stat,
// {1} for its value, {2} for the range in which it can be, {3} for the level that it was read at and {4} for the
// highest one; {10} to {14} are the same of the line that it becomes.
#include <climits>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/UnitStat.h"
#include "net/messages/Names.h"

ENUM(OptionSeparator, LINE, COMMA)

class AddStats;
struct ResourceItem;

struct OptionData {
  UnitStat stat{};  // UNKNOWN for an empty slot
  float value = 0;
  std::string optionName, valueString, valueRangeString;  // "Attack", "+12%"; the range is mostly ""
  int appliedLevel = 0, maxLevel = 0;

  std::string ToString(std::string_view format = {}) const;
  bool operator==(const OptionData& other) const {
    return stat == other.stat && appliedLevel == other.appliedLevel && value == other.value &&
           optionName == other.optionName;
  }
};
using OptionLines = std::vector<OptionData>;

// The lines of one kind; none when the item has nothing of it. A level that isn't given (INT_MIN) is the item's own.
OptionLines ToMainOptionStats(const network::TItem& item, int inLevel = INT_MIN, int inMainOptionLevel = INT_MIN);
OptionLines ToPrefixOptionStats(const network::TItem& item, int inLevel = INT_MIN, int inMainOptionLevel = INT_MIN);
OptionLines ToSubOptionStats(const network::TItem& item, int additionalLevel = 0);
OptionLines ToElementOptionStats(const network::TItem& item);
// With the orb that each line belongs to; null for an empty slot, which has a line too.
std::vector<std::pair<const ResourceItem*, OptionData>> ToOrbOptionStats(const network::TItem& item);

// Those of a group in any list of the game tables, with the range between two levels unless one of them is open.
OptionLines ToOptionData(const AddStats& addStats, int level, int minLevel = 0, int maxLevel = INT_MAX, int group = 1);

// What each line becomes with the next level or, if there is one, in the next item. The shorter side ends in empty
// ones.
using OptionPairs = std::vector<std::pair<OptionData, OptionData>>;
OptionPairs ToMainOptionStatsWithNextOption(const network::TItem& item, const network::TItem* next = nullptr);
OptionPairs ToPrefixOptionStatsWithNextOption(const network::TItem& item, const network::TItem* next = nullptr);
OptionPairs ToSubOptionStatsWithNextOption(const network::TItem& item, const network::TItem* next = nullptr);
OptionPairs ToElementOptionStatsWithNextOption(const network::TItem& item, const network::TItem* next = nullptr);

OptionLines ToCombine(const OptionLines& lines);  // one for each stat, with the sum

// --- Texts
std::string ToStringWithNextOption(const std::pair<OptionData, OptionData>& lines, std::string_view format = {});
std::string ToOptionString(const OptionLines& lines, std::string_view format,
                           OptionSeparator separator = OptionSeparator::LINE);
std::string ToOptionString(const AddStats& addStats, int level, int minLevel, int maxLevel, int group,
                           std::string_view format);
// What an orb or a seal does at a level; "" for other items.
std::string ToOptionString(const ResourceItem& item, int level, std::string_view format = {});
std::string ToOptionString(const network::TItem& item, int level = INT_MIN);
