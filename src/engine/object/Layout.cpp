/*
 * Gives nodes their sizes and spots, redoing only what was marked. LayoutChanged marks nodes stale
 * and leaves a trail of `staleBelow` above them, which Refresh follows down, placing children
 * through the parent's arranging part or by their anchors. Wishes come from the parts of a node,
 * are merged by Combined and stay cached until MarkStale. Place queues the components that listen
 * for a new size, and TellResized calls them later.
 */
#include "engine/object/Layout.h"

#include "engine/base/Guard.h"

namespace {

std::vector<Ref<Component>> resized;

}  // namespace

LayoutPart* Layout::Arranger(const Node& node) {
  for (LayoutPart* part : node.layoutParts) {
    if (part->Arranges() && part->IsEnabled()) return part;
  }
  return nullptr;
}

void Layout::Arranged(const Node& node, std::vector<Node*>& children) {
  children.clear();
  for (Node* child : node.children) {
    if (!child->activeSelf || child->share.ignored) continue;
    // A node without layout parts takes part; a single part that takes no room drops the child.
    if (std::ranges::all_of(child->layoutParts, &LayoutPart::TakesRoom)) children.push_back(child);
  }
}

// True when the parent decides about the node's rectangle.
bool Layout::IsArranged(const Node& node) {
  return node.parent && node.activeSelf && !node.share.ignored && Arranger(*node.parent);
}

// A stale node is placed again and places its children again. That reaches up as long as the wishes of what changed
// take part in the places above.
void Node::LayoutChanged() {
  Node* node = this;
  node->MarkStale();
  // An arranged child's wish may change its siblings' places and the parent's own wish, so each
  // level is marked up to the first node that nothing arranges.
  while (Layout::IsArranged(*node)) {
    node = node->parent;
    node->MarkStale();
  }
  // Ends at the first node already marked, relying on the trail that an earlier call left above
  // it.
  for (Node* above = node->parent; above && !above->staleBelow; above = above->parent) above->staleBelow = true;
}

void Node::MarkStale() {
  layoutStale = true;
  knowsWidthWish = false;
  heightWishFor = -1;
}

void Layout::PlaceByAnchors(Node& node) {
  Vec2 room = node.parent ? node.parent->laidSize : Vec2{};
  Vec2 parentPivot = node.parent ? node.parent->pivot : Vec2{};
  auto span = [](float from, float to, float room, float size) {
    // Anchors 0 and 1 in a room of 200 with size -20 give 180; with equal anchors only the size
    // counts.
    return (to - from) * room + (size == Auto ? 0 : size);
  };
  Vec2 size;
  bool fitsWidth = node.size.x == Auto && node.anchorMin.x == node.anchorMax.x;
  bool fitsHeight = node.size.y == Auto && node.anchorMin.y == node.anchorMax.y;
  size.x = fitsWidth ? node.WishedWidth().preferred : span(node.anchorMin.x, node.anchorMax.x, room.x, node.size.x);
  // The width must be settled first, because the height wish depends on it, as with wrapped text.
  size.y =
      fitsHeight ? node.WishedHeight(size.x).preferred : span(node.anchorMin.y, node.anchorMax.y, room.y, node.size.y);
  // The pivot picks the point between the anchors: anchors 0 and 1 with pivot 0.5 give 0.5.
  Vec2 anchor = node.anchorMin + (node.anchorMax - node.anchorMin) * node.pivot;
  node.Place(size, (anchor - parentPivot) * room);
}

void Node::Place(Vec2 size, Vec2 spot) {
  laidSpot = spot;
  // A mere move leaves the children valid, as they are placed from this node's pivot. A new size
  // makes them stale.
  if (size == laidSize) return;
  laidSize = size;
  layoutStale = true;
  for (Component* component : components) {
    if (component->type->hearsResized) resized.push_back(component);
  }
}

void Node::PlaceIn(const Rect& rect) { Place(rect.Size(), rect.At(pivot)); }

void Layout::Refresh(Node& node, bool withInactive) {
  if (node.layoutStale) {
    node.layoutStale = false;
    if (LayoutPart* arranger = Arranger(node)) Guard(arranger->TypeName(), "Arrange", [&] { arranger->Arrange(); });
    for (Node* child : node.children) {
      if (!IsArranged(*child)) PlaceByAnchors(*child);
    }
  }
  node.staleBelow = false;
  // Place may just have made children stale by resizing them, so the walk goes on into those too.
  for (Node* child : node.children) {
    if (!child->layoutStale && !child->staleBelow) continue;
    if (!child->activeSelf && !withInactive) continue;  // it is marked again when it wakes
    if (child->layoutStale && !IsArranged(*child)) PlaceByAnchors(*child);
    Refresh(*child, withInactive);
  }
}

bool Layout::BringUpToDate(Node& root) {
  if (!root.layoutStale && !root.staleBelow) return false;
  if (root.layoutStale) PlaceByAnchors(root);
  Refresh(root, false);
  return true;
}

void Layout::BringSizeUpToDate(Node& node) {
  Node* highest = nullptr;
  // Climbs to the root past nodes that are up to date, since a stale one further up can still
  // change every size below it.
  for (Node* above = &node; above; above = above->parent) {
    if (above->layoutStale) highest = above;
  }
  if (!highest) return;
  if (!IsArranged(*highest)) PlaceByAnchors(*highest);
  // When the node itself is the highest stale one, its own size is settled now and its children
  // stay stale for a later pass.
  if (highest != &node) Refresh(*highest, true);
}

void Layout::TellResized() {
  for (Ref<Component> component : std::exchange(resized, {})) {
    if (component && component->IsActive()) Guard(component->TypeName(), "Resized", [&] { component->Resized(); });
  }
}

// What the parts wish together, bounded by what was set for this axis of the node.
template <class Ask>
Node::Wish Node::Combined(float size, float min, float grow, const Ask& ask) const {
  Wish wish;
  for (LayoutPart* part : layoutParts) {
    if (!part->IsEnabled()) continue;
    Wish one;
    Guard(part->TypeName(), "a wish", [&] { one = ask(*part); });
    wish = {std::max(wish.min, one.min), std::max(wish.preferred, one.preferred), std::max(wish.grow, one.grow)};
  }
  // With parts preferring 80 and 120 the wish is 120; a set size of 100 replaces that, and a
  // minimum of 110 then lifts both values to 110.
  if (size != Auto) wish.min = wish.preferred = size;
  wish.min = std::max(wish.min, min);
  return {wish.min, std::max(wish.preferred, wish.min), std::max(wish.grow, grow)};
}

Node::Wish Node::WishedWidth() {
  if (!knowsWidthWish) {
    widthWish = Combined(size.x, share.min.x, share.grow.x, [](LayoutPart& part) { return part.WishWidth(); });
    knowsWidthWish = true;
  }
  return widthWish;
}

Node::Wish Node::WishedHeight(float width) {
  // Only the latest width is remembered, so asking for 100 and 200 in turn computes the wish each
  // time.
  if (heightWishFor != width) {
    heightWish = Combined(size.y, share.min.y, share.grow.y, [=](LayoutPart& part) { return part.WishHeight(width); });
    heightWishFor = width;
  }
  return heightWish;
}
