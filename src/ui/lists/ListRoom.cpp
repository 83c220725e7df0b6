#include "engine/controls/ScrollRectEx.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/object/Layout.h"

// Whatever has a height of its own gives the list its room.
static bool StandsInWhatScrolls(const Node& list) {
  if (list.LayoutShare().grow.y == 0) return false;
  for (const Node* above = list.Parent(); above && above->WantedSize().y == Auto; above = above->Parent()) {
    if (const auto* column = above->Get<Column>(); column && column->scrolls) return true;
  }
  return false;
}

// The least height of a list while the phone lies on its side: what stands around it scrolls rather than cover it.
class ListRoom : public LayoutPart {
 public:
  Node::Wish WishHeight(float width) override {
    constexpr float least = 240;
    const auto* list = node->Get<ScrollRectEx>();
    const bool isTight = LiesOnItsSide() && list && list->vertical && StandsInWhatScrolls(*node);
    return isTight ? Node::Wish{least, least, 0} : Node::Wish{};
  }
};
REGISTER(ListRoom)
