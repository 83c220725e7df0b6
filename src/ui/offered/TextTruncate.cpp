/*
 * Keeps the full text in `whole` and hands the label a shortened copy when the words are wider
 * than the laid-out node. Follow measures only after the width or the text has changed, for which
 * SetText resets fittedWidth.
 */
#include "ui/offered/TextTruncate.h"

#include "engine/text/Utf8.h"

REGISTER(TextTruncate)

void TextTruncate::SetText(std::string_view to) {
  whole = to;
  fittedWidth = -1;
  // Calls the base by name, since the override of SetLiteralText leads back here and would never
  // end.
  Label::SetLiteralText(whole);
}

std::string TextTruncate::StripLength(std::string_view input, int maxWidth) {
  const std::string_view before = CutCodePoints(input, 0, Words().Lines().back().first);
  std::string_view last = input.substr(before.size());
  last = last.substr(0, last.find('\n'));
  TextLayout line;
  line.SetStyle(Words().Style());
  line.SetText(last);
  // The dots' width is taken off first: with a maxWidth of 100 the letters may fill 79.
  size_t kept = 0;
  while (kept < line.LetterCount() && line.Caret(kept + 1).x - line.Caret(0).x + dotsSize <= float(maxWidth)) kept++;
  return std::string(before) + std::string(CutCodePoints(last, 0, kept)) + "...";
}

void TextTruncate::Follow() {
  const float width = node->LaidRect().width;
  if (std::exchange(fittedWidth, width) == width) return;
  // The full text has to be back before measuring, because StripLength takes the start of the last
  // line from the words now laid out.
  Label::SetLiteralText(whole);
  constexpr size_t leastLetters = 4;  // fewer would not get shorter
  if (WishWidth().preferred > width && Words().LetterCount() >= leastLetters)
    Label::SetLiteralText(StripLength(whole, int(width)));
}
