#include "ui/SizeLimit.h"

#include <algorithm>

REGISTER(SizeLimit)

Node* SizeLimit::Held() const {
  std::vector<Node*> children;
  Layout::Arranged(*node, children);
  return children.empty() ? nullptr : children[0];
}

Node::Wish SizeLimit::WishWidth() {
  Node* held = Held();
  return {0, held ? std::min(held->WishedWidth().preferred, width) : 0};
}

Node::Wish SizeLimit::WishHeight(float forWidth) {
  Node* held = Held();
  return {0, held ? std::min(held->WishedHeight(forWidth).preferred, height) : 0};
}

void SizeLimit::Arrange() {
  Node* held = Held();
  if (!held) return;
  Rect area = node->LaidRect();
  float wished = std::max(held->WishedHeight(area.width).preferred, area.height);
  held->PlaceIn({area.x, area.Max().y - wished, area.width, wished});
}
