#include "features/inventory/InventoryRules.h"

#include <fmt/format.h>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "features/equipment/Equipment.h"
#include "features/inventory/Inventory.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Contents.h"
#include "rules/Items.h"
#include "shell/player/MyPlayer.h"

using network::TItem;

// --- Pages

int SlotsOfPage(int page) {
  constexpr int mostSlots = 100'000;
  const ItemPtr& bag = MyPlayer::Get()->GetOrCreateItem(ItemIDs::INVENTORY);
  return std::clamp(page == InventoryType::EQUIPMENT ? GearSlots(*bag) : ItemSlots(*bag), 0, mostSlots);
}

std::string GetSpaceText(int used, int total) {
  return Utility::SFormat(used < total ? "{0}/{1}" : "<color=#FE7171>{0}</color>/{1}", used, total);
}

bool HasNewItems() {
  return std::ranges::any_of(MyPlayer::Get()->GetItemsByType(ItemType::GACHA), [](const ItemPtr& box) {
    return box->count() > 0 && MyPlayer::Get()->GetItemByInventory(InventoryType::ITEM, box->slot()) == box;
  });
}

ItemPtr GetItemUnderReroll(int ticketID) {
  const MyPlayer& me = *MyPlayer::Get();
  const ItemPtr& ticket = me.GetItemByDataID(ticketID, {.checkSlot = false});  // the last one has left its slot
  const ItemPtr& target = ticket ? me.GetItem(RerollTargetID(*ticket)) : nullptr;
  return target && target->count() > 0 ? target : nullptr;
}

InventoryLink ParseInventoryLink(std::string_view token) {
  std::vector<std::optional<int>> parts;
  for (auto part : std::views::split(token, '|')) parts.push_back(Utility::TryParse<int>({part.begin(), part.end()}));
  parts.resize(3);
  if (parts[0] == int(Inventory::TAB_CRAFT) && parts[1]) return {*parts[0], parts[1], parts[2]};
  return {parts[0].value_or(-1)};
}

// --- Orbs and tamas

// The highest key first, and of equal ones the older item.
static ItemList GetSorted(Tag tag, auto key) {
  ItemList items = MyPlayer::Get()->GetItemsByTag(tag);
  std::erase_if(items, [](const ItemPtr& item) { return GetItemCount(*item) < 1; });
  std::ranges::sort(items, {}, [&](const ItemPtr& item) { return std::pair(-int64_t(key(*item)), item->id()); });
  return items;
}

ItemList GetOrbs(OrbOrder order) {
  return GetSorted(Tag::ORB, [order](const TItem& orb) -> int {
    if (order == OrbOrder::GRADE) return GetData(orb)->grade;
    if (order == OrbOrder::EXTRACTED) return orb.level();
    return order == OrbOrder::SPECIALED && GetData(orb)->isSpecial;
  });
}

ItemList GetTamas(TamaOrder order) {
  return GetSorted(Tag::TAMA, [order](const TItem& tama) {
    return order == TamaOrder::LEVEL ? tama.level() : order == TamaOrder::GRADE ? GetData(tama)->grade : 0;
  });
}

Verdict MayDecompose(const TItem& item) {
  const MyPlayer& me = *MyPlayer::Get();
  const bool isRegistered = me.registeredOrbs.contains(item.id()) || me.registeredTamas.contains(item.id());
  return MayDecompose(me, item, isRegistered, IsLocked(item.id()));
}

// --- Boxes

bool IsWeightedBox(const ResourceItem& item) {
  auto hasWeight = [](const AddItem& line) { return line.weight > 0; };
  return item.type == ItemType::GACHA && std::ranges::any_of(item.addItems.Values(), hasWeight);
}

bool IsChoiceBox(const ResourceItem& item) {
  return item.type == ItemType::GACHA && !IsWeightedBox(item) && !item.addItemGroups.empty();
}

std::vector<BoxChance> GetBoxChances(const ResourceItem& box) {
  std::vector<BoxChance> chances;
  float sum = 0;
  for (const AddItem& line : box.addItems.Values()) {
    if (line.minLevel > MyPlayer::Get()->Level() || !ResourceItem::Get(line.id)) continue;
    chances.push_back({&line});
    sum += line.weight;
  }
  std::ranges::stable_sort(chances, {}, [](const BoxChance& chance) { return chance.line->weight; });
  for (auto& [line, text] : chances) {
    const float percent = Ratio(line->weight, sum) * 100;
    text = line->weight > 0 ? fmt::format("{}%", Utility::RoundDown(percent, 2)) : L("Popup_Item_ZeroWeight");
  }
  return chances;
}
