/*
 * Fills a short list from one hidden template: cells made earlier are filled again, and a clone is
 * made just for an empty slot.
 */
#include "ui/lists/GameObjectGenerator.h"

#include "engine/base/Guard.h"
#include "ui/lists/UITableView.h"

REGISTER(GameObjectGenerator)

void GameObjectGenerator::SetUp() {
  if (!content) content = node;
  if (!cellObject && !content->Children().empty()) cellObject = content->Children().front();
  if (cellObject) cellObject->SetActive(false);
}

void GameObjectGenerator::Initialize(int count, const FillCell<int>& setCells, bool isReset) {
  SetUp();
  // Surplus cells go from the end, so with 5 cells and a count of 3 the first three keep their
  // nodes.
  while (isReset && int(cellObjects.size()) > count) {
    if (cellObjects.back()) cellObjects.back()->Destroy();
    cellObjects.pop_back();
  }
  cellObjects.resize(std::max(cellObjects.size(), size_t(std::max(count, 0))));
  for (int i = 0; i < count; i++) {
    Ref<Node>& cell = cellObjects[size_t(i)];
    if (!cell) cell = cellObject->Clone(content.Get());
    Guard("GameObjectGenerator", "a cell", [&, cell] { setCells(i, *cell); });
  }
}
