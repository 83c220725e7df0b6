#pragma once
// Small things that many screens do with their elements.
#include <ranges>
#include <string_view>
#include <vector>

#include "engine/object/Node.h"
#include "engine/object/OwnedCall.h"

class CustomDropdown;
class Grid;
class Label;
class Line;
struct LayoutGroupParams;
struct Picture;

namespace Utility {

// As many cells as `count` in the template's parent: those that were made before, then new copies of the template. What
// is left of them is hidden. Children that float, such as a heading, are no cells.
//   for (auto [go, index] : Utility::GetRecycleChildren(objReward, count)) ...
struct RecycledChild {
  Node* go;
  int index;
  operator Node*() const { return go; }
  bool operator==(const RecycledChild&) const = default;
  Node* operator->() const { return go; }
};
struct RecycleOptions {
  Node* emptyCell = nullptr;     // shows when there are none
  bool useTemplateCell = false;  // the template itself is the first one
};
std::vector<RecycledChild> GetRecycleChildren(Node* cell, int count, RecycleOptions options = {});

// The same with one cell for each element:
//   for (auto& [go, index, reward] : Utility::GetRecycleChildren(objReward, rewards)) ...
template <class T>
struct RecycledCell {
  Node* go;
  int index;
  T element;
};
template <std::ranges::input_range Elements>
auto GetRecycleChildren(Node* cell, const Elements& elements, RecycleOptions options = {}) {
  std::vector<RecycledCell<std::ranges::range_value_t<const Elements>>> filled;
  for (const auto& element : elements) filled.push_back({nullptr, int(filled.size()), element});
  const auto cells = GetRecycleChildren(cell, int(filled.size()), options);
  for (auto& one : filled) one.go = cells[size_t(one.index)];
  return filled;
}

// Both with the node of a component
auto GetRecycleChildren(const Component& cell, const auto& countOrElements, RecycleOptions options = {}) {
  return GetRecycleChildren(cell.node, countOrElements, options);
}

// Leaves hidden children, such as templates, unless told otherwise.
void DestroyAllChildren(Node& node, bool onlyActive = true);

// It is neither seen nor touched, and keeps its place in the layout.
Node& Hide(Node& node, bool bHide);

// False when there is no image of that name.
bool TryChangeImageSprite(Node& origin, std::string_view targetName, const Picture* sprite);

// The node stays where it is.
Node& AdjustPosWithPivotChange(Node& node, Vec2 newPivot);

// Into the label of that name, of the node itself or below it.
void SetText(Node* target, std::string_view name, std::string_view inText);

// Makes `target`, or the label itself, as wide as the words and the padding.
void SetTextAndWidth(Label& label, std::string_view text, Node* target = nullptr, float padding = 0);

// As a game table wants it; what that leaves out stays.
Line& ApplyLayoutGroup(Line& line, const LayoutGroupParams& layout);
Grid& ApplyLayoutGroup(Grid& grid, const LayoutGroupParams& layout);

// A copy of the cell flies to the target and dwindles, or grows with `reverse`. Returns it; null when one of them is.
struct CellFlight {
  float duration = 0.5f;
  OwnedCall<> onComplete = {};
  Node* parent = nullptr;  // of the copy; else the target
  bool reverse = false;
};
Node* DOMoveCell(const Node* cell, Node* target, CellFlight how = {});

bool HasPointerOverUIObject();  // an element lies where the pointer is, and not only the field

// Of the options, the first or the last one is chosen.
bool IsValueFirst(const CustomDropdown& dropdown);
bool IsValueLast(const CustomDropdown& dropdown);

// What a bar shows: little progress is seen as `min`, and none as none.
float MinSliderValue(float value, float min = 0, float down = 0.01f);

}  // namespace Utility
