#pragma once
// The rows of a table as groups of elements. The screen's file has the first one:
//
//   <rewards table="Rewards"><elementFormat elementRoot="Reward"/></rewards>
//
// The table makes its rows from it. FitElements shows as many as the table has room for before it is given anything.
#include "ui/lists/UITableView.h"
#include "ui/offered/UIElementContainer.h"

class IUITableElement {
 public:
  virtual ~IUITableElement() = default;
  virtual std::vector<UIElement*> GetElements() = 0;
  virtual Vec2 GetElementCellSize() const = 0;
  virtual UIElement& AddElement() = 0;
  virtual void FitElements() = 0;
};

template <class T>
class UITableElement : public IUITableElement {
 public:
  RECORD(table, elementFormat, container)
  Maybe<UITableViewEx> table;
  T elementFormat;
  UIElementContainer<T> container;

  std::vector<UIElement*> GetElements() override {
    std::vector<UIElement*> all;
    for (T& element : container.GetElements()) all.push_back(&element);
    return all;
  }
  Vec2 GetElementCellSize() const override {
    return elementFormat.elementRoot ? elementFormat.elementRoot->Size() : Vec2();
  }
  T& AddElement() override {
    container.elements.emplace_back();
    container.Refresh();
    LinkReference();
    return container.elements.back();
  }
  void LinkReference() {
    if (table) table->prefabs = {elementFormat.elementRoot};
  }

  void FitElements() override {
    if (!table) return;
    container.elements.resize(1);
    if (!elementFormat.elementRoot) return;
    container.elements[0] = elementFormat;
    constexpr Vec2 ways[] = {{0, -1}, {0, 1}, {1, 0}, {-1, 0}};  // by ListDirection
    const Vec2 way = ways[int(table->direction)], along{std::abs(way.x), std::abs(way.y)};
    const float view = Dot(table->node->Size(), along), step = Dot(GetElementCellSize() + table->gap, along);
    std::vector<float> places{float(table->paddingTop)};
    for (; places.back() < view && step > 0; places.push_back(places.back() + step)) container.elements.emplace_back();
    container.Refresh();
    for (size_t i = 0; i < places.size(); i++) container.elements[i].elementRoot->SetPosition(way * places[i]);
    LinkReference();
  }
};
