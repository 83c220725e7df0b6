#pragma once
// How nodes get their sizes. A size is asked from above and wished from below: parents that arrange their children
// (rows, columns, grids) share out their room by what the children wish; all others are placed by their anchors.
#include "engine/object/Node.h"

// A component that wishes a size for its node (a text, a picture), or arranges its children (a row).
class LayoutPart : public Component {
 public:
  virtual Node::Wish WishWidth() { return {}; }
  virtual Node::Wish WishHeight(float width) { return {}; }
  // False for an empty part for which rows and columns leave no room.
  virtual bool TakesRoom() const { return true; }

  // True for a part that gives each of Layout::Arranged(node) its place with PlaceIn.
  virtual bool Arranges() const { return false; }
  virtual void Arrange() {}

  LayoutPart* AsLayoutPart() final { return this; }
};

class Layout {
 public:
  // The children that take part: active, alive, not ignored, and not empty where that leaves no room.
  static void Arranged(const Node& node, std::vector<Node*>& children);
  // Lays out everything below `root` that is stale and active; false when there was nothing to do.
  static bool BringUpToDate(Node& root);
  // Only what decides the size of this node.
  static void BringSizeUpToDate(Node& node);
  // Resized of all whose size changed since.
  static void TellResized();

 private:
  friend class Node;
  static LayoutPart* Arranger(const Node& node);
  static bool IsArranged(const Node& node);
  static void PlaceByAnchors(Node& node);
  static void Refresh(Node& node, bool withInactive);
};
