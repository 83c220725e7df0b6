#pragma once
// What the bag knows without a screen.
#include <optional>
#include <string>
#include <string_view>

#include "rules/Decompose.h"
#include "shell/items/ItemRules.h"

// --- Pages, see InventoryType

int SlotsOfPage(int page);
std::string GetSpaceText(int used, int total);  // "22/23"; what is used turns red when nothing is left
bool HasNewItems();                             // a box waits to be opened
ItemPtr GetItemUnderReroll(int ticketID);       // whose new option waits for a yes or no; null for none

// "1", or "2|1|3" for the craft tab, its second tab and the fourth row unfolded. Tab -1 keeps the one that was shown.
struct InventoryLink {
  int tab = -1;
  std::optional<int> craftTab, craftRow;
};
InventoryLink ParseInventoryLink(std::string_view token);

// --- Orbs and tamas take no slots, and are sorted here. The sort button goes from each order to the next.

enum class OrbOrder { GRADE, EXTRACTED, ID, SPECIALED, MAX };
enum class TamaOrder { ID, GRADE, LEVEL, MAX };

template <class Order>
Order NextOrder(Order order) {
  return Order((int(order) + 1) % int(Order::MAX));
}
ItemList GetOrbs(OrbOrder order);
ItemList GetTamas(TamaOrder order);

Verdict MayDecompose(const network::TItem& item);

// --- Boxes

bool IsWeightedBox(const ResourceItem& item);
bool IsChoiceBox(const ResourceItem& item);

struct AddItem;
struct BoxChance {
  const AddItem* line;
  std::string text;  // "33.33%"
};
std::vector<BoxChance> GetBoxChances(const ResourceItem& box);  // the rarest first
