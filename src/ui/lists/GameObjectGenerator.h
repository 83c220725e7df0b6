#pragma once
#include "ui/lists/FillCell.h"

// A short list: all cells exist, and stay for the next time. The layout of its content arranges them.
class GameObjectGenerator : public Component {
  FIELDS(Component, cellObject, content, cellObjects)
 public:
  Maybe<Node> cellObject;  // the template; default: the first child of the content
  Maybe<Node> content;     // default: the generator's own node

  // Without `isReset` the cells beyond `count` stay as they are.
  void Initialize(int count, const FillCell<int>& setCells, bool isReset = true);
  // One cell for each item: Initialize(rewards, [](const Reward& reward, Node& cell) { ... })
  template <class Items>
    requires requires(Items items) { items.begin(); }
  void Initialize(const Items& items, const FillCell<const typename Items::value_type&>& setCells) {
    auto item = items.begin();
    Initialize(int(items.size()), [&](int, Node& cell) { setCells(*item++, cell); });
  }

  void Created() override { SetUp(); }

 private:
  void SetUp();

  std::vector<Ref<Node>> cellObjects;
};
