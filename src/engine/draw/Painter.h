#pragma once
#include <cstdint>
#include <span>

#include "engine/base/Color.h"
#include "engine/base/Guard.h"
#include "engine/base/Math.h"
#include "engine/draw/Picture.h"

struct Vertex {
  Vec2 at;  // in the units of the drawing object
  Vec2 uv;
  Color32 color;             // straight alpha; multiplies the picture
  Color32 dark{0, 0, 0, 0};  // rgb colours the picture's dark texels; a is how grey the result is
};

// Collects what one frame draws and hands it to the graphics driver in as few calls as possible.
// Drawing objects write straight into its buffers, in their own units: placing, opacity and premultiplying are
// applied when the next object begins.
class Painter {
 public:
  virtual ~Painter() = default;

  // Everything up to the next Begin is placed by `matrix` and faded by `opacity`.
  virtual void Begin(const Matrix& matrix, float opacity) = 0;
  // Room for 4 vertices a quad, in the order lower left, upper left, upper right, lower right.
  // Valid until the next call of this painter.
  virtual Vertex* Quads(TextureId texture, int count) = 0;
  // Room for `vertexCount` vertices, joined to triangles by `indices` (counted from the first of them).
  virtual Vertex* Triangles(TextureId texture, int vertexCount, std::span<const uint16_t> indices) = 0;
  // What is drawn until the next Begin is added to what is below it, as light is.
  virtual void AddLight() = 0;
  // What is drawn until the next Begin has lost this much of its colour.
  virtual void TakeColor(float amount) {}

  // From the units of the object that has begun to the screen's pixels: sharp edges align to them.
  virtual Matrix ToPixels() const { return {}; }
  // The size of a pixel in those units: how wide a smooth edge is.
  float PixelSize() const { return Ratio(1.0f, std::sqrt(std::abs(ToPixels().Determinant()))); }

  // Masks nest. Between PushMask and MaskReady the shape is drawn; afterwards only what lies inside it is visible
  // (outside it, when inverted) until PopMask.
  virtual void PushMask(bool inverted) = 0;
  virtual void MaskReady() = 0;
  virtual void PopMask() = 0;
};
