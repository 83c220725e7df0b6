#pragma once
#include "engine/elements/Label.h"

// Tells that something waits: a number, or a dot for 0. Nothing below that.
class Badge : public Label {
  FIELDS(Label, count, plate, dot)
 public:
  const Picture *plate = nullptr, *dot = nullptr;

  int Count() const { return count; }
  void SetCount(int to);

  void Created() override;
  void Activated() override {}  // it stands on its own plate
  Node::Wish WishWidth() override;
  Node::Wish WishHeight(float width) override;
  void Draw(Painter& painter) override;

 private:
  int count = -1;
};
