/*
 * Answers questions about the realm tree by joining the fixed item tables with the player's
 * records. GetRealmPages sorts the nodes into pages, and the functions for a page go through its
 * nodes and ask GetSealOn about each. Nothing is cached here, so every call reflects the records
 * of that moment.
 */
#include "features/realm/tree/TreeRules.h"

#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "rules/Seals.h"
#include "shell/items/ItemOptions.h"
#include "shell/player/MyPlayer.h"

std::map<int, GroupDataSet> GetRealmPages() {
  std::map<int, GroupDataSet> pages;
  for (const ResourceItem* node : ResourceManager::Get().GetItemsByType(ItemType::NODE)) {
    pages[node->group].resNodes.push_back(node);
    if (node->ContainsTag(Tag::ROOT)) pages[node->group].resRootNode = node;
  }
  return pages;
}

const ResourceItem* GetSealOn(const ResourceItem& node) {
  const int sealID = RegisteredSeal(*MyPlayer::Get()->GetOrCreateItem(node.id));
  return sealID != 0 ? ResourceItem::Get(sealID) : nullptr;
}

int GetMinimumSealGrade(const ResourceItem& node) {
  const ResourceItem* lowest = nullptr;
  // Ids without an item are skipped, and a node for which none is left gives 0.
  for (auto [place, id] : node.targetItemID.Entries()) {
    const ResourceItem* seal = ResourceItem::Get(id);
    if (seal && (!lowest || seal->grade < lowest->grade)) lowest = seal;
  }
  return lowest ? lowest->grade : 0;
}

ItemList GetFittingSeals(const ResourceItem& node, int grade) {
  return GetOwnedSeals(
      [&](const ResourceItem& seal) { return (grade == 0 || seal.grade == grade) && Fits(seal, node); });
}

ItemList GetOwnedSeals(const std::function<bool(const ResourceItem&)>& isWanted) {
  ItemList seals = MyPlayer::Get()->GetItemsByTag(Tag::SEAL);
  std::erase_if(seals, [&](const ItemPtr& seal) { return GetItemCount(*seal) < 1 || !isWanted(*GetData(*seal)); });
  // Being stable, the sort keeps seals of the same data id in the order they came.
  std::ranges::stable_sort(seals, std::greater(), [](const ItemPtr& seal) { return seal->data_id(); });
  return seals;
}

std::map<int, NodeFamily> CountFamilies(const GroupDataSet& page) {
  std::map<int, NodeFamily> families;
  for (const ResourceItem* node : page.resNodes) {
    NodeFamily& family = families[node->subGroup];
    // The family is shown by the last of its nodes. Two nodes, one of them with a seal, end as 1
    // of 2.
    family = {node, family.registered + bool(GetSealOn(*node)), family.total + 1};
  }
  return families;
}

std::string GetNodeEffectsText(const GroupDataSet& page, bool areApplied) {
  OptionLines options;
  std::vector<std::string> descriptions;
  for (const ResourceItem* node : page.resNodes) {
    const ResourceItem *seal = GetSealOn(*node), *parent = ResourceItem::Get(node->parentID);
    // Seals count as applied if the parent holds one too. A node other than the root that has no
    // parent falls among those not applied.
    if (node == page.resRootNode || !seal || (parent && GetSealOn(*parent)) != areApplied) continue;
    std::ranges::copy(ToOptionData(seal->addStats, 1), std::back_inserter(options));
    // Equal descriptions appear once, while the stats of each seal are added up.
    if (!seal->desc.empty() && !std::ranges::count(descriptions, seal->desc)) descriptions.push_back(seal->desc);
  }
  std::string text = ToOptionString(ToCombine(options), "{0} {1}");
  for (const std::string& line : descriptions) text += (text.empty() ? "" : "\n") + line;
  return text;
}
