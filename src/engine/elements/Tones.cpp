/*
 * Turns a file's text into the two colours of a gradient. The text is compared with the names in
 * the table first; one that matches none is read as one or two colours.
 */
#include "engine/elements/Tones.h"

constexpr struct {
  std::string_view name, top, bottom;
} pairs[] = {
    // what items are made of
    {"steel", "#F4F8FF", "#93A4C8"},
    {"red", "#FF9A7A", "#B92C26"},
    {"amber", "#FFE9A0", "#D08A1E"},
    {"green", "#C4F0A0", "#3E8E56"},
    {"blue", "#B8E4FF", "#3B74C8"},
    {"wood", "#F0C890", "#96603C"},
    {"violet", "#E4C8FF", "#8048C0"},
    {"cream", "#FFF6E0", "#D2B07A"},
    // signs in menus, and skills
    {"menu", "#FFF1CC", "#E2B96A"},
    {"fire", "#FFFBEE", "#FF9A5A"},
    {"water", "#FFFBEE", "#9ED2FF"},
    {"wind", "#FFFBEE", "#7FE0A8"},
    {"electric", "#FFFBEE", "#FFCF4A"},
    {"earth", "#FFFBEE", "#D9A878"},
};

bool ReadText(std::string_view text, Tones& tones) {
  for (auto& pair : pairs) {
    if (pair.name == text) return Color::Parse(pair.top, tones.top) && Color::Parse(pair.bottom, tones.bottom);
  }
  // Without a blank, substr(0, npos) is the whole text, so top and bottom both read the one
  // colour.
  size_t blank = text.find(' ');
  return Color::Parse(text.substr(0, blank), tones.top) &&
         Color::Parse(blank == text.npos ? text : text.substr(blank + 1), tones.bottom);
}
