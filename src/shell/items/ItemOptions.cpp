#include "shell/items/ItemOptions.h"

#include <algorithm>

#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "shell/items/ItemRules.h"

static bool IsPercent(UnitStat stat) {
  const ResourceItem* info = ResourceItem::Get(ItemIDs::STAT_INFO);
  const StatGroup* line = info ? info->statGroup.Find(stat) : nullptr;
  return line ? line->isPercent : GlobalConstants::IsStatPercent(stat);
}

static std::string ValueText(UnitStat stat, float value) {
  float shown = Utility::RoundDown(value * float(GlobalConstants::GetStatSign(stat)), 1);
  return Utility::AttachSign(shown) + (IsPercent(stat) ? "%" : "");
}

OptionLines ToOptionData(const AddStats& addStats, int level, int minLevel, int maxLevel, int group) {
  bool hasRange = minLevel != 0 && maxLevel != INT_MAX;
  OptionLines lines;
  for (auto& added : addStats.Stats()) {
    if (added.group != group) continue;
    auto textAt = [&](int at) { return ValueText(added.key, added.value.Get(at)); };
    std::string name = L("UnitStat_" + std::to_string(int(added.key))), range;
    if (hasRange) {
      std::string format = GameData::Get().GetString("VariadicOptionFormat", "({0} ~ {1})");
      range = Utility::SFormat(format, textAt(minLevel), textAt(maxLevel));
    }
    lines.push_back({added.key, added.value.Get(level), name, textAt(level), range, level, maxLevel});
  }
  return lines;
}

// --- The kinds

constexpr int notGiven = INT_MIN;

// At which the item's stats are read
static int LevelOfStats(const network::TItem& item, int inLevel, int inMainOptionLevel) {
  if (GetData(item)->ContainsTag(Tag::FORCE_LEVEL_STATS)) return inLevel == notGiven ? item.level() : inLevel;
  return inMainOptionLevel == notGiven ? item.option().main_option_level() : inMainOptionLevel;
}

// The entry of the pool from which the item got an option.
using Pool = decltype(ItemGrowth::weaponOptionGroups);

static const WeaponOptionGroup* FindOption(const network::TItem& item, Pool ItemGrowth::* pool, int id) {
  const ResourceItem* data = GetData(item);
  const ResourceItem* pools = data ? ResourceItem::Get(data->parentOption) : nullptr;
  return pools && item.has_option() ? (pools->*pool).Find(id) : nullptr;
}

OptionLines ToMainOptionStats(const network::TItem& item, int inLevel, int inMainOptionLevel) {
  const ResourceItem* data = GetData(item);
  if (!data) return {};
  const int from = inLevel == notGiven ? item.level() : inLevel;
  const int minRange = data->mainOptionInitLevelMinRange, maxRange = data->mainOptionInitLevelMaxRange;
  return ToOptionData(data->addStats, LevelOfStats(item, inLevel, inMainOptionLevel),
                      minRange == 0 ? 0 : from + minRange, maxRange == INT_MAX ? INT_MAX : from + maxRange);
}

OptionLines ToPrefixOptionStats(const network::TItem& item, int inLevel, int inMainOptionLevel) {
  int id = item.option().weapon_prefix_option_id();
  const WeaponOptionGroup* option = FindOption(item, &ItemGrowth::weaponPrefixOptionGroups, id);
  if (!option) return {};
  return ToOptionData(option->addStats, LevelOfStats(item, inLevel, inMainOptionLevel));
}

OptionLines ToSubOptionStats(const network::TItem& item, int additionalLevel) {
  OptionLines lines;
  for (auto& rolled : item.option().weapon_options()) {
    const WeaponOptionGroup* option = FindOption(item, &ItemGrowth::weaponOptionGroups, rolled.id());
    if (!option || option->deprecated) continue;
    std::ranges::move(ToOptionData(option->addStats, rolled.level() + additionalLevel, 0, option->maxLevel),
                      std::back_inserter(lines));
  }
  return lines;
}

OptionLines ToElementOptionStats(const network::TItem& item) {
  auto& rolled = item.option().weapon_element_option();
  const WeaponOptionGroup* option = FindOption(item, &ItemGrowth::weaponElementOptionGroups, rolled.id());
  return option ? ToOptionData(option->addStats, rolled.level()) : OptionLines();
}

std::vector<std::pair<const ResourceItem*, OptionData>> ToOrbOptionStats(const network::TItem& item) {
  std::vector<std::pair<const ResourceItem*, OptionData>> lines;
  for (auto& orb : item.option().orbs()) {
    const ResourceItem* data = GetData(orb);
    if (!data) {
      lines.push_back({nullptr, {.stat = UnitStat::UNKNOWN, .optionName = L("EmptyOrbOption")}});
      continue;
    }
    for (OptionData& line : ToOptionData(data->addStats, orb.level(), data->minOrbLevel, data->maxOrbLevel)) {
      lines.emplace_back(data, std::move(line));
    }
  }
  return lines;
}

// --- Now and next

static OptionPairs ToPairs(OptionLines now, OptionLines next) {
  size_t count = std::max(now.size(), next.size());
  now.resize(count);
  next.resize(count);
  OptionPairs pairs;
  for (size_t i = 0; i < count; i++) pairs.emplace_back(std::move(now[i]), std::move(next[i]));
  return pairs;
}

using LinesAtLevels = OptionLines (*)(const network::TItem& item, int inLevel, int inMainOptionLevel);

static OptionPairs WithNextLevels(const network::TItem& item, const network::TItem* next, LinesAtLevels lines) {
  const network::TItem& levels = next ? *next : item;
  const int further = next ? 0 : 1;
  return ToPairs(lines(item, notGiven, notGiven),
                 lines(item, levels.level() + further, levels.option().main_option_level() + further));
}

OptionPairs ToMainOptionStatsWithNextOption(const network::TItem& item, const network::TItem* next) {
  return WithNextLevels(item, next, ToMainOptionStats);
}
OptionPairs ToPrefixOptionStatsWithNextOption(const network::TItem& item, const network::TItem* next) {
  return WithNextLevels(item, next, ToPrefixOptionStats);
}
OptionPairs ToSubOptionStatsWithNextOption(const network::TItem& item, const network::TItem* next) {
  return ToPairs(ToSubOptionStats(item), next ? ToSubOptionStats(*next) : ToSubOptionStats(item, 1));
}
OptionPairs ToElementOptionStatsWithNextOption(const network::TItem& item, const network::TItem* next) {
  return ToPairs(ToElementOptionStats(item), ToElementOptionStats(next ? *next : item));
}

OptionLines ToCombine(const OptionLines& lines) {
  OptionLines sums;
  for (const OptionData& line : lines) {
    if (line.stat == UnitStat::UNKNOWN) continue;
    auto sum = std::ranges::find(sums, line.stat, &OptionData::stat);
    if (sum == sums.end()) {
      sum = sums.insert(sum, line);
      sum->appliedLevel = -1;
      sum->maxLevel = INT_MAX;
    } else {
      sum->value += line.value;
    }
  }
  for (OptionData& sum : sums) sum.valueString = ValueText(sum.stat, sum.value);
  return sums;
}

// --- Texts

namespace {

std::string_view Or(std::string_view format, std::string_view otherwise) { return format.empty() ? otherwise : format; }

std::string Fill(std::string_view format, const OptionData& now, const OptionData* next) {
  std::vector<FormatArgument> arguments(20, "");
  int place = 0;
  for (const OptionData* line : {&now, next}) {
    if (!line) break;
    std::ranges::copy(std::initializer_list<FormatArgument>{line->optionName, line->valueString, line->valueRangeString,
                                                            line->appliedLevel, line->maxLevel},
                      arguments.begin() + place);
    place += 10;
  }
  return Utility::SFormat(Or(format, "* {0} <color=#FFCD45>{1}</color> <color=#BEBEBE>{2}</color>"), arguments);
}

std::string ToOrbString(const ResourceItem& orb, int level, std::string_view format) {
  if (!orb.addStats.Empty()) {
    return ToOptionString(orb.addStats, level, orb.minOrbLevel, orb.maxOrbLevel, 1,
                          Or(format, "* {0} <color=#FFCD45>{1}</color>"));
  }
  std::string text;  // of all that it may turn out to be
  for (const AddItem& line : orb.addItems.Values()) {
    const ResourceItem* result = ResourceItem::Get(line.id);
    if (!result) continue;
    text += ToOptionString(result->addStats, 1, result->minOrbLevel, result->maxOrbLevel, 1,
                           "* {0} <color=#BEBEBE>{2}</color>") +
            "\n";
  }
  return text;
}

std::string ToSealString(const ResourceItem& seal, int level, std::string_view format) {
  if (!seal.descGroups.empty()) return seal.descGroups[0].ToString(level);
  if (!seal.desc.empty()) return Utility::SFormat(Or(format, "{0}"), seal.desc);
  return ToOptionString(ToOptionData(seal.addStats, level), Or(format, "{0}\n<color=#FFCD45>{1}</color>"));
}

}  // namespace

std::string OptionData::ToString(std::string_view format) const { return Fill(format, *this, nullptr); }
std::string ToStringWithNextOption(const std::pair<OptionData, OptionData>& lines, std::string_view format) {
  return Fill(format, lines.first, &lines.second);
}

std::string ToOptionString(const OptionLines& lines, std::string_view format, OptionSeparator separator) {
  const std::string_view between = separator == OptionSeparator::LINE ? "\n" : ", ";
  std::string text;
  for (const OptionData& line : lines) text.append(line.ToString(format)).append(between);
  if (text.size() > between.size()) text.resize(text.size() - between.size());
  return text;
}

std::string ToOptionString(const AddStats& addStats, int level, int minLevel, int maxLevel, int group,
                           std::string_view format) {
  return ToOptionString(ToOptionData(addStats, level, minLevel, maxLevel, group), format);
}

std::string ToOptionString(const ResourceItem& item, int level, std::string_view format) {
  return item.ContainsTag(Tag::ORB)    ? ToOrbString(item, level, format)
         : item.ContainsTag(Tag::SEAL) ? ToSealString(item, level, format)
                                       : "";
}

std::string ToOptionString(const network::TItem& item, int level) {
  const ResourceItem* data = GetData(item);
  return data ? ToOptionString(*data, level == notGiven ? item.level() : level) : "";
}
