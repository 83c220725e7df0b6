#pragma once
// What something costs, as "have / need": green when the player has enough, else red. It keeps up with what the player
// has by itself, and a tap explains the item.
//
//   <CostLabel name="Gold"/>   icon and amounts in a line       <Cell_Cost/>   a small cell with the amounts below
//   <CostRow name="Costs"/>    several such cells
//
//   bool isEnough = cellGold->Show(ItemIDs::COIN, price);
//   bool isEnough = costs->Show({{stoneID, 3}, {ItemIDs::COIN, price}});      or a row's materialItems
#include <optional>

#include "core/EventBehaviour.h"
#include "items/cells/Cell_Item.h"
#include "rules/Bill.h"

struct ItemCost {
  ItemCost(int dataID, int64_t need, std::optional<int64_t> have = {}) : dataID(dataID), need(need), have(have) {}
  ItemCost(const Charge& charge) : dataID(charge.dataID), need(charge.count) {}
  ItemCost(const MaterialItem& material) : dataID(material.id), need(material.count) {}

  int dataID;
  int64_t need;
  std::optional<int64_t> have;  // for a screen that counts in a way of its own; else MyPlayer::GetItemCount

  int64_t Have() const;
  bool IsEnough() const { return Have() >= need; }
};

// "12 / 20" with the first number in its colour, for any label.
std::string ToHaveNeedText(int64_t have, int64_t need, bool inUnits = false);

class Cell_Cost : public EventBehaviour {
  FIELDS(EventBehaviour, cellItem, txtAmounts, inUnits)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  bool Show(const ItemCost& cost);
  bool Show(int dataID, int64_t need) { return Show({dataID, need}); }

  void Refresh() override;

 private:
  Ref<Cell_Item> cellItem;
  Ref<Label> txtAmounts;
  bool inUnits = false;
  std::optional<ItemCost> cost;
};

class CostRow : public Component {
  FIELDS(Component, cell)
 public:
  bool Show(const std::vector<ItemCost>& costs);
  template <std::ranges::range Costs>
  bool Show(const Costs& costs) {
    return Show(std::vector<ItemCost>(costs.begin(), costs.end()));
  }

 private:
  Ref<Node> cell;  // the template
};
