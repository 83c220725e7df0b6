/*
 * Turns layer names in text into numbers and bit masks, through one table that has to be named
 * before the first text is read.
 */
#include "engine/physics/PhysicsLayers.h"

namespace {
const EnumTable* layerNames = nullptr;
}

// Only the address is kept, so the table must outlive every later reading.
void NamePhysicsLayers(const EnumTable& names) { layerNames = &names; }

bool ReadText(std::string_view text, PhysicsLayer& layer) {
  auto number = layerNames ? layerNames->Value(text) : std::nullopt;
  if (number) layer.number = int(*number);
  return number.has_value();
}

bool ReadText(std::string_view text, PhysicsLayers& layers) {
  uint32_t bits = 0;
  while (!text.empty()) {
    size_t end = std::min(text.find(' '), text.size());
    PhysicsLayer layer;
    if (!ReadText(text.substr(0, end), layer)) return false;
    bits |= 1u << layer.number;
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  layers.bits = bits;
  return true;
}
