#pragma once
// Colours as numbers and texts. Color::Parse reads the texts.
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Color.h"

// One of the palette: NamedColor("loss")
Color NamedColor(std::string_view name);

namespace Utility {

Color ColorFrom(uint32_t argb);  // 0 is opaque black
uint32_t ToColor(Color32 color);

std::string ToHex(Color32 color);    // "RRGGBBAA"
std::string ToHexEx(Color32 color);  // "RRGGBB"
Color HexToColor(std::string hex);   // of either, with a "#" or without it; else it throws

// Of whatever has a colour: a picture, a label, a sprite
Color SetAlpha(auto& graphic, float alpha) { return graphic.color = graphic.color.WithAlpha(alpha); }

}  // namespace Utility
