#pragma once
// Draws pictures and plain shapes, in the units of the object that the painter has begun.
#include "engine/base/Enum.h"
#include "engine/draw/Painter.h"

// One colour, or a gradient.
struct Corners {
  Color32 lowerLeft, upperLeft, upperRight, lowerRight;

  constexpr Corners(Color32 all = {}) : Corners(all, all) {}
  constexpr Corners(Color all) : Corners(Color32(all)) {}
  constexpr Corners(Color32 top, Color32 bottom) : Corners(bottom, top, top, bottom) {}
  constexpr Corners(Color32 lowerLeft, Color32 upperLeft, Color32 upperRight, Color32 lowerRight)
      : lowerLeft(lowerLeft), upperLeft(upperLeft), upperRight(upperRight), lowerRight(lowerRight) {}
};

ENUM(FillWay, FromLeft, FromRight, FromBottom, FromTop, Clockwise)

struct PictureStyle {
  Corners color;
  Color32 dark{0, 0, 0, 0};  // as in Vertex
  bool mirrorX = false, mirrorY = false;
  // Repeats the picture in its own size from the lower left corner on, moved by `scroll` pictures.
  bool isTiled = false;
  Vec2 scroll;
  // How much of it is seen, from 0 to 1. Clockwise it begins at the top and does not keep the picture's borders.
  float fill = 1;
  FillWay fillWay = FillWay::FromLeft;
};

// Fills the rectangle. The picture's borders keep their size and shrink together where there is no room for them.
void DrawPicture(Painter& painter, const Picture& picture, const Rect& rect, const PictureStyle& style = {});

void DrawRectangle(Painter& painter, const Rect& rect, const Corners& color);

// A part of a ring, or of a disc when `innerRadius` is 0, with smooth edges. Angles run counter-clockwise from the
// right; a negative `sweep` turns back. The colour may change from the inner edge to the outer one.
void DrawArc(Painter& painter, Vec2 center, float innerRadius, float outerRadius, float start, float sweep,
             Color32 inner, Color32 outer);
