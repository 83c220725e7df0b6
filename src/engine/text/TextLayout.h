#pragma once
// A text in a box: its lines, its size, and where each letter stands. Every answer is true at once, whatever was
// set just before; nothing is computed while nothing changes. PaintText draws it.
#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/text/Markup.h"
#include "engine/text/TextStyle.h"

struct TextLine {
  uint32_t first = 0, end = 0;  // letters; spaces and the "\n" at which the line ends belong to it
  float width = 0;              // without the spaces at which it was wrapped
  float above = 0, below = 0;   // its share of the height, from the baseline
  float x = 0, baseline = 0;    // from the lower left corner of the box
  float gap = 0;                // added wherever the line might have been wrapped: it is justified
  bool wrapped = false;         // the same paragraph goes on in the next line
  bool cut = false;             // ends with "…"
};

// Walks along the letters of a line.
struct LinePen {
  const MarkupText& markup;
  const TextLine& line;
  float scale;
  size_t letter = line.first;
  float x = line.x;  // its left edge, from that of the box

  LinePen(const MarkupText& markup, const TextLine& line, float scale) : markup(markup), line(line), scale(scale) {}
  void Next() {
    x += markup.letters[letter++].advance * scale;
    if (letter < line.end && markup.letters[letter].mayBreak) x += line.gap;
  }
};

class TextLayout {
 public:
  static constexpr float unlimited = std::numeric_limits<float>::infinity();

  void SetText(std::string_view text);
  void SetStyle(const TextStyle& style);
  void SetBox(const Rect& box);
  const std::string& Text() const { return text; }
  const TextStyle& Style() const { return style; }
  const Rect& Box() const { return box; }

  // What the whole text needs at its full size, wrapped into `width`; nothing for an empty text.
  Vec2 PreferredSize(float width = unlimited);
  // After the text went down in size to fit its box.
  float FontSize() { return style.size * Scale(); }
  bool IsCut();
  // What the lines cover, which may be more than the box; an outline comes on top.
  Rect Bounds();

  // Letters are all characters outside tags, pictures and line breaks, counted from 0.
  // In a literal text they are its code points.
  size_t LetterCount() { return Markup().letters.size(); }
  // Where the caret stands before this letter: a rectangle without width.
  Rect Caret(size_t letter);
  // The letter before which a caret at `point` belongs.
  size_t LetterAt(Vec2 point);

  const std::vector<TextLine>& Lines();
  const MarkupText& Markup();
  // By which sizes and advances of the markup are multiplied.
  float Scale();
  // For how many pixels a unit its glyphs are made while it is shown at `shown`: for exactly these once they stay,
  // for the last ones while it grows or shrinks, which would need new glyphs in every frame.
  float GlyphScale(float shown);

 private:
  bool Fits(float size);
  void Place();
  void CutLines();
  void CutLine(TextLine& line, float width);
  void Align();
  void Justify(TextLine& line, float free);
  const TextLine& LineAt(float y);
  float Width() const { return style.wrap && box.width > 0 ? box.width : unlimited; }

  std::string text;
  TextStyle style;
  Rect box;

  MarkupText markup;
  int fontVersion = 0;  // for which the markup was read; 0 = not yet
  std::vector<TextLine> lines;
  float scale = 1;
  bool placed = false;
  float glyphScale = 0, lastShown = 0;
};
