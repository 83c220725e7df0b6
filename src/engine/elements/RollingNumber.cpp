#include "engine/elements/RollingNumber.h"

#include <fmt/format.h>

REGISTER(RollingNumber)

static std::string Grouped(double number) {
  std::string digits = fmt::format("{:.0f}", number);
  for (size_t i = digits.size(), start = digits[0] == '-'; i > start + 3;) digits.insert(i -= 3, ",");
  return digits;
}

void RollingNumber::SetNumber(double to) {
  if (number == to) return;
  number = to;
  rolling.Stop();
  rolling = Animate(this, 0, 1, seconds, [this, from = shown, to](float share) {
              Show(share < 1 ? from + (to - from) * share : to);
            }).SetEase(Ease::OutCubic);
}

void RollingNumber::SetAtOnce(double to) {
  rolling.Stop();
  number = to;
  Show(to);
}

void RollingNumber::Show(double now) {
  shown = now;
  SetLiteralText(format ? format(now) : Grouped(now));
}
