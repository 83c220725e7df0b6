#pragma once
// A title that a player wears. Each title's item names a template with this class, which says how it looks.
#include "engine/elements/Label.h"

struct ResourceItem;

class Title : public Component {
  FIELDS(Component, txtWords)
 public:
  Maybe<Label> txtWords;

  void Initialize(const ResourceItem& title);
};

namespace Utility {
// Adds the title to `traTitle`, which whoever calls it has cleared before; without one that node is hidden.
void SetTitleUI(int titleID, Node& traTitle, Vec2 pivot = {0.5f, 0.5f});
}  // namespace Utility
