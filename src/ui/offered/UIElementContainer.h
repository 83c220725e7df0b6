#pragma once
// Groups of elements that are made from the first one as they are needed. The screen's file has that one:
//
//   <rewards><elements elementRoot="Reward"/></rewards>
//
//   rewards.RefreshElements(count, [&](RewardCell& cell, int index) { ... });
//   for (auto [cell, index, item] : rewards.GetElements(items)) ...
//
// Those that are too many are hidden and stay for the next time.
#include <stdexcept>
#include <tuple>
#include <vector>

#include "ui/offered/UIElement.h"

template <class T>
class UIElementContainer : public IUIElementContainer {
 public:
  RECORD(elements)
  std::vector<T> elements;

  T* operator[](int index) { return index >= 0 && index < Length() ? &elements[size_t(index)] : nullptr; }
  int Length() const { return int(elements.size()); }

  // All that have a root
  std::vector<T>& GetElements() {
    std::erase_if(elements, [](const T& one) { return !one.elementRoot; });
    return elements;
  }

  void RefreshElements(int count, const std::function<void(T& element, int index)>& action) {
    for (auto [element, index] : GetElements(count)) action(*element, index);
  }
  std::vector<std::pair<T*, int>> GetElements(int count) {
    if (GetElements().empty()) throw std::out_of_range(std::to_string(count));
    if (Length() < count) elements.resize(size_t(count)), Refresh();
    std::vector<std::pair<T*, int>> prepared;
    for (int i = 0; i < Length(); i++) {
      if (!elements[size_t(i)].elementRoot) continue;
      elements[size_t(i)].elementRoot->SetActive(i < count);
      if (i < count) prepared.emplace_back(&elements[size_t(i)], i);
    }
    return prepared;
  }
  // One for each of them
  template <class Items>
    requires requires(const Items& items) { items.begin(); }
  auto GetElements(const Items& items) {
    std::vector<std::tuple<T*, int, typename Items::value_type>> filled;
    auto item = items.begin();
    for (auto [element, index] : GetElements(int(items.size()))) filled.emplace_back(element, index, *item++);
    return filled;
  }

  // Makes the roots that are missing, and removes what else stands beside them.
  void Refresh() override {
    if (elements.empty() || !elements[0].elementRoot) return;
    Node* first = elements[0].elementRoot.Get();
    for (int i = 1; i < Length(); i++) {
      T& element = elements[size_t(i)];
      if (element.elementRoot) continue;
      Node* root = first->Copy();
      element = elements[0];
      FieldTypeOf<T>().Remap(&element);  // with the containers within it
      root->SetParent(first->Parent());
      root->SetSiblingIndex(i);
      root->SetActive(true);
      element.FillReference();
    }
    for (Node* parent = first->Parent(); int(parent->Children().size()) > Length();)
      parent->Children().back()->Destroy();
  }
};
