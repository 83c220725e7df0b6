#pragma once
#include <functional>
#include <stdexcept>

#include "engine/object/Node.h"

// What fills the cells of a list. It takes the cell as its node, or as a component on that:
//   [](int row, Node& cell) { ... }
//   [](int row, Cell_Mail& cell) { ... }
template <class Item>
class FillCell {
 public:
  template <class Function>
  FillCell(Function function) {
    using Cell = SecondArgument<decltype(&Function::operator())>::Type;
    fill = [function = std::move(function)](Item item, Node& node) {
      Cell* cell = PartOf<Cell>(node);
      if (!cell) throw std::runtime_error("the cell " + node.name + " has no " + TypeNameOf<Cell>());
      function(item, *cell);
    };
  }
  void operator()(Item item, Node& cell) const { fill(item, cell); }

 private:
  template <class Operator>
  struct SecondArgument;
  template <class Function, class R, class A, class B>
  struct SecondArgument<R (Function::*)(A, B) const> {
    using Type = std::remove_reference_t<B>;
  };

  std::function<void(Item, Node&)> fill;
};
