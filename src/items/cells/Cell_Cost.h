#pragma once
// What something costs, as "have / need": green when the player has enough, else red. It keeps up with what the player
// has by itself, and a tap explains the item.
//
//   <CostLabel name="Gold"/>   icon and amounts in a line       <Cell_Cost/>   a small cell with the amounts below
//   <CostRow name="Costs"/>    several such cells
//
//   bool isEnough = cellGold->Show({ItemIDs::COIN, price});
//   bool isShort = Utility::RefreshMaterialTable(*costs, {{stoneID, 3}, {ItemIDs::COIN, price}});
#include <optional>

#include "core/EventBehaviour.h"
#include "data/AddItems.h"
#include "items/cells/Cell_Item.h"
#include "rules/Bill.h"

class CostRow;

namespace Utility {

struct MaterialInfo {
  MaterialInfo(const ResourceItem* resMaterial, int64_t requiredCount, std::optional<int64_t> owned = {})
      : resMaterial(resMaterial), requiredCount(requiredCount), owned(owned) {}
  MaterialInfo(int dataID, int64_t requiredCount, std::optional<int64_t> owned = {});
  MaterialInfo(const Charge& charge) : MaterialInfo(charge.dataID, charge.count) {}
  MaterialInfo(const MaterialItem& material) : MaterialInfo(material.id, material.count) {}

  const ResourceItem* resMaterial;  // null for one that the tables lack
  int64_t requiredCount;
  std::optional<int64_t> owned;  // for a screen that counts in a way of its own; else MyPlayer::GetItemCount

  int64_t Count() const;
  bool HasEnoughMaterial() const { return Count() >= requiredCount; }
};
using MaterialInfos = std::vector<MaterialInfo>;

bool HasEnoughMaterials(const MaterialInfos& infos);
bool RefreshMaterialTable(const CostRow& table, const MaterialInfos& infos);  // true when something is short

}  // namespace Utility

// "12 / 20" with the first number in its colour, for any label.
std::string ToHaveNeedText(int64_t have, int64_t need, bool inUnits = false);

class Cell_Cost : public EventBehaviour {
  FIELDS(EventBehaviour, cellItem, txtAmounts, inUnits)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  bool Show(const Utility::MaterialInfo& cost);

  void Refresh() override;

 private:
  Ref<Cell_Item> cellItem;
  Ref<Label> txtAmounts;
  bool inUnits = false;  // and what the player has is left out where both would be much wider than the cell
  std::optional<Utility::MaterialInfo> cost;
};

class CostRow : public Component {
  FIELDS(Component, cell)
 public:
  Ref<Node> cell;  // the template
};
