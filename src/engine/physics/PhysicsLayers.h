#pragma once
// The game names the 32 layers of its physics once; files use the names.
#include "engine/base/Enum.h"

struct PhysicsLayer {
  int number = 0;
};
struct PhysicsLayers {
  uint32_t bits = 0;
};

void NamePhysicsLayers(const EnumTable& names);
bool ReadText(std::string_view text, PhysicsLayer& layer);
bool ReadText(std::string_view text, PhysicsLayers& layers);  // "Wall Default"
