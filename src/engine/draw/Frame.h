#pragma once
// What a renderer hands to the graphics driver, once a frame.
#include <array>
#include <cstdint>
#include <vector>

#include "engine/base/Color.h"
#include "engine/draw/Picture.h"

// Textures of one size that are made together lie in a stack, whose layers cost no further calls.
constexpr uint32_t StackOf(TextureId texture) { return texture >> 8; }
constexpr TextureId FirstOf(uint32_t stack) { return stack << 8; }
constexpr uint32_t LayerOf(TextureId texture) { return texture & 255; }
constexpr int maxStacks = 4;  // that one call can use

struct PlacedVertex {
  Vec2 at;  // pixels from the lower left corner
  Vec2 uv;
  Color32 color, dark;  // premultiplied; added light has an alpha of 0; dark.a is how grey the result is
  uint8_t slot, layer;  // which of the call's stacks
  uint8_t unused[2];
};

// Where something is visible: inside `rect` (in pixels) and where the stencil's `tested` bits are as `expected`.
struct Clip {
  Rect rect;
  uint8_t tested = 0, expected = 0;
};

struct DrawCall {
  uint32_t firstIndex = 0, indexCount = 0;
  std::array<uint32_t, maxStacks> stacks{};
  int stackCount = 0;
  Clip clip;
  uint8_t written = 0;  // the shape of a mask: sets this bit of the stencil in place of drawing ...
  bool erases = false;  // ... or clears it
};

struct Frame {
  Vec2 size;  // pixels
  Color background;
  std::vector<PlacedVertex> vertices;
  std::vector<uint32_t> indices;  // three a triangle
  std::vector<DrawCall> calls;
};
