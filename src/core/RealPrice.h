#pragma once
// What a row's `realPrice`, which counts tenths of a dollar, comes to where no store has named a price of its own.
#include <string>

#include "core/Format.h"
#include "core/Localization.h"

struct RealPrice {
  double amount;
  std::string currency, text;

  // 50 is "$4.99", and for Korean players "₩5,000".
  static RealPrice Of(int realPrice) {
    if (IsKorean())
      return {realPrice * 100.0, "KRW", Utility::SFormat("{0}{1:n0}", L("Won"), int64_t(realPrice) * 100)};
    const double dollars = realPrice > 0 ? realPrice / 10.0 - 0.01 : 0;
    return {dollars, "USD", Utility::SFormat("${0:n2}", dollars)};
  }
};
