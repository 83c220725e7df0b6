#include "ui/Nodes.h"

#include <algorithm>

namespace Utility {

std::vector<Node*> GetRecycleChildren(Node* cell, int count, Node* emptyCell, bool useTemplateCell) {
  Node* parent = cell->Parent();
  std::vector<Node*> cells;
  if (useTemplateCell) cells.push_back(cell);
  for (Node* child : parent->Children()) {
    if (child != cell && child != emptyCell && !child->LayoutShare().ignored) cells.push_back(child);
  }
  while (int(cells.size()) < count) cells.push_back(cell->Clone(parent, false));
  if (!useTemplateCell) cell->SetActive(false);
  for (int i = 0; i < int(cells.size()); i++) cells[size_t(i)]->SetActive(i < count);
  if (emptyCell) emptyCell->SetActive(count <= 0);
  cells.resize(size_t(std::max(count, 0)));
  return cells;
}

void DestroyAllChildren(Node& node, bool onlyActive) {
  for (const Ref<Node>& child : node.ChildrenNow()) {
    if (child && (child->IsActiveSelf() || !onlyActive)) child->Destroy();
  }
}

void AdjustPosWithPivotChange(Node& node, Vec2 newPivot) {
  if (node.Pivot() == newPivot) return;
  Vec2 place = node.GlobalRect().Center();
  node.SetPivot(newPivot);
  node.SetGlobalPosition(node.GlobalPosition() + place - node.GlobalRect().Center());
}

float MinSliderValue(float value, float min, float down) { return value < down ? 0 : std::max(value, min); }

}  // namespace Utility
