#pragma once
#include "engine/object/Layout.h"

// The least height of a list while the phone lies on its side: what stands around it scrolls rather than cover it.
class ListRoom : public LayoutPart {
 public:
  Node::Wish WishHeight(float width) override;
};
