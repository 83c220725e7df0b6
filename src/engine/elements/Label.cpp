#include "engine/elements/Label.h"

#include <algorithm>

#include "engine/elements/Surface.h"
#include "engine/text/TextPainter.h"

REGISTER(Label)

constexpr std::pair<std::string_view, float> fonts[] = {{"tiny", 28},  {"small", 32}, {"body", 36},
                                                        {"label", 42}, {"title", 54}, {"shout", 88}};

FontSize FontSize::OneDown() const {
  float smaller = std::min(units, fonts[0].second);
  for (auto& [name, size] : fonts) {
    if (size < units) smaller = size;
  }
  return {smaller};
}

bool ReadText(std::string_view text, FontSize& size) {
  auto named = std::ranges::find(fonts, text, &std::pair<std::string_view, float>::first);
  if (named == std::end(fonts)) return ReadText(text, size.units);
  size = {named->second};
  return true;
}

// --- the text

Label::Label() { color = Surface::paperLit; }

void Label::SetText(std::string_view to) {
  const bool isWord = to.find('_') == to.npos;
  if (text == to && !literal && isFinished == isWord) return;
  text = to;
  isFinished = isWord;
  literal = isRead = false;
  node->LayoutChanged();
}

void Label::SetLiteralText(std::string_view to) {
  if (text == to && literal) return;
  text = to;
  literal = true;
  isRead = false;
  node->LayoutChanged();
}

void Label::Translate() {
  isRead = false;
  node->LayoutChanged();
}

Tween Label::TypeOut(float lettersPerSecond) {
  float count = float(Words().LetterCount());
  visibleLetters = 0;
  return Animate(this, 0, count, count / std::max(lettersPerSecond, 0.1f),
                 [this, count](float letters) { visibleLetters = letters < count ? int(letters) : INT_MAX; })
      .SetEase(Ease::Linear);
}

// --- measures

TextLayout& Label::Measured() const {
  if (!isRead) {
    isRead = true;
    layout.SetText(literal || isFinished ? text : TranslateText(text));
  }
  layout.SetStyle({
      .size = font.units,
      .minSize = smallestFont.units > 0 ? smallestFont.units : font.OneDown().units,
      .bold = bold,
      .literal = literal,
      .wrap = wrap,
      .maxLines = mostLines,
      .letterSpacing = spacing,
      .lineHeight = lineHeight,
      .align = align,
      .anchor = verticalAlign,
      .overflow = overflow,
  });
  return layout;
}

TextLayout& Label::Words() const {
  Measured().SetBox(node->LocalRect());
  return layout;
}

Node::Wish Label::WishWidth() { return {0, Measured().PreferredSize().x, 0}; }

Node::Wish Label::WishHeight(float width) {
  return {0, Measured().PreferredSize(wrap ? width : TextLayout::unlimited).y, 0};
}

// --- drawing

void Label::Activated() { ground = node->GetInParents<Surface>(); }

Color Label::WordsColor() const { return ground ? ground->WordsTone(color) : color; }

Rect Label::Bounds() const {
  Rect area = node->LaidRect();
  if (overflow != TextOverflow::Visible && area.width > 0) return area;
  Measured().SetBox(area);
  return layout.Bounds();
}

void Label::Draw(Painter& painter) {
  if (text.empty()) return;
  Measured().SetBox(node->LaidRect());
  TextPaint paint{.color = WordsColor(), .outline = outline, .outlineColor = outlineColor};
  if (tones != Tones{}) paint.gradient = TextPaint::Vertical(tones.top, tones.bottom);
  if (ground) paint.tone = ground->TagTone();
  paint.visibleLetters = visibleLetters;
  PaintText(layout, paint, painter);
}
