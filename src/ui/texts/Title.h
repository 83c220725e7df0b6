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
// Puts the title into `traTitle`, in the place of what was there; hides that node, and gives false, when there is none.
// It stands at `pivot` of the node: {0, 0.5f} is left.
bool SetTitleUI(int titleID, Node& traTitle, Vec2 pivot = {0.5f, 0.5f});
}  // namespace Utility
