#pragma once
#include <cstdint>
#include <string_view>

#include "engine/base/Math.h"

// Four bytes, as vertices carry them.
struct Color32 {
  uint8_t r = 255, g = 255, b = 255, a = 255;
  constexpr bool operator==(const Color32&) const = default;
};

// Straight (not premultiplied) components from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  constexpr bool operator==(const Color&) const = default;
  constexpr Color operator*(const Color& c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
  constexpr Color operator+(const Color& c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
  constexpr Color operator-(const Color& c) const { return {r - c.r, g - c.g, b - c.b, a - c.a}; }
  constexpr Color operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  constexpr operator Color32() const { return {Byte(r), Byte(g), Byte(b), Byte(a)}; }

  // "#RGB", "#RRGGBB", "#RRGGBBAA" or a name of the palette ("gold", "paperLit", "red" ...); false for anything else.
  static bool Parse(std::string_view text, Color& color);

 private:
  static constexpr uint8_t Byte(float f) { return uint8_t(Clamp01(f) * 255 + 0.5f); }
};
