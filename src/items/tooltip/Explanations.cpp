#include "items/tooltip/Explanations.h"

#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "core/TimeTexts.h"
#include "data/ResourceBuff.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "net/messages/units.pb.h"
#include "shell/items/ItemRules.h"

namespace {

using AwakenValue = ConditionValue<float> ItemGrowth::*;
constexpr std::pair<const char*, AwakenValue> awakenEffects[] = {
    {"AwakenAdditionalDamagePercent", &ItemGrowth::awakenAdditionalDamagePercent},
    {"AwakenAdditionalStatPercent", &ItemGrowth::awakenAdditionalStatPercent},
    {"AwakenMaxHPPercentHeal", &ItemGrowth::awakenMaxHPPercentHeal},
    {"AwakenPartiallyFixedDamagePercent", &ItemGrowth::awakenPartiallyFixedDamagePercent}};

// Of all materials that went into the weapon's awakenings.
float AwakenSum(const network::TItem& item, AwakenValue value) {
  float sum = 0;
  for (auto& step : item.option().shuriken_option().awaken_options()) {
    for (const network::TItem& material : step.material_items()) {
      const ResourceItem* data = GetData(material);
      if (data && material.count() != 0) sum += (data->*value).Get(std::min(material.count(), INT_MAX - 1) + 1);
    }
  }
  return sum;
}

// One line for each stat, also where the item's level gives nothing.
std::string StatLines(const AddStats& stats, const network::TItem& item) {
  const float factor = 1 + std::max(AwakenSum(item, &ItemGrowth::awakenAdditionalStatPercent), 0.0f) / 100;
  std::string lines;
  for (auto& stat : stats.Stats()) {
    const float value = stat.value.Get(item.level()) * factor * float(GlobalConstants::GetStatSign(stat.key));
    if (!lines.empty()) lines += "\n";
    lines += L("UnitStat_" + std::to_string(int(stat.key))) + " " + Utility::AttachSign(Utility::RoundDown(value, 2));
    if (GlobalConstants::IsStatPercent(stat.key)) lines += "%";
  }
  return lines;
}

std::string AwakenLines(const network::TItem& item) {
  std::string lines;
  for (auto [key, value] : awakenEffects) {
    const float sum = AwakenSum(item, value);
    if (sum > 0) lines += L(key) + " " + Utility::AttachSign(Utility::RoundDown(sum, 1)) + "%\n";
  }
  return lines;
}

void AddBlock(std::string& text, const char* title, const std::string& lines) {
  if (lines.empty()) return;
  if (!text.empty()) text += "\n\n";
  text += Utility::SFormat("<size=35>[{0}]</size>\n<size=35><color=#FFC528>{1}</color></size>", L(title), lines);
}

}  // namespace

std::string GetTooltipText(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  if (!data || data->ContainsTag(Tag::ORB) || data->ContainsTag(Tag::TAMA) || data->ContainsTag(Tag::SEAL)) return "";
  const int level = item.level();
  std::string text;
  if (data->type != ItemType::WEAPON) {
    text = L(data->desc, level, data->skillParam1.Get(level), data->skillParam2.Get(level),
             data->skillParam3.Get(level), data->skillParam4.Get(level));
  }
  AddBlock(text, "PassiveEffect", StatLines(data->addStats, item));
  AddBlock(text, "EquipEffect", StatLines(data->equipAddStats, item));
  AddBlock(text, "AwakenEffect", AwakenLines(item));
  return text;
}

std::string GetBuffTitle(const network::TBuff& buff) {
  const ResourceBuff* data = GetData(buff);
  if (!data) return "";
  int seconds = Saturate<int>(data->time.Get({buff.out_level(), buff.in_level()}, 1, 1));
  return data->name + " (" + Utility::BeautyTimeHHMMSS(seconds, 1) + ")";
}
