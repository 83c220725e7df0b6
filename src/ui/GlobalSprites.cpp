#include "ui/GlobalSprites.h"

#include "core/Collections.h"

REGISTER(GlobalSprites)

GlobalSprites::Sprite GlobalSprites::OfGrade(const std::vector<Sprite>& all, int grade) {
  return Utility::GetSafe(all, grade == 0 ? 0 : grade - 1);
}
