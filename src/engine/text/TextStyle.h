#pragma once
// Everything that can be set about a text: what moves its letters, and what only colours them.
#include <array>
#include <climits>
#include <optional>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"

// How far the middle of the capitals lies above the baseline, em.
constexpr float capitalsMiddle = 0.37f;

ENUM(TextAlign, Left, Center, Right, Justified)
ENUM(TextAnchor, Top, Middle, Bottom)
ENUM(TextOverflow, Visible, Ellipsis, Clip)

struct TextStyle {
  float size = 36;    // canvas units, as everything here
  float minSize = 0;  // a text that does not fit first goes down to this size; 0 = it keeps its own
  bool bold = false;
  bool literal = false;  // nothing is a tag: for what players have typed
  bool wrap = true;      // else only "\n" begins a new line
  int maxLines = 0;      // 0 = any number
  float letterSpacing = 0;
  float lineHeight = 1.4f;  // em
  TextAlign align = TextAlign::Left;
  TextAnchor anchor = TextAnchor::Middle;  // the middle is that of the capitals
  TextOverflow overflow = TextOverflow::Visible;

  bool operator==(const TextStyle&) const = default;
};

struct TextPaint {
  Color color;        // of all words that no tag colours; its alpha fades the others too
  float outline = 0;  // on every side
  Color outlineColor{0x1E / 255.0f, 0x17 / 255.0f, 0x29 / 255.0f, 1};
  // Multiplies the colours, from the lower left corner clockwise; upper and lower mean those of the capitals in each
  // line.
  std::optional<std::array<Color, 4>> gradient;
  // Fits the colours of tags to the ground that the text stands on.
  Color32 (*tone)(Color32 color) = nullptr;
  int visibleLetters = INT_MAX;  // the rest keeps its place and is not drawn

  static std::array<Color, 4> Vertical(Color top, Color bottom) { return {bottom, top, top, bottom}; }
};
