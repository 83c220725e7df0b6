#pragma once
// Everything that the player owns, by all that screens ask for. Money is not among it: see MyPlayer::GetItemCount.
#include <map>
#include <unordered_map>
#include <unordered_set>

#include "data/ItemType.h"
#include "data/Tag.h"
#include "shell/items/ItemRules.h"

bool IsWorn(const network::TItem& item);  // equipment; for pets see MyPlayer::IsSpawned

class PlayerItems {
 public:
  // --- One item; null when the player has none.
  const ItemPtr& GetItem(int64_t id) const;
  // Of several with the same data id the one that came last. With `checkSlot` what belongs into the bag must lie in it,
  // with `checkUntilAt` its time must not be over.
  const ItemPtr& GetItemByDataID(int dataID, bool checkSlot = true, bool checkUntilAt = true) const;
  // Never null: an item that the player does not have has a count and a level of 0.
  const ItemPtr& GetOrCreateItem(int dataID, bool checkUntilAt = true) const;
  bool HasItem(int dataID) const;
  int CountItems(int dataID) const;  // without money: see MyPlayer::GetItemCount

  // --- Several, in the order in which they came. The lists change with the next push, so don't keep them.
  const ItemList& Items() const { return all; }
  const ItemList& GetItemsByType(ItemType type) const { return byType[type]; }
  const ItemList& GetItemsByTag(Tag tag) const { return byTag[tag]; }
  const ItemList& GetItemsByClientMaterialGroupID(int id) const { return byMaterialGroup[id]; }

  // --- Ids of the orbs and tamas that sit in another item. One that moves may be in two items for a moment.
  std::unordered_multiset<int64_t> registeredOrbs, registeredTamas;

  // --- The tabs of the bag, see InventoryType
  const std::map<int, ItemPtr>& GetItemsByInventory(int tab) const { return FindOrNone(byInventory, tab); }  // by slot
  const ItemPtr& GetItemByInventory(int tab, int slot) const;

  bool IsNormalWeaponMaster() const;  // has all weapons that a master of the first six grades needs
  // The highest form of a skin that the player owns, else the first one. Null when there is no such skin.
  const ResourceItem* GetLastTierSkinResourceItem(int skinParentID) const;

 protected:
  void SetItems(ItemList items);
  ItemPtr PutItem(ItemPtr item);  // gives back what was known by its id

 private:
  template <class Key>
  using Index = RecordIndex<Key, network::TItem>;

  void PutIntoLists(const ItemPtr& item, const ItemPtr& before);
  void PutIntoBag(const ItemPtr& item, const ItemPtr& before);

  std::unordered_map<int64_t, ItemPtr> byID;
  std::unordered_map<int, ItemPtr> byDataID;
  ItemList all;
  Index<ItemType> byType;
  Index<Tag> byTag;
  Index<int> byMaterialGroup;
  std::unordered_map<int, std::map<int, ItemPtr>> byInventory;
  mutable std::unordered_map<int, ItemPtr> missing;  // see GetOrCreateItem
};
