#include "data/AddStats.h"

#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "data/LeveledValues.h"

static void AddTo(std::span<float> stats, UnitStat stat, float value) {
  if (float* found = Utility::TryGet(stats, int(stat))) *found += value;
}

bool AddStats::AddStat::IsFor(const AddStat& other) const {
  bool isSamePair = IsSourceToTarget() && other.source == source && other.target == target;
  return isSamePair || (key != UnitStat::UNKNOWN && other.key == key);
}

AddStats::AddStats(const TableElement& element, const FieldName& name) {
  auto all = ReadLeveledValues<AddStat>(element, name);
  auto rest = std::ranges::stable_partition(all, &AddStat::IsPlain);
  others = std::vector(rest.begin(), rest.end());
  all.erase(rest.begin(), rest.end());
  plain = std::move(all);
}

void AddStats::ApplyMultiply(Values stats, int outLevel, int inLevel, float multiply) const {
  for (auto& stat : Stats()) AddTo(stats, stat.key, stat.Get(outLevel, inLevel) * multiply);
}

void AddStats::ApplyRatio(Values stats, Originals originalStats, int outLevel, int inLevel) const {
  for (auto& stat : Stats()) {
    AddTo(stats, stat.key, Utility::GetStat(originalStats, stat.key) * stat.Get(outLevel, inLevel));
  }
}

void AddStats::ResetApply(Values stats, int outLevel, int inLevel) const {
  for (auto& stat : Stats()) {
    if (float* found = Utility::TryGet(stats, int(stat.key))) *found = stat.Get(outLevel, inLevel);
  }
}

void AddStats::ApplySourceToTarget(Originals source, Values target, int outLevel, int inLevel) const {
  for (auto& stat : others | std::views::filter(&AddStat::IsSourceToTarget)) {
    float given = std::max(Utility::GetStat(source, stat.source), 0.0f);
    AddTo(target, stat.target, given * stat.Get(outLevel, inLevel));
  }
}

void AddStats::ApplySourceToTargetMultiply(Originals source, Values target, int outLevel, int inLevel,
                                           float multiply) const {
  for (auto& stat : others | std::views::filter(&AddStat::IsSourceToTarget)) {
    AddTo(target, stat.target, Utility::GetStat(source, stat.source) * multiply * stat.Get(outLevel, inLevel));
  }
}

std::string AddStats::GetStatText(int outLevel, int inLevel, bool isLine, bool withStatName) const {
  std::string text;
  for (auto& stat : Stats()) {
    if (!text.empty()) text += isLine ? "\n" : ", ";
    if (withStatName) text += L(NameOf(stat.key)) + " ";
    text += Utility::SFormat("+{0:0.##}{1}", stat.Get(outLevel, inLevel),
                             GlobalConstants::IsStatPercent(stat.key) ? "%" : "");
  }
  return text;
}
