#pragma once
// Cells that a player lifts and drops on each other. Nothing is moved here: the screen hears what was meant.
#include "engine/controls/ScrollRectEx.h"

class DragDropObject;
class DragDropFloatingObject;

// On the container that the cells share.
class DragDropParent final : public Component {
  FIELDS(Component, scroll, onSwapIndex)
 public:
  Maybe<ScrollRectEx> scroll;                   // moves on while the lifted cell is near its upper or lower edge
  Ref<DragDropFloatingObject> floatingObject;   // the copy that follows the finger
  Ref<DragDropObject> pointerEnterObject;       // where it would be dropped: the last cell that the finger came to
  static inline void (*anyLifted)() = nullptr;  // for the game's sound
  Event<int, int> onSwapIndex;                  // target, dragged

  Node* RectScroll() const { return scroll ? scroll->node : nullptr; }
  void OnBeginDrag(DragDropFloatingObject* copy) { floatingObject = copy; }
  void OnPointerEnter(DragDropObject* cell) { pointerEnterObject = cell; }
  void OnPointerExit(DragDropObject* cell) { pointerEnterObject = nullptr; }
  void OnEndDrag(DragDropFloatingObject* copy);  // drops it
};

// On each cell.
class DragDropObject final : public Component, public TouchHandler {
  FIELDS(Component, index, parent, dropOnly, dragThreshHold, onDrop)
 public:
  int index = 0;
  Maybe<DragDropParent> parent;  // else the nearest above
  bool dropOnly = false;
  float dragThreshHold = 0;  // seconds that the press must have lasted; an earlier drag scrolls the list
  Event<int> onDrop;         // the dragged index, on a cell that is dropOnly

  // With every T above it, from its parent on
  template <class T>
  void DoForParents(const std::function<void(T&)>& action) {
    for (Node* above = node->Parent(); above; above = above->Parent()) {
      for (Component* one : std::vector(above->Components().begin(), above->Components().end())) {
        if (auto* found = dynamic_cast<T*>(one)) action(*found);
      }
    }
  }

  void Activated() override;
  bool TakesDrag(const Touch& touch, bool isLeftOver) override;
  void OnBeginDrag(const Touch& touch) override;
};

class DragDropFloatingObject : public Component {
  FIELDS(Component)
 public:
  int index = 0;

  void Initialize(int dragged, DragDropParent* from, const Touch& touch);
  void Destroy() { node->Destroy(); }  // the whole copy
  void Update() override;
  void Deactivated() override { Destroy(); }  // else another finger would drop it when the list shows again

 private:
  void ScrollNearEdges(Vec2 finger);

  Ref<DragDropParent> parent;
  int finger = 0;
  Vec2 offset;  // from the copy to the finger
};
