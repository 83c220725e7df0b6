#include "core/offered/LegacyIDs.h"

#include "core/Collections.h"

std::string LegacyStat::FromInt(int stat) {
  constexpr const char* names[] = {"attack", "defense", "magicAttack", "magicDefense", "agility", "lucky", "hp", "mp"};
  if (auto* name = Utility::TryGet(names, stat)) return *name;
  return stat >= CUSTOM_1 && stat <= CUSTOM_32 ? "custom" + std::to_string(stat - CUSTOM_1 + 1) : "";
}

int LegacyStat::FromString(std::string_view name) {
  for (int stat = 0; stat < COUNT && !name.empty(); stat++) {
    if (FromInt(stat) == name) return stat;
  }
  return -1;
}

Color32 Constants::GetGradeColor(int grade) {
  constexpr Color32 colors[] = {{255, 255, 255, 125}, {255, 255, 137, 150}, {255, 255, 160, 170},
                                {114, 208, 255, 190}, {255, 114, 234, 228}, {255, 114, 234, 228}};
  const Color32* color = Utility::TryGet(colors, grade);
  return color ? *color : Color32();
}
