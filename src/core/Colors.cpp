#include "core/Colors.h"

#include <fmt/format.h>

#include <stdexcept>

#include "core/Encoding.h"

Color NamedColor(std::string_view name) {
  Color color;
  Color::Parse(name, color);
  return color;
}

Color Utility::ColorFrom(uint32_t argb) {
  auto part = [&](int shift) { return float(argb >> shift & 0xFF) / 255; };
  return {part(16), part(8), part(0), argb == 0 ? 1 : part(24)};
}

uint32_t Utility::ToColor(Color32 c) { return uint32_t(c.a) << 24 | c.r << 16 | c.g << 8 | c.b; }

std::string Utility::ToHex(Color32 c) { return fmt::format("{}{:02X}", ToHexEx(c), c.a); }
std::string Utility::ToHexEx(Color32 c) { return fmt::format("{:02X}{:02X}{:02X}", c.r, c.g, c.b); }

Color Utility::HexToColor(std::string hex) {
  std::erase(hex, '#');
  const std::string bytes = ConvertHexStringToByteArray(hex.substr(0, hex.size() > 6 ? 8 : 6));
  if (bytes.size() < 3) throw std::invalid_argument("\"" + hex + "\" is no colour");
  auto part = [&](size_t at) { return float(uint8_t(bytes[at])) / 255; };
  return {part(0), part(1), part(2), bytes.size() > 3 ? part(3) : 1};
}
