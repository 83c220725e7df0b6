#pragma once
#include "engine/controls/ScrollRectEx.h"
#include "engine/elements/Rows.h"

// Moves a Column that `scrolls`, on the same node, while its children find no room. `content` is an empty floating
// child, which stands for them.
class ColumnScroll : public ScrollRectEx {
  FIELDS(ScrollRectEx)
 public:
  void Created() override;
  void Follow() override;
  bool TakesDrag(const Touch& touch, bool isLeftOver) override {
    return IsTight() && ScrollRectEx::TakesDrag(touch, isLeftOver);
  }
  bool OnWheel(Vec2 steps) override { return IsTight() && ScrollRectEx::OnWheel(steps); }

 protected:
  bool GoesOnForOthers() const override { return IsTight(); }

 private:
  bool IsTight() const { return column->Missing() > 0; }
  void ContentMoved() override;

  Column* column = nullptr;
};
