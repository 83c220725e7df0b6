/*
 * Scales shot directions to length 1; those of almost no length become zero.
 */
#include "data/ResourceSkill.h"

#include "data/TableElement.h"

Vec3 ResourceSkill::Normalized(Vec3 direction) {
  auto [x, y, z] = direction;
  float length = std::sqrt(x * x + y * y + z * z);
  return length > 0.00001f ? Vec3{x / length, y / length, z / length} : Vec3{};
}
