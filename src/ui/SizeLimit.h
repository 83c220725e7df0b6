#pragma once
#include "engine/object/Layout.h"

// As large as the one thing that it holds, up to a limit. A text then finds its lines; what is too high can be moved by
// a ScrollRectEx on the same node:
//   <Mask name="Words" SizeLimit.height="600" ScrollRectEx.content="Words/Label"> <Label wrap="true"/> </Mask>
class SizeLimit : public LayoutPart {
  FIELDS(LayoutPart, width, height)
 public:
  float width = 1e6f, height = 1e6f;  // code that changes them calls node->LayoutChanged() afterwards

  Node::Wish WishWidth() override;
  Node::Wish WishHeight(float width) override;
  bool Arranges() const override { return true; }
  void Arrange() override;

 private:
  Node* Held() const;
};
