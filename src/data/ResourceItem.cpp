#include "data/ResourceItem.h"

#include <algorithm>

ResourceItem::ResourceItem() : ResourceBase(ResourceType::ITEM) {
  inventoryIndex = std::clamp(inventoryIndex, 0, 4);
  for (char& c : code) c = char(std::toupper(c));
  const TableElement* element = TableElement::Current();
  if (element && element->Has("UnitID")) unitIDDefault = unitID;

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

SpritePath ItemPrices::GivenSprite() {
  SpritePath sprite;
  if (auto* element = TableElement::Current()) element->Read("Sprite", sprite);
  return sprite;
}

const DescGroup* ResourceItem::DescGroupByLevel(int level) const {
  for (const DescGroup& line : descGroups | std::views::reverse) {
    if (line.level == level && level != -1) return &line;
  }
  return nullptr;
}

const MaterialItem* ResourceItem::MainMaterialItem() const {
  const MaterialItem* main = materialItems.empty() ? nullptr : &materialItems[0];
  for (const MaterialItem& material : materialItems) {
    if (material.isPrimary) main = &material;
  }
  return main;
}

std::vector<ItemID> ResourceItem::AwakenMaterialIDs(int step) const {
  std::vector<ItemID> all;
  for (auto& materials : awakenMaterialIDs) {
    if (materials.step == step) all.insert(all.end(), materials.ids.begin(), materials.ids.end());
  }
  return all;
}

const std::string& ResourceItem::PopupName(ContentsPopupType type) const {
  static const std::string none;
  const Screen* screen = popupNamesByType.Find(type);
  return screen ? screen->name : none;
}
