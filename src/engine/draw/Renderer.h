#pragma once
// Draws frames: collects them as a Painter, places everything in pixels and keeps the textures.
#include <array>
#include <cstdint>
#include <vector>

#include "engine/draw/Painter.h"

enum class TextureKind {
  Color,  // 4 bytes a pixel, premultiplied; stays smooth when it is drawn smaller
  Grey,   // 1 byte a pixel: how much of it is covered, as for glyphs
};

class Renderer : public Painter {
 public:
  // Rows run from the top, coordinates of textures from the lower left corner (0, 0) to the upper right (1, 1).
  // Without pixels the texture starts transparent.
  virtual TextureId MakeTexture(TextureKind kind, int width, int height, const void* pixels = nullptr) = 0;
  // Changes a part whose upper left corner is at x, y, counted from the upper left one.
  // What this frame has drawn before shows the new pixels too.
  virtual void UpdateTexture(TextureId texture, int x, int y, int width, int height, const void* pixels) = 0;
  virtual void FreeTexture(TextureId texture) = 0;
};

// The open window's renderer; without a window one that draws nothing.
Renderer& ActiveRenderer();
