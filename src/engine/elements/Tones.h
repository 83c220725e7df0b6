#pragma once
#include <string_view>

#include "engine/base/Color.h"

// A colour that runs into another one from top to bottom. Files name a pair, tones="steel", or two colours,
// tones="#F4F8FF #93A4C8"; one colour alone is the same all over.
struct Tones {
  Color top, bottom;
  bool operator==(const Tones&) const = default;
};

bool ReadText(std::string_view text, Tones& tones);
