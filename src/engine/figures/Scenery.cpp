/*
 * Fills a node with clones of its own children, set at the places that Places yields, and draws
 * four fading strips along the edges of what the field shows.
 */
#include "engine/figures/Scenery.h"

#include "engine/draw/Shapes.h"
#include "engine/stage/Stage.h"

REGISTER(Strew)
REGISTER(FieldEdges)

void Strew::Created() {
  // The kinds are listed before the cloning, because the clones become children of the same node
  // and must be neither repeated nor destroyed below.
  std::vector<Ref<Node>> kinds = node->ChildrenNow();
  if (kinds.empty()) return;
  size_t count = 0;
  for (const Place& place : Places()) {
    // The kinds take turns: with three of them, the fourth place gets the first one again.
    Node* one = kinds[count++ % kinds.size()]->Clone(node, false);
    one->SetPosition(place.position);
    one->SetRotation(place.turn);
    one->SetScale(place.scale);
    one->SetActive(true);  // only now, so that walls stand where they are seen
  }
  for (Ref<Node> kind : kinds) kind->Destroy();
}

Rect FieldEdges::Bounds() const {
  const Vec2 half{fieldView.halfHeight * TheScreen().size.x / TheScreen().size.y, fieldView.halfHeight};
  return Rect::Between(fieldView.center - half, fieldView.center + half);
}

// Strips are given in shares of the view, so they keep their proportions on any screen.
void FieldEdges::Draw(Painter& painter) {
  constexpr float topShare = 0.22f, bottomShare = 0.34f, sideShare = 0.18f;
  Rect view = Bounds();
  Color32 none = color.WithAlpha(0);
  auto shade = [&](Rect share, const Corners& colors) {
    DrawRectangle(painter,
                  {view.x + share.x * view.width, view.y + share.y * view.height, share.width * view.width,
                   share.height * view.height},
                  colors);
  };
  Color32 left = color.WithAlpha(sides);
  shade({0, 1 - topShare, 1, topShare}, {color.WithAlpha(top), none});
  shade({0, 0, 1, bottomShare}, {none, color.WithAlpha(bottom)});
  shade({0, 0, sideShare, 1}, {left, left, none, none});
  shade({1 - sideShare, 0, sideShare, 1}, {none, none, left, left});
}
