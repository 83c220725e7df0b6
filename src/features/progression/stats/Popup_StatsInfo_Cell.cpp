#include "features/progression/stats/Popup_StatsInfo_Cell.h"

#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "shell/player/Stats.h"
#include "ui/GlobalData.h"

REGISTER(Popup_StatsInfo_Cell)

namespace {

using Utility::SFormat;

float Floored(float number) { return Utility::RoundDown(number, 2); }

std::string ToText(float number, int limit) {
  return limit != 0 ? Utility::ToUnitString(number, limit) : SFormat("{0:0.##}", Floored(number));
}

std::string PartLine(const std::string& key, float multiplier) {
  return SFormat("{0} : {1:0.##}%\n", L(key), multiplier * 100 - 100);
}

// What the value is without its multipliers, and then each of these
std::string MultiplierHelp(const KeyedStat& stat) {
  const float multiplier = stat.key == "MOVE_SPEED" ? std::max(*stat.multiplier, 0.0f) : *stat.multiplier;
  float product = *stat.multiplier;
  std::string parts;
  for (auto& [key, part] : stat.parts) {
    product *= part;
    parts += PartLine(key, part);
  }
  std::string help = SFormat("{0} : {1}\n{2} : {3}%\n{4}", L(stat.key), ToText(Ratio(*stat.value, product), stat.limit),
                             L(stat.key + "_PERCENT_ADD"), Utility::ToUnitString(multiplier * 100 - 100), parts);
  if (stat.key == "DEFENSE" || stat.key == "MAGIC_RESIST")
    help += LOr(stat.key + "_DESC", "", GlobalConstants::GetDefensePercent(*stat.value));
  return help;
}

std::string HelpOf(const KeyedStat& stat) {
  const std::string &key = stat.key, desc = key + "_DESC";
  if (key.empty()) return "";
  if (key.starts_with("ELEMENT_")) return LOr(desc, "");
  if (stat.value && (key == "AGILITY_PERCENT" || key == "IMMUNITY_PERCENT")) return LOr(desc, "", Floored(*stat.value));
  if (stat.multiplier && (key == "IGNORE_AGILITY_PERCENT" || key == "IGNORE_GOT_CRITICAL_DAMAGE_PERCENT"))
    return LOr(desc, "", Floored(*stat.multiplier));
  if (stat.value && stat.multiplier) return MultiplierHelp(stat);
  std::string list;
  for (auto& [name, part] : stat.parts) list += part >= 0 ? PartLine(name, part) : L(name) + "\n";
  return list.empty() ? "" : list + LOr(desc, "");
}

}  // namespace

StatLine ToStatLine(const StatGroup& group, const Stats& stats) {
  if (group.mainStat == UnitStat::UNKNOWN) return {};
  std::string key;
  ReplacePercent(group.mainStat, key);
  return {.name = GetName(group).empty() ? L(key) : GetName(group),
          .value = group.GetValueString(GetTotalValue(group, stats), 2) + (group.isPercent ? "%" : ""),
          .help = GetDescription(group, stats),
          .icon = GetSprite(group)};
}

StatLine ToStatLine(KeyedStat stat) {
  if (stat.value && stat.key == "MOVE_SPEED") stat.value = std::max(*stat.value, 0.0f);
  if (!stat.value && !stat.multiplier) return {.name = L(stat.key)};
  return {.name = L(stat.key),
          .value = stat.value ? ToText(*stat.value, stat.limit) : ToText(*stat.multiplier, 0) + "%",
          .help = std::string(Utility::Trim(HelpOf(stat))),
          .icon = GlobalData::Get().GetElementSprite(Utility::ParseEnum(stat.key, UnitStat::UNKNOWN))};
}

void Popup_StatsInfo_Cell::Show(const StatLine& line) {
  imgIcon->SetPicture(line.icon);
  txtName->SetText(line.name);
  txtValue->SetText(line.value);
  goHelp->SetActive(!line.help.empty());
  bt->onClick.Clear();
  if (!line.help.empty()) bt->SetOnClick(this, [line] { Popup_ItemTooltip::Show(line.name, line.help); });
}
