#pragma once
#include "items/received/ReceivedScreen.h"
#include "ui/lists/UITableView.h"

// Received items in lines of about equal length. It is as large as they need, and scrolls beyond
// `mostHeight`. On its side a phone has width in place of height.
class ReceivedGrid : public Component {
  FIELDS(Component, table, mostWidth, mostHeight, mostOnItsSide, isList)
 public:
  void Show(ReceivedItems items, float cellWidth, float gap = 0);
  bool HasMoreBelow() const;
  float SpareHeight() const { return mostHeight - table->node->Height(); }

 private:
  Ref<UITableView> table;
  float mostWidth = 800, mostHeight = 900;
  Vec2 mostOnItsSide{800, 640};
  bool isList = false;  // shows how near the player is to the next level of each, in place of names

  bool scrolls = false;
};
