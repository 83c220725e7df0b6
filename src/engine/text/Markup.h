#pragma once
// Reads texts with tags. Case does not matter, tags nest and may stay open:
//   <color=#RGB|#RRGGBB|#RRGGBBAA|name> <alpha=#80> <size=30|+4|120%> <voffset=-9> <b> <i> <u> <s> <nobr>
//   <br>  <sprite name="x">  <sprite="sheet" name="x">: the picture x
//   <sprite index=2>  <sprite="sheet" index=2>: the pictures sprite_2 and sheet_2
// A "<" that begins none of these is printed.
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"
#include "engine/draw/Picture.h"
#include "engine/text/Fonts.h"
#include "engine/text/TextStyle.h"

// What neighbouring letters have in common.
struct TextRun {
  enum Mark : uint8_t { Bold = 1, Italic = 2, Underlined = 4, Struck = 8, Together = 16 };

  float size = 0;  // canvas units, as everything here
  float rise = 0;  // above the baseline
  Color32 color;   // its rgb counts when the run is coloured, its alpha always
  bool colored = false;
  uint8_t marks = 0;

  bool Has(Mark mark) const { return marks & mark; }
  bool operator==(const TextRun&) const = default;
};

struct TextLetter {
  static constexpr uint16_t pictureFace = 0xFFFF;  // then the glyph is an index of `pictures`
  static constexpr float pictureHeight = 1.2f;     // em

  char32_t code;  // '\n' ends a line
  uint32_t run : 31;
  uint32_t mayBreak : 1;  // a line may end before it
  GlyphId id;
  float advance;  // to the next letter, with kerning and letter spacing
};

struct MarkupText {
  std::vector<TextLetter> letters;
  std::vector<TextRun> runs;  // at least one; in the order of their letters
  std::vector<const Picture*> pictures;
};

// Fills `result` anew and keeps its memory. In a literal text each code point is one letter.
void ReadMarkup(std::string_view text, const TextStyle& style, MarkupText& result);

// For words of players inside a text with tags: they are shown as they were typed.
std::string EscapeTags(std::string_view text);
