#include "engine/text/TextPainter.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/base/Guard.h"
#include "engine/draw/PictureTones.h"
#include "engine/text/GlyphAtlas.h"

namespace {

constexpr float slant = 0.2f;  // of italics, to the right for each unit of height
// In em, from the baseline.
constexpr float capitals = 0.73f, underlineAt = -0.16f, strikeAt = 0.29f, barHeight = 0.06f;
// Up to this size, in pixels, letters stand on quarters of a pixel: whole ones would make their distances uneven.
constexpr float largestShifted = 40;
constexpr float shadowDrop = 5;           // of outlined words, canvas units
constexpr char32_t firstSquare = 0x2E80;  // from here on characters have enough room around them for whole pixels

int Round(float value) { return int(value + (value < 0 ? -0.5f : 0.5f)); }

uint8_t Times(uint8_t alpha, float factor) { return uint8_t(float(alpha) * Clamp01(factor) + 0.5f); }

// What is drawn from one texture, until it goes to the painter.
struct Quads {
  TextureId texture;
  std::vector<Vertex> vertices;
  size_t used = 0;

  Vertex* Next() {
    if (used + 4 > vertices.size()) vertices.resize(std::max<size_t>(256, vertices.size() * 2));
    used += 4;
    return &vertices[used - 4];
  }
};

Vec2 Between(const Vertex* quad, float u, float v) {
  return Lerp(Lerp(quad[0].at, quad[3].at, u), Lerp(quad[1].at, quad[2].at, u), v);
}

// Cuts off what lies outside `box`; false when nothing is left.
bool Clip(const Rect& box, Vertex* quad) {
  Vec2 min = quad[0].at, size = Vec2{quad[3].at.x, quad[1].at.y} - min;
  float left = Clamp01(Ratio(box.x - min.x, size.x)), right = Clamp01(Ratio(box.Max().x - min.x, size.x));
  float bottom = Clamp01(Ratio(box.y - min.y, size.y)), top = Clamp01(Ratio(box.Max().y - min.y, size.y));
  if (left == 0 && right == 1 && bottom == 0 && top == 1) return true;
  Vec2 corners[] = {{left, bottom}, {left, top}, {right, top}, {right, bottom}};
  Vec2 uv = quad[0].uv, uvSize = quad[2].uv - uv;
  Vertex whole[4];
  std::copy_n(quad, 4, whole);
  for (int i = 0; i < 4; i++) {
    quad[i].at = Between(whole, corners[i].x, corners[i].y);
    quad[i].uv = uv + uvSize * corners[i];
  }
  return left < right && bottom < top;
}

class TextPainter {
 public:
  TextPainter(TextLayout& text, const TextPaint& paint, Painter& painter)
      : lines(text.Lines()),
        markup(text.Markup()),
        bounds(text.Bounds()),
        corner(text.Box().Min()),
        scale(text.Scale()),
        paint(paint),
        painter(painter) {
    glyphs.BeginText();
    Matrix toPixels = painter.ToPixels();
    pixels = text.GlyphScale(toPixels.up.Length());
    snaps = Distance(toPixels.right, {pixels, 0}) + Distance(toPixels.up, {0, pixels}) < 0.0002f;
    if (snaps) origin = toPixels * corner;
    if (text.Style().overflow != TextOverflow::Clip) return;
    Vec2 grown{paint.outline, paint.outline}, below = grown;
    if (paint.outline > 0) below.y = std::max(paint.outline, shadowDrop);
    clip = Rect::Between(text.Box().Min() - below, text.Box().Max() + grown);
  }

  void Draw() {
    if (paint.outline > 0) {
      if (paint.outline < shadowDrop) DrawLayer(Shadow);  // a wider outline covers it
      DrawLayer(Outline);
    }
    DrawLayer(Letters);
  }

 private:
  enum Layer { Shadow, Outline, Letters };

  void DrawLayer(Layer which) {
    layer = which;
    outline = layer == Outline ? paint.outline : 0;
    for (const TextLine& line : lines) {
      if (int(line.first) < paint.visibleLetters) DrawLine(line);
    }
    for (Quads& one : quads) {
      if (one.used == 0) continue;
      std::copy_n(one.vertices.data(), one.used, painter.Quads(one.texture, int(one.used / 4)));
      one.used = 0;
    }
  }

  void DrawLine(const TextLine& line) {
    if (line.first == markup.letters.size()) return;
    size_t end = std::min<size_t>(line.end, paint.visibleLetters);
    LinePen pen(markup, line, scale);
    BeginRun(line, markup.letters[line.first].run, pen.x);
    while (pen.letter < end) {
      const TextLetter& letter = markup.letters[pen.letter];
      if (&markup.runs[letter.run] != run) {
        EndRun(pen.x);
        BeginRun(line, letter.run, pen.x);
      }
      if (letter.id.face == TextLetter::pictureFace) {
        if (layer == Letters) AddPicture(*markup.pictures[letter.id.glyph], pen.x);
      } else if (letter.id != blankGlyph) {
        AddGlyph(letter.id, letter.code < firstSquare, pen.x);
      }
      pen.Next();
    }
    if (line.cut && end == line.end) AddGlyph(Fonts().Letter(U'…', run->Has(TextRun::Bold)).id, false, pen.x);
    EndRun(pen.x);
  }

  void BeginRun(const TextLine& line, size_t index, float x) {
    run = &markup.runs[index];
    runStart = x;
    em = run->size * scale * pixels;
    magnified = std::max(1.0f, em / GlyphStyle::largest);
    style = GlyphStyle(em / magnified, outline * pixels / magnified);
    baseline = (line.baseline + run->rise * scale - (layer == Shadow ? shadowDrop : 0)) * pixels + origin.y;
    if (snaps) baseline = float(Round(baseline));

    color = layer == Letters ? paint.color : paint.outlineColor;
    if (layer == Letters && run->colored) color = paint.tone ? paint.tone(run->color) : run->color;
    float alpha = paint.color.a * (layer == Letters ? 1 : paint.outlineColor.a);
    color.a = Times(run->color.a, alpha);
  }

  void EndRun(float x) {
    if (run->Has(TextRun::Underlined)) AddBar(underlineAt, x);
    if (run->Has(TextRun::Struck)) AddBar(strikeAt, x);
  }

  void AddGlyph(GlyphId id, bool isNarrow, float x) {
    float pen = x * pixels + origin.x;
    uint32_t shift = 0;
    if (snaps && isNarrow && em <= largestShifted) {
      int quarters = Round(pen * 4);
      pen = float(quarters >> 2);
      shift = quarters & 3;
    } else if (snaps) {
      pen = float(Round(pen));
    }
    const Glyph& glyph = glyphs.Find(style, id, shift);
    const Rect& area = glyph.area;
    if (area.width == 0) return;
    Rect at{pen + area.x * magnified, baseline + area.y * magnified, area.width * magnified, area.height * magnified};
    Add(glyphs.Texture(glyph.page), at, glyph.uv, color);
  }

  void AddPicture(const Picture& picture, float x) {
    float height = TextLetter::pictureHeight * em, width = height * Ratio(picture.size.x, picture.size.y);
    Rect at{x * pixels + origin.x, baseline + capitalsMiddle * em - height / 2, width, height};
    Color32 tone = MiddleToneOf(picture);
    Add(picture.texture, at, picture.uv, {tone.r, tone.g, tone.b, color.a});
  }

  void AddBar(float height, float end) {
    const Glyph& solid = glyphs.Find(GlyphStyle(1, 0), solidGlyph);
    const Vec2 middle = solid.uv.Center();
    float grown = outline * pixels, thick = std::max(1.0f, float(Round(barHeight * em)));
    Rect at{runStart * pixels + origin.x - grown, baseline + Round(height * em) - grown,
            (end - runStart) * pixels + 2 * grown, thick + 2 * grown};
    Add(glyphs.Texture(solid.page), at, {middle.x, middle.y, 0, 0}, color);
  }

  // `at` is in pixels.
  void Add(TextureId texture, const Rect& at, const Rect& uv, Color32 tint) {
    Vec2 min = at.Min() - origin, max = at.Max() - origin;
    Vec2 lower = min / pixels + corner, upper = max / pixels + corner;
    Quads& list = QuadsOf(texture);
    Vertex* quad = list.Next();
    quad[0] = {lower, uv.Min(), tint};
    quad[1] = {{lower.x, upper.y}, {uv.x, uv.y + uv.height}, tint};
    quad[2] = {upper, uv.Max(), tint};
    quad[3] = {{upper.x, lower.y}, {uv.x + uv.width, uv.y}, tint};
    if (paint.gradient && layer == Letters) Shade(quad);
    if (run->Has(TextRun::Italic)) Slant(quad);
    if (clip && !Clip(*clip, quad)) list.used -= 4;
  }

  Quads& QuadsOf(TextureId texture) {
    if (current < quads.size() && quads[current].texture == texture) return quads[current];
    current = size_t(std::ranges::find(quads, texture, &Quads::texture) - quads.begin());
    if (current == quads.size()) quads.push_back({texture, {}, 0});
    return quads[current];
  }

  void Shade(Vertex* quad) {
    float foot = (baseline - origin.y) / pixels + corner.y, height = capitals * em / pixels;
    for (int i = 0; i < 4; i++) {
      float u = Clamp01(Ratio(quad[i].at.x - bounds.x, bounds.width)), v = Clamp01((quad[i].at.y - foot) / height);
      const std::array<Color, 4>& corners = *paint.gradient;
      Color shade = Lerp(Lerp(corners[0], corners[3], u), Lerp(corners[1], corners[2], u), v);
      Color32& color = quad[i].color;
      color = Color{color.r / 255.0f, color.g / 255.0f, color.b / 255.0f, color.a / 255.0f} * shade;
    }
  }

  void Slant(Vertex* quad) {
    float foot = (baseline - origin.y) / pixels + corner.y;
    for (int i = 0; i < 4; i++) quad[i].at.x += (quad[i].at.y - foot) * slant;
  }

  static inline std::vector<Quads> quads;  // kept for its memory

  GlyphAtlas& glyphs = Glyphs();
  const std::vector<TextLine>& lines;
  const MarkupText& markup;
  Rect bounds;
  Vec2 corner;
  float scale;
  const TextPaint& paint;
  Painter& painter;
  float pixels;
  bool snaps;
  Vec2 origin;  // the box's lower left corner, in pixels
  std::optional<Rect> clip;

  // Of the layer and the run that are being drawn, in pixels.
  Layer layer = Letters;
  float outline = 0;
  const TextRun* run = nullptr;
  float runStart = 0, em = 0, magnified = 1, baseline = 0;
  GlyphStyle style{0, 0};
  Color32 color;
  size_t current = 0;
};

}  // namespace

void PaintText(TextLayout& text, const TextPaint& paint, Painter& painter) { TextPainter(text, paint, painter).Draw(); }
