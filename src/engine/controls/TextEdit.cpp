/*
 * Keeps a text with its caret and selection, apart from drawing and keyboard. Setting, typing and
 * erasing end in Insert, which filters the characters and replaces the selection. Moves of the
 * caret end in MoveTo or set both ends themselves.
 */
#include "engine/controls/TextEdit.h"

#include <harfbuzz/hb.h>

// Korean and accents may come in loose parts. Adds the next one to the letter before it where both are one.
static void Append(std::u32string& text, char32_t code) {
  hb_codepoint_t whole = 0;
  if (!text.empty() && hb_unicode_compose(hb_unicode_funcs_get_default(), text.back(), code, &whole)) {
    text.back() = whole;
  } else {
    text += code;
  }
}

void TextEdit::SetText(std::u32string_view words) {
  text.clear();
  caret = anchor = 0;
  Insert(words);
}

void TextEdit::Insert(std::u32string_view words) {
  std::u32string allowed;
  for (char32_t code : words) {
    if (code == '\n' && hasLines) {
      allowed += code;
    } else if (code == '\n' || code == '\t') {
      allowed += ' ';
    } else if (code >= ' ' && code != 0x7F) {
      Append(allowed, code);
    }
  }
  size_t start = SelectionStart();
  text.erase(start, SelectionEnd() - start);
  // With a limit of 10 and 8 letters left, 2 get in. The inner min keeps the unsigned difference
  // from wrapping when the text is already longer.
  if (limit > 0) allowed.resize(std::min(allowed.size(), limit - std::min(limit, text.size())));
  text.insert(start, allowed);
  caret = anchor = start + allowed.size();
}

void TextEdit::Erase(bool forward) {
  // Selects the neighbour, which Insert then removes. At either end of the text nothing is
  // selected, so nothing goes.
  if (caret == anchor) Step(forward, true);
  Insert({});
}

void TextEdit::MoveTo(size_t place, bool selecting) {
  caret = std::min(place, text.size());
  if (!selecting) anchor = caret;
}

void TextEdit::Step(bool forward, bool selecting) {
  if (!selecting && caret != anchor) return MoveTo(forward ? SelectionEnd() : SelectionStart(), false);
  if (forward || caret > 0) MoveTo(forward ? caret + 1 : caret - 1, selecting);
}

void TextEdit::SelectAll() {
  anchor = 0;
  caret = text.size();
}
