#pragma once
// Small things that many screens do with their elements.
#include <vector>

#include "engine/object/Node.h"

namespace Utility {

// As many cells as `count` in the template's parent: those that were made before, then new copies of the template. What
// is left of them is hidden. Children that float, such as a heading, are no cells. `emptyCell` shows when there are
// none; with `useTemplateCell` the template itself is the first one.
//   for (Node* cell : Utility::GetRecycleChildren(objReward, count)) ...
std::vector<Node*> GetRecycleChildren(Node* cell, int count, Node* emptyCell = nullptr, bool useTemplateCell = false);

// Leaves hidden children, such as templates, unless told otherwise.
void DestroyAllChildren(Node& node, bool onlyActive = true);

// The node stays where it is.
void AdjustPosWithPivotChange(Node& node, Vec2 newPivot);

// What a bar shows: little progress is seen as `min`, and none as none.
float MinSliderValue(float value, float min = 0, float down = 0.01f);

}  // namespace Utility
