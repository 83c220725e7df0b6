/*
 * Writes small amounts in full with commas and larger ones in the units of NumberTexts.
 */
#include "core/ShortAmount.h"

#include <cmath>

#include "core/Localization.h"
#include "core/NumberTexts.h"

std::string ShortAmount(int64_t amount, int digits) {
  std::string whole = Utility::ToMoneyNum(amount);
  if (int(whole.size()) <= digits + 2) return whole;  // with a comma
  auto groups = Utility::ToRawUnitValues(uint64_t(amount));
  std::string text = Utility::ToUnitString(amount, 1);
  int shown = int(std::to_string(groups[0].value).size());
  uint64_t tenth = groups.size() > 1 ? groups[1].value / (IsKorean() ? 1000 : 100) : 0;
  // With 4 digits, 123456 starts as "123K"; that shows only 3 digits, so 456 / 100 adds ".4" for
  // "123.4K".
  if (shown < digits && tenth > 0) text.insert(size_t(shown), "." + std::to_string(tenth));
  return text;
}

std::string LongAmount(double amount, int groups) {
  return std::abs(amount) < 1e6 ? Utility::ToMoneyNum(int64_t(amount)) : Utility::ToUnitString(amount, groups);
}
