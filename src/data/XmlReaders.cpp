#include "data/XmlReaders.h"

Color GetChildColor(const TXMLElement& element, StringKey key, Color otherwise) {
  const std::string* text = XmlReaders::ChildText(element, key);
  if (!text) return otherwise;
  std::vector<float> parts;
  for (auto part : *text | std::views::split(',')) {
    parts.push_back(float(Utility::Parse<int>(std::string_view(part.begin(), part.end())) & 255) / 255);
  }
  if (parts.size() < 4) throw std::invalid_argument("\"" + *text + "\" is no colour");
  return {parts[0], parts[1], parts[2], parts[3]};
}
