/*
 * Breaks a text into lines and places them in a box. Markup reads the letters, Lines has Place
 * shrink, wrap, cut and align them, and the questions about bounds, carets and letters start from
 * these finished lines. Setters do no layout: a font version of 0 has the text read again, and
 * `placed` set to false has the lines made again. Letters keep the advances of the full size, so
 * `scale` has to be applied to their sums.
 */
#include "engine/text/TextLayout.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "engine/stage/Stage.h"
#include "engine/text/LineBreak.h"

namespace {

constexpr float lettersHeight = 1.1f;  // the part of a line that letters fill, em
// Widths are sums of many roundings: a box that was made as wide as its text must hold it.
constexpr float tolerance = 0.05f;

// Ends lines where they may, and inside words only where a word is wider than `width`: then false.
bool Wrap(const MarkupText& markup, float width, std::vector<TextLine>& lines) {
  const std::vector<TextLetter>& letters = markup.letters;
  width += tolerance;
  lines.clear();
  bool keptWords = true;
  uint32_t first = 0, place = 0;      // of this line; of the last letter before which it may end
  float pen = 0, penAtPlace = 0;      // from the line's beginning
  float inked = 0, inkedAtPlace = 0;  // the same without the spaces before it
  auto end = [&](uint32_t letter, float lineWidth, bool wrapped) {
    lines.push_back({.first = first, .end = letter, .width = lineWidth, .wrapped = wrapped});
    // Equal `first` and `place` mean that this line has no break yet.
    first = place = letter;
  };
  for (uint32_t i = 0; i < letters.size(); i++) {
    const TextLetter& letter = letters[i];
    if (letter.mayBreak) place = i, penAtPlace = pen, inkedAtPlace = inked;
    float after = pen + letter.advance;
    // Spaces hang over the edge instead of starting a new line, and a line takes at least one
    // letter, however narrow the box.
    if (after > width && i > first && !IsBreakingSpace(letter.code)) {
      if (place == first) {
        keptWords = false;
        place = i, penAtPlace = pen, inkedAtPlace = inked;
      }
      // What lies behind the break moves down: with a width of 100, a break at 70, a pen at 90 and
      // an advance of 15, the new line starts with 35.
      after -= penAtPlace;
      end(place, inkedAtPlace, true);
    }
    pen = after;
    if (!IsBreakingSpace(letter.code)) inked = pen;
    if (letter.code == '\n') {
      end(i + 1, pen, false);
      pen = inked = 0;
    }
  }
  // Added even without letters, so there is always a line to ask for, and a text that ends with a
  // line feed has an empty last one.
  end(uint32_t(letters.size()), pen, false);
  return keptWords;
}

// A paragraph whose last line would be a single word takes the one before it along, and a centred one as many as there
// are, unless that line becomes the longer.
void KeepLastWordCompany(const MarkupText& markup, bool isCentred, std::vector<TextLine>& lines) {
  const std::vector<TextLetter>& letters = markup.letters;
  auto widthOf = [&](uint32_t from, uint32_t to) {
    float width = 0;
    for (uint32_t i = from; i < to; i++) width += letters[i].advance;
    return width;
  };
  auto isOneWord = [&](const TextLine& line) {
    uint32_t letter = line.first + 1;
    while (letter < line.end && !letters[letter].mayBreak) letter++;
    return letter >= line.end;
  };
  for (size_t i = 1; i < lines.size(); i++) {
    TextLine &before = lines[i - 1], &last = lines[i];
    if (!before.wrapped || last.wrapped) continue;
    while (isCentred || isOneWord(last)) {
      uint32_t word = before.end - 1;
      while (word > before.first && !letters[word].mayBreak) word--;
      uint32_t rest = word;
      while (rest > before.first && IsBreakingSpace(letters[rest - 1].code)) rest--;
      const float kept = widthOf(before.first, rest), moved = last.width + widthOf(word, before.end);
      // Lines of 100 and 20, words of 25 and spaces of 5 give 70 and 50, so the word moves; the
      // next would give 40 and 80 and stays. The test also ends the loop at the first word, when
      // nothing would be kept.
      if (kept < moved) break;
      before.end = last.first = word;
      before.width = kept;
      last.width = moved;
    }
  }
}

void MeasureHeights(const MarkupText& markup, float lineHeight, std::vector<TextLine>& lines) {
  auto runOf = [&](size_t letter) { return markup.letters.empty() ? 0u : markup.letters[letter].run; };
  for (TextLine& line : lines) {
    // An empty last line is as high as the letter before it.
    uint32_t last = std::max(line.end, 1u) - 1;
    line.above = line.below = -TextLayout::unlimited;
    // Run numbers rise with the letters, so the runs between the first and the last letter are
    // those of the line.
    for (size_t i = runOf(std::min(line.first, last)); i <= runOf(last); i++) {
      const TextRun& run = markup.runs[i];
      // For one run the two parts add up to size * lineHeight whatever the rise: 24 for size 20
      // and a line height of 1.2.
      line.above = std::max(line.above, run.size * (lineHeight / 2 + capitalsMiddle) + run.rise);
      line.below = std::max(line.below, run.size * (lineHeight / 2 - capitalsMiddle) - run.rise);
    }
  }
}

Vec2 SizeOf(const std::vector<TextLine>& lines) {
  Vec2 size;
  for (const TextLine& line : lines) size = {std::max(size.x, line.width), size.y + line.above + line.below};
  return size;
}

}  // namespace

void TextLayout::SetText(std::string_view value) {
  if (text == value) return;
  text = value;
  fontVersion = 0;
}

void TextLayout::SetStyle(const TextStyle& value) {
  if (style == value) return;
  style = value;
  fontVersion = 0;
}

void TextLayout::SetBox(const Rect& value) {
  // Lines are placed relative to the box, so moving it needs no new layout.
  if (box.Size() != value.Size()) placed = false;
  box = value;
}

const MarkupText& TextLayout::Markup() {
  if (fontVersion != Fonts().Version()) {
    ReadMarkup(text, style, markup);
    fontVersion = Fonts().Version();
    placed = false;
  }
  return markup;
}

const std::vector<TextLine>& TextLayout::Lines() {
  Markup();
  if (!placed) Place();
  return lines;
}

float TextLayout::Scale() {
  Lines();
  return scale;
}

float TextLayout::GlyphScale(float shown) {
  // While the shown scale keeps changing, the earlier one stays in use, so that the atlas does not
  // fill with the same letters in each size on the way. Two calls in a row with nearly the same
  // value settle it.
  bool stays = std::abs(shown - lastShown) <= shown * 0.0001f;
  lastShown = shown;
  if (stays) glyphScale = shown;
  return glyphScale > 0 ? glyphScale : TheScreen().scale;
}

Vec2 TextLayout::PreferredSize(float width) {
  if (Markup().letters.empty()) return {};
  // Shared by all layouts to reuse its memory; `lines` stays untouched.
  static std::vector<TextLine> measured;
  Wrap(markup, style.wrap ? width : unlimited, measured);
  if (style.maxLines > 0 && measured.size() > size_t(style.maxLines)) measured.resize(style.maxLines);
  MeasureHeights(markup, style.lineHeight, measured);
  return SizeOf(measured);
}

void TextLayout::Place() {
  placed = true;
  scale = 1;
  bool mayShrink = style.minSize > 0 && style.minSize < style.size && box.width > 0 && box.height > 0;
  if (mayShrink && !Fits(style.size)) {
    // Whole sizes only: every other one would fill the glyph textures with its own letters.
    float fitting = style.minSize;
    // From 10 to 20 it tries 15, then 17, then 16 if 15 fits and 17 does not. If none fits, the
    // least size is taken all the same.
    for (int low = int(style.minSize) + 1, high = int(std::ceil(style.size)) - 1; low <= high;) {
      int middle = (low + high) / 2;
      bool fits = Fits(float(middle));
      if (fits) fitting = float(middle);
      (fits ? low : high) = fits ? middle + 1 : middle - 1;
    }
    scale = fitting / style.size;
  }
  // The letters are still measured at full size, so the width is enlarged instead: at scale 0.5,
  // 100 wraps at 200. Fits has used `lines` for its trials, hence they are made afresh.
  Wrap(markup, Width() / scale, lines);
  KeepLastWordCompany(markup, style.align == TextAlign::Center, lines);
  MeasureHeights(markup, style.lineHeight, lines);
  for (TextLine& line : lines) line.width *= scale, line.above *= scale, line.below *= scale;
  CutLines();
  Align();
}

bool TextLayout::Fits(float size) {
  float change = size / style.size;
  bool keptWords = Wrap(markup, Width() / change, lines);
  if (!keptWords || (style.maxLines > 0 && lines.size() > size_t(style.maxLines))) return false;
  MeasureHeights(markup, style.lineHeight, lines);
  Vec2 needed = SizeOf(lines) * change;
  // The empty strips above the first line and below the last may lie outside.
  float strips = std::max(0.0f, style.lineHeight - lettersHeight) * size;
  return needed.x <= box.width + tolerance && needed.y - strips <= box.height + tolerance;
}

void TextLayout::CutLines() {
  size_t most = style.maxLines > 0 ? size_t(style.maxLines) : lines.size();
  if (style.overflow == TextOverflow::Ellipsis && box.height > 0) {
    float room = box.height + tolerance + std::max(0.0f, style.lineHeight - lettersHeight) * FontSize();
    size_t fitting = 0;
    while (fitting < lines.size() && (room -= lines[fitting].above + lines[fitting].below) >= 0) fitting++;
    most = std::min(most, std::max<size_t>(fitting, 1));
  }
  bool dropsLines = lines.size() > most;
  const bool hasDots = style.overflow == TextOverflow::Ellipsis && box.width > 0;
  // The last line may have been left short for the company of those that go.
  if (dropsLines && hasDots && lines[most - 1].wrapped) lines[most - 1].end = lines[most].end;
  if (dropsLines) lines.resize(most);
  if (!hasDots) return;
  for (TextLine& line : lines) {
    // Dropped lines leave their dots on the last one kept, even when it is not too wide.
    if (line.width > box.width + tolerance || (dropsLines && &line == &lines.back())) CutLine(line, box.width);
  }
}

void TextLayout::CutLine(TextLine& line, float width) {
  line.cut = true;
  // As an unwrapped line it is not stretched by Align.
  line.wrapped = false;
  const std::vector<TextLetter>& letters = markup.letters;
  line.width = 0;
  for (uint32_t i = line.first; i < line.end; i++) line.width += letters[i].advance * scale;
  for (;; line.end--) {
    const TextLetter& last = letters[std::max(line.end, line.first + 1) - 1];
    const TextRun& run = markup.runs[last.run];
    float dots = Fonts().Letter(U'…', run.Has(TextRun::Bold)).advance * run.size * scale;
    bool fits = line.width + dots <= width + tolerance && !IsBreakingSpace(last.code);
    // If no letter is left, the dots stand alone, whether they fit or not.
    if (fits || line.end == line.first) {
      line.width += dots;
      return;
    }
    line.width -= last.advance * scale;
  }
}

void TextLayout::Align() {
  // Which part of the free room lies above the text, and to the left of a line.
  constexpr float above[] = {0, 0.5f, 1}, before[] = {0, 0.5f, 1, 0};
  // Up is positive: a text 60 high, centred in a box of 100, starts at 100 - 40 * 0.5 = 80.
  float top = box.height - (box.height - SizeOf(lines).y) * above[int(style.anchor)];
  for (TextLine& line : lines) {
    line.baseline = top - line.above;
    top -= line.above + line.below;
    float free = box.width - line.width;
    line.x = free * before[int(style.align)];
    if (style.align == TextAlign::Justified && line.wrapped && free > 0) Justify(line, free);
  }
}

void TextLayout::Justify(TextLine& line, float free) {
  int places = 0;
  // A break before the first letter lies outside the line and does not count. 12 free units at 4
  // places give gaps of 3.
  for (uint32_t i = line.first + 1; i < line.end; i++) places += markup.letters[i].mayBreak;
  line.gap = Ratio(free, float(places));
}

bool TextLayout::IsCut() {
  return Lines().back().end < markup.letters.size() || std::ranges::any_of(lines, &TextLine::cut);
}

Rect TextLayout::Bounds() {
  Vec2 min{unlimited, Lines().back().baseline - lines.back().below};
  Vec2 max{-unlimited, lines.front().baseline + lines.front().above};
  for (const TextLine& line : lines) min.x = std::min(min.x, line.x), max.x = std::max(max.x, line.x + line.width);
  return Rect::Between(box.Min() + min, box.Min() + max);
}

Rect TextLayout::Caret(size_t letter) {
  letter = std::min(letter, LetterCount());
  // Finds the last line that begins at or before the letter, so at a wrap the caret stands at the
  // beginning of the lower line.
  auto after = std::ranges::upper_bound(Lines(), letter, {}, &TextLine::first);
  const TextLine& line = *std::prev(after);
  LinePen pen(markup, line, scale);
  while (pen.letter < std::min<size_t>(letter, line.end)) pen.Next();
  return {box.x + pen.x, box.y + line.baseline - line.below, 0, line.above + line.below};
}

size_t TextLayout::LetterAt(Vec2 point) {
  const TextLine& line = LineAt(point.y);
  LinePen pen(markup, line, scale);
  while (pen.letter < line.end) {
    const TextLetter& letter = markup.letters[pen.letter];
    // The place behind the last letter of such a line is the first of the next one, so the caret
    // would jump there.
    bool isEnd = letter.code == '\n' || (line.wrapped && pen.letter + 1 == line.end);
    if (isEnd || point.x < box.x + pen.x + letter.advance * scale / 2) break;
    pen.Next();
  }
  return pen.letter;
}

const TextLine& TextLayout::LineAt(float y) {
  const std::vector<TextLine>& all = Lines();
  // Lines are tried from the top, so a point above the text finds the first; one below them all
  // gets the last.
  auto isBelow = [&](const TextLine& line) { return y >= box.y + line.baseline - line.below; };
  auto found = std::ranges::find_if(all, isBelow);
  return found == all.end() ? all.back() : *found;
}
