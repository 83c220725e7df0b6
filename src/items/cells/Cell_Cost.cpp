/*
 * Writes what something costs against what the player has. A MaterialInfo pairs a required amount
 * with its material and works out the owned amount whenever it is asked. Cell_Cost keeps the one
 * given to Show, so that a redraw on MY_PLAYER_UPDATED counts again without the caller.
 * RefreshMaterialTable hands one to each cell of a row.
 */
#include "items/cells/Cell_Cost.h"

#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "shell/player/MyPlayer.h"
#include "ui/Nodes.h"
#include "ui/texts/GameTexts.h"

REGISTER(Cell_Cost)
REGISTER(CostRow)

Utility::MaterialInfo::MaterialInfo(int dataID, int64_t requiredCount, std::optional<int64_t> owned)
    : MaterialInfo(ResourceItem::Get(dataID), requiredCount, owned) {}

// A count given by the screen wins, even 0. A null material counts as 0, so it is short for any
// need above 0.
int64_t Utility::MaterialInfo::Count() const {
  if (owned) return *owned;
  return resMaterial && MyPlayer::Get() ? MyPlayer::Get()->GetItemCount(resMaterial->id) : 0;
}

// True for an empty list, so a table without costs is not short.
bool Utility::HasEnoughMaterials(const MaterialInfos& infos) {
  return std::ranges::all_of(infos, &MaterialInfo::HasEnoughMaterial);
}

bool Utility::RefreshMaterialTable(const CostRow& table, const MaterialInfos& infos) {
  auto info = infos.begin();
  for (Node* one : GetRecycleChildren(table.cell.Get(), int(infos.size()))) one->Get<Cell_Cost>()->Show(*info++);
  return !HasEnoughMaterials(infos);
}

std::string ToHaveNeedText(int64_t have, int64_t need, bool inUnits) {
  auto toText = [=](int64_t count) { return inUnits ? Utility::ToUnitString(count) : Utility::ToMoneyNum(count); };
  return Utility::ColorText(toText(have), Utility::GetFigureColor(double(have), double(need))) + " / " + toText(need);
}

bool Cell_Cost::Show(const Utility::MaterialInfo& shown) {
  cost = shown;
  cellItem->Refresh(cost->resMaterial);
  Refresh();
  return cost->HasEnoughMaterial();
}

void Cell_Cost::Refresh() {
  // A player update may redraw the cell before its first Show.
  if (!cost) return;
  const int64_t have = cost->Count(), need = cost->requiredCount;
  txtAmounts->SetText(ToHaveNeedText(have, need, inUnits));
  constexpr float widest = 1.5f;
  // The text must be set before it is measured. At a cell width of 112 the limit is 168; beyond it
  // only the need remains, in the colour of the comparison.
  if (!inUnits || txtAmounts->Words().PreferredSize().x <= widest * cellItem->node->Width()) return;
  txtAmounts->SetText(
      Utility::ColorText(Utility::ToUnitString(need), Utility::GetFigureColor(double(have), double(need))));
}
