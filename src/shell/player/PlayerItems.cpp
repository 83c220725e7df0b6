#include "shell/player/PlayerItems.h"

#include <algorithm>

#include "core/Clock.h"
#include "core/Constants.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "rules/Items.h"
#include "shell/player/PlayState.h"

const ItemPtr& PlayerItems::GetItem(int64_t id) const { return FindOrNone(byID, id); }

const ItemPtr& PlayerItems::GetItemByDataID(int dataID, bool checkSlot, bool checkUntilAt) const {
  static const ItemPtr none;
  const ItemPtr& item = FindOrNone(byDataID, dataID);
  if (!item) return none;
  if (checkUntilAt && item->until_at() != 0 && worldClock.ServerTime() > item->until_at()) return none;
  if (checkSlot && item->slot() < 0) {
    const ResourceItem* data = GetData(*item);
    if (data && data->ContainsTag(Tag::INVENTORY_ITEM)) return none;
  }
  return item;
}

const ItemPtr& PlayerItems::GetOrCreateItem(int dataID, bool checkUntilAt) const {
  if (const ItemPtr& item = GetItemByDataID(dataID, true, checkUntilAt)) return item;
  ItemPtr& item = missing[dataID];
  if (!item) {
    auto made = std::make_shared<network::TItem>();
    made->set_data_id(dataID);
    item = made;
  }
  return item;
}

bool PlayerItems::HasItem(int dataID) const {
  const ItemPtr& item = GetItemByDataID(dataID);
  return item && item->id() > 0;
}

int PlayerItems::CountItems(int dataID) const {
  const ItemPtr& item = GetItemByDataID(dataID);
  return item ? item->count() : 0;
}

const ItemPtr& PlayerItems::GetItemByInventory(int tab, int slot) const {
  return FindOrNone(GetItemsByInventory(tab), slot);
}

bool PlayerItems::IsNormalWeaponMaster() const {
  return std::ranges::all_of(ResourceManager::Get().GetItemsByTag(Tag::WEAPON_MASTER), [&](const ResourceItem* weapon) {
    bool counts = weapon->grade >= Grade::NORMAL && weapon->grade <= Grade::DIVINE;
    return !counts || GetOrCreateItem(weapon->id)->level() > 0;
  });
}

const ResourceItem* PlayerItems::GetLastTierSkinResourceItem(int skinParentID) const {
  const ResourceItem* last = ResourceItem::Get(skinParentID);
  if (!last) return nullptr;
  for (const ItemPtr& skin : GetItemsByType(ItemType::AVATAR)) {
    const ResourceItem* data = GetData(*skin);
    if (data && data->skinParentID == skinParentID && data->tier > last->tier) last = data;
  }
  return last;
}

// --- Changes

void PlayerItems::SetItems(ItemList items) {
  *this = {};
  for (ItemPtr& item : items) PutItem(std::move(item));
}

ItemPtr PlayerItems::PutItem(ItemPtr item) {
  ItemPtr before = GetItem(item->id());
  if (before && before->data_id() != item->data_id()) {  // it has become another thing
    ItemList items = std::move(all);
    *std::ranges::find(items, before) = item;
    SetItems(std::move(items));
    byDataID[item->data_id()] = item;  // the newest of its kind
    return before;
  }
  byID[item->id()] = item;
  PutIntoLists(item, before);
  PutIntoBag(item, before);
  // A stack that is used up hides no other one of its kind.
  auto isLeft = [&](const ItemPtr& one) { return one->data_id() == item->data_id() && GetItemCount(*one) > 0; };
  ItemPtr& newest = byDataID[item->data_id()];
  if (!newest || newest == before || isLeft(item) || !isLeft(newest)) newest = item;
  if (before && !isLeft(newest)) {
    auto other = std::find_if(all.rbegin(), all.rend(), isLeft);
    if (other != all.rend()) newest = *other;
  }
  if (before) {
    for (int64_t id : GetRegisteredOrbs(*before)) registeredOrbs.erase(registeredOrbs.find(id));
    for (int64_t id : GetRegisteredTamas(*before)) registeredTamas.erase(registeredTamas.find(id));
  }
  for (int64_t id : GetRegisteredOrbs(*item)) registeredOrbs.insert(id);
  for (int64_t id : GetRegisteredTamas(*item)) registeredTamas.insert(id);
  return before;
}

void PlayerItems::PutIntoLists(const ItemPtr& item, const ItemPtr& before) {
  Put(all, item, before);
  const ResourceItem* data = GetData(*item);
  if (!data) return;
  byType.Put(data->type, item, before);
  for (Tag tag : data->tags) byTag.Put(tag, item, before);
  if (data->clientMaterialGroupID > 0) byMaterialGroup.Put(data->clientMaterialGroupID, item, before);
}

void PlayerItems::PutIntoBag(const ItemPtr& item, const ItemPtr& before) {
  const ResourceItem* data = GetData(*item);
  if (!data) return;
  auto& tab = byInventory[data->inventoryIndex];
  if (before && !data->ContainsTag(Tag::INVENTORY_ITEM)) {  // it stays where it is
    for (auto& [slot, held] : tab) {
      if (held == before) held = item;
    }
    return;
  }
  // When two items change places, the other one may be there already.
  if (before && FindOrNone(tab, before->slot()) == before) tab.erase(before->slot());
  if (item->slot() >= 0) tab[item->slot()] = item;
}

bool IsWorn(const network::TItem& item) { return playState.wornItems.contains(item.id()); }
