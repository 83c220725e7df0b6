#include "engine/input/SeenFirst.h"

#include "engine/frame/Time.h"
#include "engine/object/ComponentType.h"

REGISTER(SeenFirst)

void SeenFirst::Activated() { shownAt = Time().real; }

bool SeenFirst::HasJustCome() const {
  constexpr double toSee = 1.2;  // seconds
  return Time().real < shownAt + toSee;
}
