/*
 * Turns the numbers of a record into display text, and settles fields whose values depend on other
 * fields or on the table element being read. The constructors' bodies run after the fields have
 * their values, so they can correct them. A description line fills its name and its desc for a
 * level before joining the two.
 */
#include "data/ItemDisplay.h"

#include <algorithm>
#include <array>

#include "core/NumberTexts.h"
#include "data/TableElement.h"
#include "prefs/LevelEquation.h"

std::string DescGroup::Fill(const std::string& text, int level) const {
  std::array<std::string, 20> numbers;
  for (int next : {0, 1}) {
    int place = next * 10;
    // At level 3, {2} is param2 at 3 and {12} is param2 at 4; places 5 to 9 and 15 to 19 stay
    // empty.
    for (auto* param : {&param1, &param2, &param3, &param4}) {
      numbers[++place] = FormatArgument(param->Get(level + next)).ToText("0.#");
    }
  }
  std::vector<FormatArgument> values(numbers.begin(), numbers.end());
  values[0] = level, values[10] = level + 1;  // which may have formats of their own, as in {0:#,##0}
  return Utility::SFormat(text, values);
}

std::string DescGroup::ToString(int level) const { return Utility::SFormat(format, GetName(level), GetDesc(level)); }

StatGroup::StatGroup() {
  if (isPercent) percentStat = UnitStat::UNKNOWN;
}

UnitStat StatGroup::PercentOf(UnitStat stat) {
  return Utility::ParseEnum(std::string(NameOf(stat)) + "_PERCENT", UnitStat::UNKNOWN);
}

std::string StatGroup::GetValueString(float value, int limit) const {
  // std::clamp needs an upper bound that is not below the lower one; if the two are crossed, the
  // minimum wins.
  value = std::clamp(value, minDisPlayValue, std::max(minDisPlayValue, maxDisPlayValue));
  return value >= 1000 ? Utility::ToUnitString(value, limit)
                       : FormatArgument(Utility::RoundDown(value, 2)).ToText("0.##");
}

std::string StatGroup::GetEquation(FormatArguments values) const {
  return GetValueString(float(CalculateEquation(Utility::SFormat(descEquation, values), 0)), 2);
}

int LayoutGroupParams::ReadConstraintCount() {
  const TableElement* element = TableElement::Current();
  int count = 1;
  if (!element) return count;
  element->Read("ConstraintCount", count);
  const TXMLElement* constraint = element->node.GetChild("Constraint");
  // Read last, so a Count here wins over ConstraintCount.
  if (constraint) TableElement(*constraint).Read("Count", count);
  return count;
}

bool ReadTableText(std::string_view text, LayoutGroupParams::Padding& value) {
  std::vector<int> sides;
  for (auto part : text | std::views::split(',')) {
    if (!ReadTableText({part.begin(), part.end()}, sides.emplace_back())) return false;
  }
  // `value` is written only once there are four numbers; "1,2,3" leaves it as it was.
  if (sides.size() != 4) return false;
  value = {sides[0], sides[1], sides[2], sides[3]};
  return true;
}

ItemRank::ItemRank() {
  const TableElement* element = TableElement::Current();
  if (element && skinName.empty()) element->Read("Name", skinName);
  std::ranges::replace(skinName, ' ', '_');
}
