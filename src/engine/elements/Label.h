#pragma once
#include <climits>
#include <string>

#include "engine/controls/Contents.h"
#include "engine/elements/Tones.h"
#include "engine/frame/Tween.h"
#include "engine/text/TextLayout.h"

class Surface;

// Files write font="title", "label", "body", "small", "tiny" or "shout", or a number of units.
struct FontSize {
  float units = 36;
  constexpr bool operator==(const FontSize&) const = default;
  // The next smaller of the named ones.
  FontSize OneDown() const;
};
bool ReadText(std::string_view text, FontSize& size);

// The text of a key in the player's language, or what it is given when that is no key. The game puts its own in here.
inline std::string (*TranslateText)(std::string_view keyOrText) = [](std::string_view text) {
  return std::string(text);
};

// Words, in one line unless it wraps. Where they find no room they go down one size and then end with "…".
class Label : public TextHolder {
  FIELDS(TextHolder, text, literal, isFinished, font, smallestFont, bold, wrap, mostLines, lineHeight, spacing, align,
         verticalAlign, overflow, outline, outlineColor, tones, visibleLetters, optional)
 public:
  Label();
  // May have tags. It may be the key of a text, if there is a "_" in it: a finished word may well be called like a key.
  void SetText(std::string_view to) override;
  void SetLiteralText(std::string_view to) override;  // what players have written
  const std::string& Text() const override { return text; }
  void Translate();  // anew, once there are other texts

  // Code that changes one of these calls node->LayoutChanged() afterwards.
  FontSize font;
  FontSize smallestFont{0};  // 0: one size down
  bool bold = true;          // for names, numbers and buttons; sentences are not
  bool wrap = false;
  int mostLines = 0;  // 0: as many as there is room for
  float lineHeight = 1.4f;
  float spacing = 0;  // between letters
  TextAlign align = TextAlign::Left;
  TextAnchor verticalAlign = TextAnchor::Middle;
  TextOverflow overflow = TextOverflow::Ellipsis;
  bool optional = false;  // without words it takes no room in a row or column

  // These may change at any time.
  float outline = 0;  // of ink, on every side
  Color outlineColor{0x1E / 255.0f, 0x17 / 255.0f, 0x29 / 255.0f, 1};
  Tones tones;  // multiply the colour
  int visibleLetters = INT_MAX;

  // Shows one letter after the other. Waits can end with the tween, a tap may complete it.
  Tween TypeOut(float lettersPerSecond);

  // Sizes and lines of the words, true at this moment.
  TextLayout& Words() const;

  void Activated() override;
  Node::Wish WishWidth() override;
  Node::Wish WishHeight(float width) override;
  bool TakesRoom() const override { return !text.empty() || !optional; }
  Rect Caret(size_t letter) override { return Words().Caret(letter); }
  size_t LetterAt(Vec2 point) override { return Words().LetterAt(point); }
  Color WordsColor() const override;
  Rect Bounds() const override;
  void Draw(Painter& painter) override;

 private:
  TextLayout& Measured() const;

  std::string text;
  bool literal = false, isFinished = false;
  mutable bool isRead = false;  // the layout has the text
  mutable TextLayout layout;
  Ref<Surface> ground;
};
