/*
 * Works out the corners of pictures, rectangles and arcs and writes them into the room that the
 * painter gives. DrawPicture divides each axis on its own into Parts, which pair a stretch of the
 * rectangle with a stretch of the picture. Stretched or Tiled makes them, Mirror and Cut change
 * them, and DrawGrid draws a quad where a column meets a row. A clockwise fill goes to
 * DrawRoundFill instead, which draws a fan of triangles. DrawArc joins neighbouring spokes with
 * quads. The number of vertices asked of the painter has to match the number written.
 */
#include "engine/draw/Shapes.h"

#include <array>

#include "engine/base/Guard.h"

namespace {

// A stretch of the picture along one axis. Everything is a fraction: of the rectangle, and of the picture.
struct Part {
  float from, to;
  // Runs from the greater to the smaller once the part is mirrored.
  float pictureFrom, pictureTo;
};

struct Parts {
  static constexpr int most = 64;
  std::array<Part, most> list;
  int count = 0;

  Part* begin() { return list.data(); }
  Part* end() { return list.data() + count; }
  const Part* begin() const { return list.data(); }
  const Part* end() const { return list.data() + count; }
  void Add(float from, float to, float pictureFrom, float pictureTo) {
    // Empty stretches are left out here, so callers needn't check: a border of 0 or a part that
    // Cut removes costs no quad.
    if (to > from && count < most) list[count++] = {from, to, pictureFrom, pictureTo};
  }
};

// What is measured along one axis.
struct Side {
  float length;         // of the rectangle
  float picture;        // of the picture
  float before, after;  // the picture's borders
  float scroll;
};

Parts Stretched(const Side& side) {
  Parts parts;
  float borders = side.before + side.after;
  // Also keeps the division below from meeting borders of 0.
  if (borders <= 0) {
    parts.Add(0, 1, 0, 1);
    return parts;
  }
  // Turns canvas units into fractions of the rectangle. Borders of 10 and 10 on a length of 100
  // give 0.01, so they end at 0.1 and 0.9. On a length of 16 they shrink to 8 each, and no middle
  // is left.
  float shrink = std::min(1.0f, side.length / borders) / side.length;
  float first = side.before * shrink, last = 1 - side.after * shrink;
  float pictureFirst = Ratio(side.before, side.picture), pictureLast = 1 - Ratio(side.after, side.picture);
  parts.Add(0, first, 0, pictureFirst);
  // The middle is the same all along: where it has less room, less of it is shown, as sharp as the rest.
  float shown = Ratio((last - first) * side.length, side.picture);
  // For a picture of 40 with borders of 10, the middle is 0.25 to 0.75. A length of 30 leaves room
  // for 10 units, a quarter of the picture, so 0.5 to 0.75 is shown; with more room than the
  // middle has, it is stretched whole.
  parts.Add(first, last, std::max(pictureFirst, pictureLast - shown), pictureLast);
  parts.Add(last, 1, pictureLast, 1);
  return parts;
}

Parts Tiled(const Side& side) {
  Parts parts;
  float step = Ratio(side.picture, side.length);
  // True from more than 32 repeats on. This keeps the tiles within the room of Parts, and the loop
  // below from running with a step of 0.
  if (step * Parts::most < 2) return Stretched(side);  // too small to be told apart
  // Floor makes this 0 to 1 for negative scrolls too: -0.25 gives 0.75.
  float offset = side.scroll - std::floor(side.scroll);
  for (float from = -offset * step; from < 1; from += step) {
    float first = std::max(from, 0.0f), last = std::min(from + step, 1.0f);
    // With a step of 0.3 and an offset of 0.5 the first tile starts at -0.15, so 0 to 0.15 shows
    // the picture from 0.5 to 1. The last tile is cut at 1 in the same way.
    parts.Add(first, last, (first - from) / step, (last - from) / step);
  }
  return parts;
}

void Mirror(Parts& parts) {
  for (Part& part : parts) {
    // The place is reflected and the picture's ends change sides, so `from` stays below `to`: 0 to
    // 0.1 showing 0 to 0.25 becomes 0.9 to 1 showing 0.25 to 0.
    part = {1 - part.to, 1 - part.from, part.pictureTo, part.pictureFrom};
  }
}

// Keeps what lies between the two fractions.
void Cut(Parts& parts, float from, float to) {
  Parts kept;
  for (const Part& part : parts) {
    float first = std::max(part.from, from), last = std::min(part.to, to);
    auto picture = [&](float at) {
      // Keeps the picture's scale: a part from 0.1 to 0.9 that shows 0.25 to 0.75, cut at 0.5,
      // shows 0.25 to 0.5. Add takes no empty part, so the divisor isn't 0.
      return Lerp(part.pictureFrom, part.pictureTo, (at - part.from) / (part.to - part.from));
    };
    kept.Add(first, last, picture(first), picture(last));
  }
  parts = kept;
}

Color32 Mix(Color32 a, Color32 b, float t) {
  // The added half rounds to the nearest value, where the cast alone would round down.
  auto mix = [t](uint8_t from, uint8_t to) { return uint8_t(Lerp(float(from), float(to), t) + 0.5f); };
  return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
}

bool IsPlain(const Corners& c) {
  return c.lowerLeft == c.upperLeft && c.lowerLeft == c.upperRight && c.lowerLeft == c.lowerRight;
}

Color32 ColorAt(const Corners& c, Vec2 place) {
  if (IsPlain(c)) return c.lowerLeft;
  return Mix(Mix(c.lowerLeft, c.lowerRight, place.x), Mix(c.upperLeft, c.upperRight, place.x), place.y);
}

void DrawGrid(Painter& painter, const Picture& picture, const Rect& rect, const PictureStyle& style,
              const Parts& columns, const Parts& rows) {
  Vertex* vertex = painter.Quads(picture.texture, columns.count * rows.count);
  const bool isPlain = IsPlain(style.color);
  auto add = [&](float x, float y, float pictureX, float pictureY) {
    // The gradient is measured over the whole rectangle, so it stays in place when a fill cuts the
    // picture.
    Color32 tint = isPlain ? style.color.lowerLeft : ColorAt(style.color, {x, y});
    *vertex++ = {rect.At({x, y}), picture.uv.At({pictureX, pictureY}), tint, style.dark};
  };
  for (const Part& row : rows) {
    for (const Part& column : columns) {
      // Lower left, upper left, upper right, lower right: Quads splits the quad along the first
      // and third, and ClipToRectangle in the renderer expects this order.
      add(column.from, row.from, column.pictureFrom, row.pictureFrom);
      add(column.from, row.to, column.pictureFrom, row.pictureTo);
      add(column.to, row.to, column.pictureTo, row.pictureTo);
      add(column.to, row.from, column.pictureTo, row.pictureFrom);
    }
  }
}

// Where a ray from the middle of the unit square leaves it.
Vec2 OnEdge(float degrees) {
  Vec2 ray{std::cos(ToRadians(degrees)), std::sin(ToRadians(degrees))};
  // Stretches the ray until its longer side is 0.5: 90 degrees gives (0.5, 1), and 45 degrees the
  // corner (1, 1).
  return Vec2{0.5f, 0.5f} + ray * (0.5f / std::max(std::abs(ray.x), std::abs(ray.y)));
}

void DrawRoundFill(Painter& painter, const Picture& picture, const Rect& rect, const PictureStyle& style) {
  constexpr float start = 90;
  float end = start + 360 * std::min(style.fill, 1.0f);  // the other way, to be seen in a mirror
  std::array<Vec2, 8> points{Vec2{0.5f, 0.5f}, OnEdge(start)};
  int count = 2;
  // Adds the square's corners that the fill has passed. A fill of 0.3 ends at 198 degrees, so 135
  // is added and 225 is not. A full one passes four, which makes 7 points with the middle, the
  // start and the end.
  for (float corner = std::floor((start + 45) / 90) * 90 + 45; corner < end && count < 7; corner += 90) {
    points[count++] = OnEdge(corner);
  }
  points[count++] = OnEdge(end);

  static constexpr uint16_t fan[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6, 0, 6, 7};
  // Each point after the second adds a triangle, so 7 points need 15 indices.
  Vertex* vertices = painter.Triangles(picture.texture, count, std::span(fan).first(3 * (count - 2)));
  for (int i = 0; i < count; i++) {
    // The points were made counter-clockwise; this reflection makes the fill run clockwise. The
    // style's mirroring below turns just the picture, not the way of the fill.
    Vec2 place{1 - points[i].x, points[i].y};
    Vec2 inPicture{style.mirrorX ? 1 - place.x : place.x, style.mirrorY ? 1 - place.y : place.y};
    vertices[i] = {rect.At(place), picture.uv.At(inPicture), ColorAt(style.color, place), style.dark};
  }
}

}  // namespace

void DrawPicture(Painter& painter, const Picture& picture, const Rect& rect, const PictureStyle& style) {
  // Written as a negation so that a fill that is not a number is refused too. An empty rectangle
  // has to stop here, since Stretched and Tiled divide by its length.
  if (!(style.fill > 0) || rect.width == 0 || rect.height == 0) return;
  // This and `isAcross` below rely on the order of FillWay: the two ways across come first,
  // Clockwise last.
  if (style.fillWay >= FillWay::Clockwise) return DrawRoundFill(painter, picture, rect, style);
  auto divide = style.isTiled ? Tiled : Stretched;
  const Borders& border = picture.stretch;
  Parts columns = divide({std::abs(rect.width), picture.size.x, border.left, border.right, style.scroll.x});
  Parts rows = divide({std::abs(rect.height), picture.size.y, border.bottom, border.top, style.scroll.y});
  // Mirrored before it is cut, so that FromLeft starts at the rectangle's left side whichever way
  // the picture faces.
  if (style.mirrorX) Mirror(columns);
  if (style.mirrorY) Mirror(rows);
  if (style.fill < 1) {
    bool isAcross = style.fillWay <= FillWay::FromRight;
    bool fromEnd = style.fillWay == FillWay::FromRight || style.fillWay == FillWay::FromTop;
    // A fill of 0.3 from the right keeps 0.7 to 1.
    Cut(isAcross ? columns : rows, fromEnd ? 1 - style.fill : 0, fromEnd ? 1 : style.fill);
  }
  DrawGrid(painter, picture, rect, style, columns, rows);
}

void DrawRectangle(Painter& painter, const Rect& rect, const Corners& color) {
  // The defaults of Picture are what is needed: texture 0 is white, and there are no borders. The
  // result is one quad, the form in which a mask can do without the stencil.
  static const Picture white;
  DrawPicture(painter, white, rect, {.color = color});
}

void DrawArc(Painter& painter, Vec2 center, float innerRadius, float outerRadius, float start, float sweep,
             Color32 inner, Color32 outer) {
  float pixel = painter.PixelSize(), turn = std::min(std::abs(sweep), 360.0f);
  if (!(outerRadius > innerRadius) || !(turn > 0)) return;
  // All edges fade out over one pixel, but a disc has no inner one, and a whole ring none where it starts and ends.
  auto faded = [](Color32 c) { return Color32{c.r, c.g, c.b, 0}; };
  // With a pixel of 1, radii of 20 and 30 give rings at 19.5, 20.5, 29.5 and 30.5, the first and
  // last transparent. The bands between them are the inner fade, the body and the outer fade.
  const std::pair<float, Color32> rings[] = {{std::max(innerRadius - pixel / 2, 0.0f), faded(inner)},
                                             {innerRadius > 0 ? innerRadius + pixel / 2 : 0, inner},
                                             {outerRadius - pixel / 2, outer},
                                             {outerRadius + pixel / 2, faded(outer)}};
  // Band i lies between rings i and i + 1. The inner fade is left out for a disc, and either fade
  // where its colour is transparent anyway.
  const int innermost = innerRadius > 0 && inner.a > 0 ? 0 : 1, outermost = outer.a > 0 ? 3 : 2;
  // So many that no straight piece strays further than a quarter of a pixel.
  const float around = std::clamp(4.5f * std::sqrt(outerRadius / pixel), 12.0f, 120.0f);
  int steps = int(std::ceil(around * turn / 360));
  // An open arc gets one more spoke beyond each end, transparent, for the fade there. Steps 0 and
  // `steps` move inwards by `edge`, half a pixel at the outer radius, so the fade is centred on
  // the true end.
  int first = turn < 360 ? -1 : 0, last = turn < 360 ? steps + 1 : steps;
  float edge = turn < 360 ? ToDegrees(pixel / outerRadius) / 2 : 0;

  // The loops below write exactly this many quads: 12 steps of an open arc with both fades make 14
  // * 3 = 42.
  Vertex* vertex = painter.Quads(0, (last - first) * (outermost - innermost));
  auto spoke = [&](int step) {
    bool isEdge = step < 0 || step > steps;
    float angle = step < 0 ? -edge : step > steps ? turn + edge : Lerp(edge, turn - edge, float(step) / steps);
    Vec2 ray = Matrix::Placed({}, start + (sweep < 0 ? -angle : angle)).right;
    std::array<Vertex, 4> corners;
    for (int i = 0; i < 4; i++) {
      auto [radius, color] = rings[i];
      corners[i] = {center + ray * radius, {}, isEdge ? faded(color) : color};
    }
    return corners;
  };
  auto to = spoke(first);
  for (int step = first; step < last; step++) {
    // The spoke just reached becomes the start of the next piece, so each is worked out once and
    // neighbours meet without a gap.
    auto from = std::exchange(to, spoke(step + 1));
    for (int i = innermost; i < outermost; i++) {
      for (const Vertex& corner : {from[i], from[i + 1], to[i + 1], to[i]}) *vertex++ = corner;
    }
  }
}
