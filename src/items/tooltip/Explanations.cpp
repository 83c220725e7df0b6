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

const ResourceItem* ExplainedData(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  if (!data || data->ContainsTag(Tag::ORB) || data->ContainsTag(Tag::TAMA) || data->ContainsTag(Tag::SEAL)) return {};
  return data;
}

// What nobody owns yet has no level, and would come with the first.
int LevelOf(const network::TItem& item) { return std::max(item.level(), 1); }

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

EffectBlock StatBlock(const char* title, const AddStats& stats, const network::TItem& item) {
  float factor = 1 + std::max(AwakenSum(item, &ItemGrowth::awakenAdditionalStatPercent), 0.0f) / 100;
  EffectBlock block{L(title)};
  for (auto& stat : stats.Stats()) {
    float value =
        Utility::RoundDown(stat.value.Get(LevelOf(item)) * factor * float(GlobalConstants::GetStatSign(stat.key)), 2);
    if (value == 0) continue;  // it comes with a later level
    std::string unit = GlobalConstants::IsStatPercent(stat.key) ? "%" : "";
    block.lines.push_back({L("UnitStat_" + std::to_string(int(stat.key))), Utility::AttachSign(value) + unit});
  }
  return block;
}

EffectBlock AwakenBlock(const network::TItem& item) {
  EffectBlock block{L("AwakenEffect")};
  for (auto [key, value] : awakenEffects) {
    float sum = AwakenSum(item, value);
    if (sum > 0) block.lines.push_back({L(key), Utility::AttachSign(Utility::RoundDown(sum, 1)) + "%"});
  }
  return block;
}

}  // namespace

std::string GetTooltipDesc(const network::TItem& item) {
  const ResourceItem* data = ExplainedData(item);
  if (!data || data->type == ItemType::WEAPON) return "";
  int level = LevelOf(item);
  return L(data->desc, level, data->skillParam1.Get(level), data->skillParam2.Get(level), data->skillParam3.Get(level),
           data->skillParam4.Get(level));
}

std::vector<EffectBlock> GetEffectBlocks(const network::TItem& item) {
  const ResourceItem* data = ExplainedData(item);
  if (!data) return {};
  std::vector blocks{StatBlock("PassiveEffect", data->addStats, item),
                     StatBlock("EquipEffect", data->equipAddStats, item), AwakenBlock(item)};
  std::erase_if(blocks, [](const EffectBlock& block) { return block.lines.empty(); });
  return blocks;
}

std::string GetBuffTitle(const network::TBuff& buff) {
  const ResourceBuff* data = GetData(buff);
  if (!data) return "";
  int seconds = Saturate<int>(data->time.Get({buff.out_level(), buff.in_level()}, 1, 1));
  return seconds > 0 ? data->name + " (" + Utility::BeautyTimeHHMMSS(seconds, 1) + ")" : data->name;
}
