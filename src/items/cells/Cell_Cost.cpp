#include "items/cells/Cell_Cost.h"

#include "core/NumberTexts.h"
#include "shell/player/MyPlayer.h"
#include "ui/Nodes.h"
#include "ui/texts/GameTexts.h"

REGISTER(Cell_Cost)
REGISTER(CostRow)

int64_t ItemCost::Have() const { return have ? *have : MyPlayer::Get() ? MyPlayer::Get()->GetItemCount(dataID) : 0; }

std::string ToHaveNeedText(int64_t have, int64_t need, bool inUnits) {
  auto toText = [=](int64_t count) { return inUnits ? Utility::ToUnitString(count) : Utility::ToMoneyNum(count); };
  return Utility::ColorText(toText(have), Utility::GetFigureColor(double(have), double(need))) + " / " + toText(need);
}

bool Cell_Cost::Show(const ItemCost& shown) {
  cost = shown;
  cellItem->Refresh(ResourceItem::Get(cost->dataID));
  Refresh();
  return cost->IsEnough();
}

void Cell_Cost::Refresh() {
  if (cost) txtAmounts->SetText(ToHaveNeedText(cost->Have(), cost->need, inUnits));
}

bool CostRow::Show(const std::vector<ItemCost>& costs) {
  bool isEnough = true;
  auto cost = costs.begin();
  for (Node* one : Utility::GetRecycleChildren(cell.Get(), int(costs.size()))) {
    isEnough &= one->Get<Cell_Cost>()->Show(*cost++);
  }
  return isEnough;
}
