/*
 * Fills one row of a stat table with a name, a value and an icon, plus a help text that opens as a
 * tooltip on a tap. A row comes either from a StatGroup and the player's stats, or from a key with
 * an optional value, multiplier and the parts of that multiplier. Both ways end in SetHelp, which
 * keeps the text and connects the tap.
 */
#include "features/progression/stats/Popup_StatsInfo_Cell.h"

#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "shell/player/Stats.h"
#include "ui/GlobalData.h"

REGISTER(Popup_StatsInfo_Cell)

using Utility::SFormat;

// Rounded down to two decimals, so a shown number does not exceed the real one: 12.349 reads
// 12.34.
static float Floored(float number) { return Utility::RoundDown(number, 2); }

static std::string ToText(float number, int limit) {
  return limit != 0 ? Utility::ToUnitString(number, limit) : SFormat("{0:0.##}", Floored(number));
}

// A multiplier is written as its change in percent: 1.25 gives 25% and 0.9 gives -10%.
static std::string PartLine(const std::string& key, float multiplier) {
  return SFormat("{0} : {1:0.##}%\n", L(key), multiplier * 100 - 100);
}

void Popup_StatsInfo_Cell::Initialize(const StatGroup& group, const Stats& stats) {
  // A group without a main stat makes a blank row. Its texts, picture and help are still written,
  // so nothing from an earlier use of the cell remains.
  const bool isShown = group.mainStat != UnitStat::UNKNOWN;
  std::string name;
  if (isShown) ReplacePercent(group.mainStat, name);
  if (isShown) name = GetName(group).empty() ? L(name) : GetName(group);
  txtName->SetText(name);
  txtValue->SetText(isShown ? group.GetValueString(GetTotalValue(group, stats), 2) + (group.isPercent ? "%" : "") : "");
  imgIcon->node->SetActive(true);
  imgIcon->SetPicture(isShown ? GetSprite(group) : nullptr);
  SetHelp(L(name), isShown ? GetDescription(group, stats) : "");
  bt->SetInteractable(true);
  goHelp->SetActive(!help.empty());
}

void Popup_StatsInfo_Cell::Initialize(const std::string& key, std::optional<float> value,
                                      std::optional<float> multiplier, int limit, const Multipliers& parts) {
  if (value && key == "MOVE_SPEED") value = std::max(*value, 0.0f);
  txtName->SetText(L(key));
  goHelp->SetActive(false);
  // Clears the old help, icon and tap before the early return below, which would otherwise leave
  // them in place.
  SetDesc(key, "");
  txtValue->SetText(value ? ToText(*value, limit) : multiplier ? ToText(*multiplier, limit) + "%" : "");
  if (key.empty() || (!value && !multiplier)) return;
  // The first case that fits decides the help, so the keys with a text of their own must come
  // before the general ones.
  if (key.starts_with("ELEMENT_"))
    SetDesc(key);
  else if (value && (key == "AGILITY_PERCENT" || key == "IMMUNITY_PERCENT"))
    SetDescHelp(key, *value);
  else if (multiplier && (key == "IGNORE_AGILITY_PERCENT" || key == "IGNORE_GOT_CRITICAL_DAMAGE_PERCENT"))
    SetDescHelp(key, *multiplier);
  else if (value && multiplier)
    SetPercentHelp(key, *value, *multiplier, limit, parts);
  else if (!parts.empty())
    SetDesc(key, parts);
  // This has to come last: SetDesc hides the icon of a row without help, and an element's icon is
  // switched on again here.
  SetColorIcon(key);
}

void Popup_StatsInfo_Cell::SetDesc(const std::string& key, std::string_view text) {
  SetHelp(L(key), Utility::Trim(text));
  imgIcon->node->SetActive(!help.empty());
  bt->SetInteractable(!help.empty());
}

void Popup_StatsInfo_Cell::SetDesc(const std::string& key) { SetDesc(key, LOr(key + "_DESC", "")); }

void Popup_StatsInfo_Cell::SetDesc(const std::string& key, const Multipliers& parts) {
  std::string lines;
  // A negative part is no multiplier but a mark that only its name should be listed.
  for (auto& [name, part] : parts) lines += part >= 0 ? PartLine(name, part) : L(name) + "\n";
  SetDesc(key, lines + LOr(key + "_DESC", ""));
}

void Popup_StatsInfo_Cell::SetDescHelp(const std::string& key, float number) {
  SetDesc(key, LOr(key + "_DESC", "", Floored(number)));
}

// What the value is without its multipliers, and then each of these
void Popup_StatsInfo_Cell::SetPercentHelp(const std::string& key, float value, float multiplier, int limit,
                                          const Multipliers& parts) {
  const float shown = key == "MOVE_SPEED" ? std::max(multiplier, 0.0f) : multiplier;
  float product = multiplier;
  std::string lines;
  for (auto& [name, part] : parts) {
    product *= part;
    lines += PartLine(name, part);
  }
  if (key == "DEFENSE" || key == "MAGIC_RESIST")
    lines += LOr(key + "_DESC", "", GlobalConstants::GetDefensePercent(value));
  // Dividing by the multiplier and all parts gives the bare value. With value 300, multiplier 1.2
  // and one part of 1.25, the product is 1.5 and the base 200, followed by lines for 20% and 25%.
  const float base = Ratio(value, product);
  SetDesc(key, SFormat("{0} : {1}\n{2} : {3}%\n{4}", L(key),
                       limit != 0 ? ToText(base, limit) : SFormat("{0: 0.##}", Floored(base)), L(key + "_PERCENT_ADD"),
                       Utility::ToUnitString(shown * 100 - 100), lines));
}

void Popup_StatsInfo_Cell::SetColorIcon(const std::string& key) {
  const Picture* element = GlobalData::Get().GetElementSprite(Utility::ParseEnum(key, UnitStat::UNKNOWN));
  // A key that has no element picture gets the general help icon, whose visibility stays as
  // SetDesc left it.
  imgIcon->SetPicture(element ? element : spriteHelp);
  if (element) imgIcon->node->SetActive(true);
}

void Popup_StatsInfo_Cell::SetHelp(const std::string& title, std::string_view text) {
  help = text;
  // The old handler goes first, so a reused cell neither opens an earlier tooltip nor reacts to
  // taps without help.
  bt->onClick.Clear();
  if (!help.empty()) bt->SetOnClick(this, [this, title] { Popup_ItemTooltip::Show(title, help); });
}
