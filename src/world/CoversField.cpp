#include "world/CoversField.h"

REGISTER(CoversField)

std::vector<Rect> CoversField::Areas() {
  std::vector<Rect> areas;
  for (const CoversField* part : shown) {
    if (part->node->opacity > 0) areas.push_back(part->node->GlobalRect());
  }
  return areas;
}
