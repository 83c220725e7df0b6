#include "rules/Verdict.h"

#include "core/Localization.h"

std::string TextOf(const Verdict& verdict) {
  if (verdict) return "";
  const std::vector<FormatArgument> numbers(verdict.numbers.begin(), verdict.numbers.end());
  return L(verdict.textKey.empty() ? std::to_string(verdict.status) : verdict.textKey, numbers);
}
