#include "lobby/ShortAmount.h"

#include "core/Localization.h"
#include "core/NumberTexts.h"

std::string ShortAmount(int64_t amount) {
  constexpr int64_t largestInFull = 99'999;
  if (amount <= largestInFull) return Utility::ToMoneyNum(amount);
  std::string text = Utility::ToUnitString(amount, 1);
  auto groups = Utility::ToRawUnitValues(uint64_t(amount));
  if (groups.size() < 2 || groups[0].value >= 1000) return text;
  uint64_t tenth = groups[1].value / (IsKorean() ? 1000 : 100);
  if (tenth > 0) text.insert(std::to_string(groups[0].value).size(), "." + std::to_string(tenth));
  return text;
}
