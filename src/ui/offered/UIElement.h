#pragma once
// The elements of one group, of which a screen shows several. They are found by their names below the group's root:
//
//   struct RewardCell : UIElement {
//     ELEMENTS(imgIcon, txtCount)        // "Icon" and "Count", or "Text_Count"
//     Ref<Image> imgIcon;
//     Ref<Label> txtCount;
//   };
//
// The cells of a list may be such groups, too:
//
//   table->Initialize(this, count, Cells<RewardCell>([](int row, RewardCell& cell) { ... }));
//
// A UIElementContainer has its groups without a list.
#include <memory>
#include <string_view>
#include <unordered_map>

#include "engine/object/Fields.h"
#include "engine/object/Node.h"

struct UIElement {
  Ref<Node> elementRoot;

  virtual ~UIElement() = default;
  virtual void VisitFields(FieldVisitor& visitor) { FIELD_ENTRY(elementRoot) }
  virtual void FillReference() {}  // finds the elements below the root; one that is not there is logged and stays
};

#define ELEMENTS(...)                                \
  void VisitFields(FieldVisitor& visitor) override { \
    UIElement::VisitFields(visitor);                 \
    EACH(FIELD_ENTRY, __VA_ARGS__)                   \
  }                                                  \
  void FillReference() override { EACH(ELEMENT_ENTRY, __VA_ARGS__) }
#define ELEMENT_ENTRY(field) \
  if (elementRoot) UIElementExtensions::Fill(#field, field, *elementRoot);

template <class T, class Item = int>
auto Cells(std::type_identity_t<std::function<void(Item item, T& cell)>> fill) {
  auto bound = std::make_shared<std::unordered_map<const Node*, T>>();
  return [fill = std::move(fill), bound](Item item, Node& node) {
    T& cell = (*bound)[&node];
    if (cell.elementRoot.Get() != &node) cell = T(), cell.elementRoot = &node, cell.FillReference();
    fill(item, cell);
  };
}

class IUIElementContainer {
 public:
  virtual ~IUIElementContainer() = default;
  virtual void Refresh() = 0;
};

namespace UIElementExtensions {

// What a field of that type is called without the word for its type.
std::string_view WithoutPrefix(std::string_view field, std::string_view type);
// Whether a node is called so, whatever the case, also with "Text_" before it.
bool IsCalled(const Node& node, std::string_view name);
void LogMissing(std::string_view name, const Node& root, std::string_view type);

// The first one below `target`, depth first, beginning with itself.
template <class T>
T* SearchIgnoreCase(Node& target, std::string_view name) {
  if (T* found = IsCalled(target, name) ? PartOf<T>(target) : nullptr) return found;
  for (Node* child : target.Children()) {
    if (T* found = SearchIgnoreCase<T>(*child, name)) return found;
  }
  return nullptr;
}

// What the field is to hold: `now` when there is no such element.
template <class T>
T* GetReference(std::string_view field, const Ref<T>& now, Node& root) {
  const std::string type = TypeNameOf<T>();
  const std::string_view name = WithoutPrefix(field, type);
  if (T* found = SearchIgnoreCase<T>(root, name)) return found;
  LogMissing(name, root, type);
  return now ? now.Get() : nullptr;
}

template <class T>
void Fill(std::string_view field, Ref<T>& element, Node& root) {
  element = GetReference(field, element, root);
}
inline void Fill(std::string_view, IUIElementContainer& container, Node&) { container.Refresh(); }

}  // namespace UIElementExtensions
