/*
 * Completes an item record once its fields are read, and answers lookups in its lists. The
 * constructor brings single fields into range and form, then thins out the keyed lists so that a
 * walk through them agrees with a search by key. The readers for prices and sprites depend on the
 * element that is current during loading and give empty results without one.
 */
#include "data/ResourceItem.h"

#include <algorithm>

#include "data/TableElement.h"

// Of several entries with a key only the last one counts, also for whoever goes through them all.
template <auto key>
static void KeepLast(Entries<key>& entries) {
  // Entries are told apart by address, so the list must stay untouched until all are checked; the
  // survivors gather in a new vector. Keys 1, 2, 1 leave the second and third entry.
  auto isLast = [&](const auto& entry) { return entries.Find(entry.*key) == &entry; };
  if (std::ranges::all_of(entries, isLast)) return;
  std::vector<typename Entries<key>::value_type> kept;
  std::ranges::copy_if(entries, std::back_inserter(kept), isLast);
  entries = std::move(kept);
}

ResourceItem::ResourceItem() : ResourceBase(ResourceType::ITEM) {
  // A number outside the five tabs goes to the nearest one: 7 becomes 4, -1 becomes 0.
  inventoryIndex = std::clamp(inventoryIndex, 0, 4);
  for (char& c : code) c = char(std::toupper(c));
  const TableElement* element = TableElement::Current();
  if (element) element->Read("UnitID", unitIDDefault);
  KeepLast(weaponOptionGroups);
  KeepLast(weaponElementOptionGroups);
  KeepLast(weaponPrefixOptionGroups);
  KeepLast(statGroup);

  // Nothing can be shown of a stat that only newer programs know.
  auto isUnknown = [](const StatGroup& line) { return line.mainStat == UnitStat::UNKNOWN; };
  if (std::ranges::any_of(statGroup, isUnknown)) {
    std::vector<StatGroup> known = statGroup;
    std::erase_if(known, isUnknown);
    statGroup = std::move(known);
  }
}

List<ItemPrices::PriceList> ItemPrices::ReadPriceLists() {
  std::vector<PriceList> prices;
  const TableElement* element = TableElement::Current();
  // All PriceList entries come before the CashPriceList ones, whatever their order in the
  // document. The element's content is the amount, and only the matching one of the two prices is
  // set.
  for (StringKey name : {StringKey("PriceList"), StringKey("CashPriceList")}) {
    if (!element) break;
    for (const TXMLElement& child : element->Children(name)) {
      TableElement entry(child);
      PriceList& one = prices.emplace_back();
      const bool isCash = name == StringKey("CashPriceList");
      (isCash ? one.cashPrice : one.price) = Utility::Parse<int>(entry.Content());
      entry.Read("Days", one.days);
    }
  }
  return prices;
}

// Reads the attribute itself, because the field `sprite` falls back to "item_" and the ID. Without
// a Sprite in the table, portrait and thumb thus stay empty.
SpritePath ItemPrices::GivenSprite() {
  SpritePath sprite;
  if (auto* element = TableElement::Current()) element->Read("Sprite", sprite);
  return sprite;
}

template <class Entry>
static const Entry* FindLast(const List<Entry>& entries, auto fits) {
  for (const Entry& entry : entries | std::views::reverse) {
    if (fits(entry)) return &entry;
  }
  return nullptr;
}

const DescGroup* ResourceItem::DescGroupByLevel(int level) const {
  // -1 finds nothing, even if a line has that level.
  return FindLast(descGroups, [=](const DescGroup& line) { return line.level == level && level != -1; });
}

const DescGroup* ResourceItem::DescGroupByKey(std::string_view key) const {
  const auto wanted = StringKey::GetStringKey(key);
  auto fits = [=](const DescGroup& line) { return !key.empty() && StringKey::GetStringKey(line.key) == wanted; };
  return FindLast(descGroups, fits);
}

const AddItemGroup* ResourceItem::AddItemGroupsByID(int id) const {
  return FindLast(addItemGroups, [=](const AddItemGroup& group) { return group.id == id; });
}

const MaterialItem* ResourceItem::MainMaterialItem() const {
  const MaterialItem* main = materialItems.empty() ? nullptr : &materialItems[0];
  for (const MaterialItem& material : materialItems) {
    // A later primary replaces an earlier one: with the flags no, yes, yes the third is taken.
    if (material.isPrimary) main = &material;
  }
  return main;
}

std::vector<ItemID> ResourceItem::AwakenMaterialIDs(int step) const {
  std::vector<ItemID> all;
  for (auto& materials : awakenMaterialIDs) {
    // Several entries may share a step; their IDs are joined in table order, repeats included.
    if (materials.step == step) all.insert(all.end(), materials.ids.begin(), materials.ids.end());
  }
  return all;
}

const std::string& ResourceItem::PopupName(ContentsPopupType type) const {
  // Static, because the caller gets a reference that must outlive the call.
  static const std::string none;
  const Screen* screen = popupNamesByType.Find(type);
  return screen ? screen->name : none;
}
