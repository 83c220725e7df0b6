/*
 * Turns a text into letters, each with its glyph, advance and the index of its run, in a single
 * pass. The Reader holds the current run; opening tags save it on a stack of their own kind and
 * change it, closing tags restore their part from there. A run is stored only when a letter comes
 * under a changed one. The stacks are shared by all Readers, so texts must be read one after the
 * other.
 */
#include "engine/text/Markup.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "engine/base/Guard.h"
#include "engine/text/LineBreak.h"
#include "engine/text/Utf8.h"

namespace {

enum class Tag { Color, Alpha, Size, Rise, Mark, Break, Picture };

struct TagForm {
  std::string_view name;
  Tag tag;
  uint8_t mark = 0;
};
constexpr TagForm forms[] = {
    {"color", Tag::Color},
    {"alpha", Tag::Alpha},
    {"size", Tag::Size},
    {"voffset", Tag::Rise},
    {"b", Tag::Mark, TextRun::Bold},
    {"i", Tag::Mark, TextRun::Italic},
    {"u", Tag::Mark, TextRun::Underlined},
    {"s", Tag::Mark, TextRun::Struck},
    {"nobr", Tag::Mark, TextRun::Together},
    {"br", Tag::Break},
    {"sprite", Tag::Picture},
};

constexpr float largest = 1000;  // font size and offset

char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

// Only `text` is lowered, so the second argument must already be in lower case.
bool Same(std::string_view text, std::string_view lowerCase) { return std::ranges::equal(text, lowerCase, {}, Lower); }

std::string_view Trim(std::string_view text, std::string_view around = " ") {
  size_t first = text.find_first_not_of(around);
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(around) - first + 1);
}

// Takes `name="value"` or `name=value` off the front, or `=value` with an empty name; false when there is none.
bool TakeAttribute(std::string_view& text, std::string_view& name, std::string_view& value) {
  text = Trim(text);
  size_t equals = text.find('=');
  if (equals == text.npos) return false;
  name = Trim(text.substr(0, equals));
  text = Trim(text.substr(equals + 1));
  bool quoted = !text.empty() && (text[0] == '"' || text[0] == '\'');
  // Without a closing quote or space the value reaches to the end. From `"x" index=2` it takes x
  // and leaves ` index=2`.
  size_t end = std::min(quoted ? text.find(text[0], 1) : text.find(' '), text.size());
  value = text.substr(quoted, end - quoted);
  text.remove_prefix(std::min(end + quoted, text.size()));
  return true;
}

bool ReadNumber(std::string_view text, float& number) {
  // from_chars takes a minus but no plus. What follows the digits is ignored, so "120%" reads as
  // 120; on failure `number` stays as it was.
  if (text.starts_with('+')) text.remove_prefix(1);
  float read = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
  if (error != std::errc() || !std::isfinite(read)) return false;
  number = read;
  return true;
}

void ReadColor(std::string_view value, TextRun& run) {
  Color color;
  if (!Color::Parse(value, color)) {
    std::string lower(value);
    std::ranges::transform(lower, lower.begin(), Lower);
    if (!Color::Parse(lower, color)) return;
  }
  run.color = color;
  run.colored = true;
}

void ReadAlpha(std::string_view value, TextRun& run) {
  if (value.starts_with('#')) value.remove_prefix(1);
  // Hexadecimal, so "80" is 128; a value that cannot be read leaves the alpha alone.
  std::from_chars(value.data(), value.data() + value.size(), run.color.a, 16);
}

void ReadSize(std::string_view value, float usual, TextRun& run) {
  float number = 0;
  if (!ReadNumber(value, number)) return;
  // With a usual size of 20, "120%" and "+4" both give 24 and "-4" gives 16. The base is the size
  // of the whole text, not that of a surrounding tag.
  if (value.ends_with('%')) {
    number *= usual / 100;
  } else if (value[0] == '+' || value[0] == '-') {
    number += usual;
  }
  run.size = std::clamp(number, 1.0f, largest);
}

class Reader {
 public:
  Reader(const TextStyle& style, MarkupText& result) : style(style), result(result), letters(result.letters) {
    letters.clear();
    result.runs.clear();
    result.pictures.clear();
    for (auto& stack : open) stack.clear();  // which keeps their memory for the next text
    run.size = style.size;
    run.marks = style.bold ? TextRun::Bold : 0;
    // Even an empty text has one run, and Add compares with the last.
    result.runs.push_back(run);
  }

  void Read(std::string_view text) {
    while (!text.empty()) {
      if (text[0] != '<' || style.literal || !TakeTag(text)) Add(TakeCodePoint(text));
    }
  }

 private:
  bool TakeTag(std::string_view& text) {
    size_t end = 1;
    while (end < text.size() && text[end] != '>' && text[end] != '<') end++;
    // Stopping at the next "<" lets a lone one be printed, as in "1 < 2", while a tag further on
    // is still found.
    if (end == text.size() || text[end] == '<') return false;
    std::string_view inner = text.substr(1, end - 1);
    bool closes = inner.starts_with('/');
    if (closes) inner.remove_prefix(1);
    size_t length = 0;
    while (length < inner.size() && Lower(inner[length]) >= 'a' && Lower(inner[length]) <= 'z') length++;
    auto form = std::ranges::find_if(forms, [&](const TagForm& f) { return Same(inner.substr(0, length), f.name); });
    std::string_view rest = Trim(inner.substr(length));
    if (form == std::end(forms) || !IsWhole(form->tag, closes, rest)) return false;
    text.remove_prefix(end + 1);
    closes ? Close(*form) : Open(*form, rest);
    return true;
  }

  // A text may well say "<size matters>".
  static bool IsWhole(Tag tag, bool closes, std::string_view rest) {
    if (closes || tag == Tag::Mark || tag == Tag::Break) return rest.empty() || rest == "/";
    return tag == Tag::Picture ? rest.find('=') != rest.npos : rest.starts_with('=');
  }

  void Open(const TagForm& form, std::string_view rest) {
    if (form.tag == Tag::Break) return Add('\n');
    if (form.tag == Tag::Picture) return AddPicture(rest);
    // Saved even if the value turns out unreadable, so that the closing tag finds its partner.
    open[&form - forms].push_back(run);
    std::string_view name, value;
    TakeAttribute(rest, name, value);
    if (form.tag == Tag::Color) ReadColor(value, run);
    if (form.tag == Tag::Alpha) ReadAlpha(value, run);
    if (form.tag == Tag::Size) ReadSize(value, style.size, run);
    if (form.tag == Tag::Rise && ReadNumber(value, run.rise)) run.rise = std::clamp(run.rise, -largest, largest);
    run.marks |= form.mark;
  }

  // Gives back only what the tag had changed, so that tags may be closed in any order.
  void Close(const TagForm& form) {
    std::vector<TextRun>& stack = open[&form - forms];
    // A closing tag without an opening one has no effect.
    if (stack.empty()) return;
    const TextRun& before = stack.back();
    if (form.tag == Tag::Color) run.color = before.color, run.colored = before.colored;
    if (form.tag == Tag::Alpha) run.color.a = before.color.a;
    if (form.tag == Tag::Size) run.size = before.size;
    if (form.tag == Tag::Rise) run.rise = before.rise;
    // If bold is opened, then italic, and bold is closed first, what follows stays italic.
    run.marks = (run.marks & ~form.mark) | (before.marks & form.mark);
    stack.pop_back();
  }

  void Add(char32_t code) {
    const FontLetter& letter = Fonts().Letter(code == '\t' ? U' ' : code, run.Has(TextRun::Bold));
    // The code stays a tab, so that lines can break behind it, while its shape and width come from
    // the space.
    Add(code, letter.id, letter.advance * (code == '\t' ? 4 : 1));
  }

  void AddPicture(std::string_view rest) {
    std::string sheet = "sprite", picture;
    std::string_view name, value;
    while (TakeAttribute(rest, name, value)) {
      if (name.empty()) sheet = value;
      if (Same(name, "name")) picture = value;
      // The sheet read so far counts, so it has to stand before the index.
      if (Same(name, "index")) picture = sheet + "_" + std::string(value);
    }
    const Picture* found = FindPicture(picture);
    // GlyphId has 16 bits for the index. An unknown picture leaves nothing in the text.
    if (!found || result.pictures.size() > 0xFFFF) return;
    constexpr char32_t object = 0xFFFC;
    Add(object, {TextLetter::pictureFace, uint16_t(result.pictures.size())},
        TextLetter::pictureHeight * Ratio(found->size.x, found->size.y));
    result.pictures.push_back(found);
  }

  void Add(char32_t code, GlyphId id, float advance) {
    bool mayBreak = false;
    if (!letters.empty()) {
      TextLetter& last = letters.back();
      const TextRun& before = result.runs[last.run];
      mayBreak = MayBreakBetween(last.code, code) && !(before.marks & run.marks & TextRun::Together);
      bool isBold = run.Has(TextRun::Bold);
      if (code < 0x80 && before.size == run.size && before.Has(TextRun::Bold) == isBold) {
        // Advances reach to the next letter, so the kerning of a pair goes to its first letter.
        // Across a change of size or boldness there is none.
        last.advance += Fonts().Kerning(last.code, code, isBold) * run.size;
      }
    }
    if (run != result.runs.back()) {
      // Tags before the first letter replace the initial run, so that no run without letters
      // precedes it.
      if (letters.empty()) result.runs.clear();
      result.runs.push_back(run);
    }
    // A letter with no advance gets no letter spacing either.
    letters.push_back({code, uint32_t(result.runs.size() - 1), mayBreak, id,
                       advance > 0 ? advance * run.size + style.letterSpacing : 0});
  }

  static inline std::array<std::vector<TextRun>, std::size(forms)> open;  // by tag: what was before it

  const TextStyle& style;
  MarkupText& result;
  std::vector<TextLetter>& letters;
  TextRun run;
};

}  // namespace

void ReadMarkup(std::string_view text, const TextStyle& style, MarkupText& result) { Reader(style, result).Read(text); }

std::string EscapeTags(std::string_view text) {
  std::string escaped;
  escaped.reserve(text.size());
  for (char c : text) {
    escaped += c;
    // Followed by another one, the "<" begins no tag and is printed; the bold tags behind it open
    // and close without a letter. This works only in texts that are not literal.
    if (c == '<') escaped += "<b></b>";
  }
  return escaped;
}
