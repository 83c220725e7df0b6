#pragma once
#include "engine/object/Layout.h"

// On a banner: it is as high as its picture, however wide it is.
class BannerShape : public LayoutPart {
  FIELDS(LayoutPart)
 public:
  Vec2 picture{860, 240};  // until it has come

  Node::Wish WishHeight(float width) override;
};
