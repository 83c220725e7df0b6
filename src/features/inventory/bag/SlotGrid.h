#pragma once
// A page of the bag as a grid whose cells can be dragged onto each other. The server keeps the layout: a drop is a
// request without an answer, and the player's record changes along with it.
#include "engine/controls/DragDrop.h"
#include "items/cells/Cell_Item.h"
#include "ui/lists/UITableView.h"

class SlotGrid : public Component {
  FIELDS(Component, page, table, dragDropParent)
 public:
  bool canDrag = true;
  Event<Cell_Item&> filled;      // for its marks; the cell may be empty
  Event<const ItemPtr&> tapped;  // never null

  void Refresh();
  void Sort();
  std::string SpaceText() const;

  void Created() override;

 private:
  int page = 1;  // see InventoryType
  Ref<UITableView> table;
  Maybe<DragDropParent> dragDropParent;
};
