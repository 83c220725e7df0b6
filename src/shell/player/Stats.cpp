#include "shell/player/Stats.h"

#include <algorithm>
#include <cmath>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "shell/player/PlayState.h"

Stats::Values Stats::ToValues(std::span<const float> values) {
  Values all{};
  std::ranges::copy(values.first(std::min(values.size(), all.size())), all.begin());
  return all;
}

float Stats::Power() { return playState.power; }

float Stats::operator[](UnitStat stat) const { return Utility::GetStat(data, stat); }

bool ReplacePercent(UnitStat stat, std::string& name) {
  constexpr std::string_view percent = "_PERCENT";
  name = NameOf(stat);
  if (!name.ends_with(percent)) return false;
  std::string shortName = name;
  for (size_t at; (at = shortName.find(percent)) != shortName.npos;) shortName.erase(at, percent.size());
  if (L(shortName) != shortName) name = shortName;
  return true;
}

// --- Lines

namespace {

// Stats that realms have of their own. Outside of realms one unit of those counts as so many.
struct RealmStat {
  UnitStat stat, realmStat;
  float unit;
};
constexpr RealmStat realmStats[] = {
    {UnitStat::HP, UnitStat::REALM_HP, UnitConstants::REALM_HP},
    {UnitStat::HP_REGEN, UnitStat::REALM_HP_REGEN, UnitConstants::REALM_HP_REGEN},
    {UnitStat::ATTACK, UnitStat::REALM_ATTACK, UnitConstants::REALM_ATTACK},
    {UnitStat::DEFENSE, UnitStat::REALM_DEFENSE, 1},
    {UnitStat::CRITICAL_DAMAGE_PERCENT, UnitStat::REALM_CRITICAL_DAMAGE_PERCENT,
     UnitConstants::REALM_CRITICAL_DAMAGE_PERCENT},
};

const RealmStat* FindRealmStat(UnitStat stat) {
  auto found = std::ranges::find(realmStats, stat, &RealmStat::stat);
  return found == std::end(realmStats) ? nullptr : found;
}

bool IsInRealm() { return playState.map && playState.map->ContainsTag(Tag::REALM); }

// What is left of the defence against the monsters of this realm.
float GetRealmDefense(float defense) {
  const ResourceItem* constants = ResourceItem::Get(ItemIDs::REALM_CONSTANTS);
  if (!constants) return defense;
  auto constant = [&](int number) { return constants->param1.Get(number); };
  float force = playState.map->fieldRealmForce;
  float share = std::max((defense - constant(1) * force) / (constant(2) * force + 1), 0.0f);
  return constant(4) * std::pow(share, constant(3));
}

std::string ToShortText(float value) { return FormatArgument(Utility::RoundDown(value, 2)).ToText("0.##"); }

void Replace(std::string& text, std::string_view placeholder, const std::string& value) {
  for (size_t at = 0; (at = text.find(placeholder, at)) != text.npos; at += value.size()) {
    text.replace(at, placeholder.size(), value);
  }
}

const StatGroup& OnThisMap(const StatGroup& line) {
  const RealmStat* realm = IsInRealm() ? FindRealmStat(line.mainStat) : nullptr;
  const ResourceItem* info = realm ? ResourceItem::Get(ItemIDs::STAT_INFO) : nullptr;
  const StatGroup* found = info ? info->statGroup.Find(realm->realmStat) : nullptr;
  return found ? *found : line;
}

}  // namespace

const std::string& GetName(const StatGroup& line) { return OnThisMap(line).name; }
const Picture* GetSprite(const StatGroup& line) { return OnThisMap(line).sprite.Get(); }

float GetTotalValue(const StatGroup& line, const Stats& stats) {
  if (line.mainStat == UnitStat::ATTACK_SPEED) return stats[line.percentStat];
  float value = stats[line.mainStat] * (stats[line.percentStat] / 100 + 1);
  for (UnitStat stat : line.subStats) value *= stats[stat] / 100 + 1;
  if (const RealmStat* realm = FindRealmStat(line.mainStat)) {
    float own = stats[realm->realmStat];
    value = IsInRealm() ? value / realm->unit + own : value + own * realm->unit;
  }
  value = std::clamp(value, line.minDisPlayValue, std::max(line.minDisPlayValue, line.maxDisPlayValue));
  return Utility::RoundDown(value, 2);
}

std::string GetDescription(const StatGroup& line, const Stats& stats) {
  const StatGroup& shown = OnThisMap(line);
  if (line.desc.empty() || shown.desc.empty() || shown.mainStat == UnitStat::UNKNOWN) return "";

  float total = GetTotalValue(line, stats), main = stats[shown.mainStat];
  float defense = total;
  if (IsInRealm() && shown.mainStat == UnitStat::REALM_DEFENSE) main = defense = GetRealmDefense(total);
  std::vector<float> values{main};
  if (shown.isPercentStat()) values.push_back(stats[shown.percentStat]);
  for (UnitStat stat : shown.subStats) values.push_back(stats[stat]);

  std::vector<std::string> texts{FormatArgument(total).ToText()}, numbers{ToShortText(total)};
  for (float value : values) {
    texts.push_back(shown.GetValueString(value, 2));
    numbers.push_back(ToShortText(value));
  }
  std::string desc = shown.desc;
  Replace(desc, "{-1}", FormatArgument(GlobalConstants::GetDefensePercent(defense)).ToText("0.##"));
  if (desc.find("{-2}") != desc.npos) {
    Replace(desc, "{-2}", shown.GetEquation(std::vector<FormatArgument>(numbers.begin(), numbers.end())));
  }
  return Utility::SFormat(desc, std::vector<FormatArgument>(texts.begin(), texts.end()));
}
