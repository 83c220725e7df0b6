/*
 * Turns a refusal into text for the player; without a textKey the status number itself is the key
 * that is looked up.
 */
#include "rules/Verdict.h"

#include "core/Localization.h"
#include "core/NumberTexts.h"

std::string TextOf(const Verdict& verdict) {
  if (verdict) return "";
  std::vector<std::string> numbers;  // "1,234", whatever the text says about that
  for (int64_t number : verdict.numbers) numbers.push_back(Utility::ToMoneyNum(number));
  return L(verdict.textKey.empty() ? std::to_string(verdict.status) : verdict.textKey,
           std::vector<FormatArgument>(numbers.begin(), numbers.end()));
}
