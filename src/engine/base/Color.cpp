/*
 * Turns a text into a colour, either from hexadecimal digits behind "#" or by a name in a fixed
 * palette. Parse looks at the first character to choose between the two and uses Digit for each
 * hexadecimal character. `color` is written only on success, so a caller's default survives a text
 * that can't be read.
 */
#include "engine/base/Color.h"

#include <utility>

constexpr std::pair<std::string_view, uint32_t> palette[] = {
    // night
    {"night0", 0x0F1130},
    {"night1", 0x1B1F48},
    {"night2", 0x2C3370},
    {"night3", 0x4A5498},
    {"nightText", 0xB9C2F2},
    // paper and ink
    {"paperLit", 0xFFF6E0},
    {"paper", 0xF4E6C8},
    {"paperLine", 0xBFA376},
    {"ink", 0x1E1729},
    {"inkSoft", 0x66505A},
    // signals and bars
    {"vermilion", 0xD13822},
    {"gold", 0xF2B944},
    {"success", 0x3FA777},
    {"danger", 0xE5405A},
    {"health", 0xE5405A},
    {"mana", 0x3F9BEF},
    {"enemy", 0xF0702F},
    // words that carry a colour
    {"gain", 0x7FE0A8},
    {"loss", 0xFF8A94},
    // grades of items
    {"grade1", 0xB4B1C4},
    {"grade2", 0x6CC264},
    {"grade3", 0x4FA2F2},
    {"grade4", 0xB98CF6},
    {"grade5", 0xF59A38},
    {"grade6", 0xFC6C82},
    {"grade7", 0x35D0C4},
    {"grade8", 0xFFEBA6},
    // plain ones, as texts from anywhere name them
    {"white", 0xFFFFFF},
    {"black", 0x000000},
    {"red", 0xFF0000},
    {"green", 0x00FF00},
    {"blue", 0x0000FF},
    {"yellow", 0xFFEB04},
    {"orange", 0xFF8000},
    {"purple", 0xA020F0},
    {"grey", 0x808080},
    {"gray", 0x808080},
};

static int Digit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  // Setting this bit turns A-F into a-f, so 'A' and 'a' both give 10.
  c |= 0x20;
  return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

bool Color::Parse(std::string_view text, Color& color) {
  if (text.empty()) return false;
  if (text[0] != '#') {
    for (auto [name, rgb] : palette) {
      // The case counts: "Gold" isn't found.
      if (name != text) continue;
      color = {float(rgb >> 16) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1};
      return true;
    }
    return false;
  }
  text.remove_prefix(1);
  bool isShort = text.size() == 3;
  if (!isShort && text.size() != 6 && text.size() != 8) return false;
  float parts[4] = {0, 0, 0, 1};
  for (size_t i = 0; i * (isShort ? 1 : 2) < text.size(); i++) {
    // A short form uses each digit twice: in "#F80" the 8 gives 8 * 16 + 8 = 136, as "88" would.
    // Without a fourth pair alpha stays 1.
    int high = Digit(text[isShort ? i : 2 * i]), low = Digit(text[isShort ? i : 2 * i + 1]);
    if (high < 0 || low < 0) return false;
    parts[i] = float(high * 16 + low) / 255;
  }
  color = {parts[0], parts[1], parts[2], parts[3]};
  return true;
}
