#pragma once
// Pictures in memory: what files are decoded to and what atlases and textures are made from.
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/base/Color.h"

struct Pixels {
  int width = 0, height = 0;
  std::vector<Color32> data;  // premultiplied, row by row from the top

  Pixels() = default;
  Pixels(int width, int height, Color32 fill = {0, 0, 0, 0})
      : width(width), height(height), data(size_t(width) * height, fill) {}

  bool Empty() const { return data.empty(); }
  Color32* Row(int y) { return data.data() + size_t(y) * width; }
  const Color32* Row(int y) const { return data.data() + size_t(y) * width; }
};

// a * b for fractions that are kept as 0 to 255.
constexpr uint8_t Times(uint32_t a, uint32_t b) { return uint8_t((a * b + 128) * 257 >> 16); }
constexpr Color32 Premultiplied(Color32 c, uint8_t alpha) {
  return {Times(c.r, alpha), Times(c.g, alpha), Times(c.b, alpha), alpha};
}

// A whole PNG, JPEG, GIF or BMP file; empty when it is damaged or larger than any texture may be.
Pixels DecodePicture(std::span<const uint8_t> file);
// Writes a PNG file; false (and a line in the log) when that failed.
bool SavePng(const Pixels& pixels, const std::string& path);
