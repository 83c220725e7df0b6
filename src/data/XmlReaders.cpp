/*
 * Reads vectors, paddings and colors written as four numbers between commas, from a child's text
 * or an attribute. Each falls back to `otherwise` when there is no text, while a text with fewer
 * than four numbers throws.
 */
#include "data/XmlReaders.h"

#include "core/Letters.h"

// Throws when there are fewer.
template <class Number>
static std::array<Number, 4> ReadFour(std::string_view text) {
  std::vector<Number> parts;
  for (auto part : text | std::views::split(','))
    parts.push_back(Utility::Parse<Number>(std::string_view(part.begin(), part.end())));
  // Numbers after the fourth are parsed too, but dropped.
  if (parts.size() < 4) throw std::invalid_argument("\"" + std::string(text) + "\" has no four numbers");
  return {parts[0], parts[1], parts[2], parts[3]};
}

// The text's order is left, right, top, bottom, not that of Borders: "1,2,3,4" gives right 2 and
// top 3.
static Borders ReadPadding(const std::string* text, Borders otherwise) {
  if (!text) return otherwise;
  auto [left, right, top, bottom] = ReadFour<int>(*text);
  return {.left = float(left), .top = float(top), .right = float(right), .bottom = float(bottom)};
}

std::array<float, 4> GetChildVector4(const TXMLElement& element, StringKey key, std::array<float, 4> otherwise) {
  const std::string* text = XmlReaders::ChildText(element, key);
  return text ? ReadFour<float>(*text) : otherwise;
}

Borders GetChildPadding(const TXMLElement& element, StringKey key, Borders otherwise) {
  return ReadPadding(XmlReaders::ChildText(element, key), otherwise);
}

Borders GetAttributePadding(const TXMLElement& element, StringKey key, Borders otherwise) {
  return ReadPadding(XmlReaders::Filled(element.GetAttribute(key)), otherwise);
}

Color GetChildColor(const TXMLElement& element, StringKey key, Color otherwise) {
  const std::string* text = XmlReaders::ChildText(element, key);
  if (!text) return otherwise;
  auto [red, green, blue, alpha] = ReadFour<int>(*text);
  // Only the low eight bits count: 255 gives 1, 256 gives 0.
  auto share = [](int part) { return float(part & 255) / 255; };
  return {share(red), share(green), share(blue), share(alpha)};
}
