#include "shell/items/ItemRules.h"

#include <algorithm>

#include "core/Clock.h"
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/ItemDisplay.h"
#include "data/ResourceBuff.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Parameters.h"

const ResourceBuff* GetData(const network::TBuff& buff) { return ResourceBuff::Get(buff.data_id()); }

bool IsValid(const network::TItem& item, bool checkCount, bool checkUntilAt) {
  if (checkCount && GetItemCount(item) < 1) return false;
  return !checkUntilAt || item.until_at() == 0 || worldClock.ServerTime() < item.until_at();
}

// --- Levels

int GetMaxLevelWithExtend(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  return std::max(GetMaxLevel(item), data ? data->extendedMaxLevel : 0);
}

int GetMaxLevelDef(const ResourceItem& item) { return item.extendedMaxLevel ? item.extendedMaxLevel : item.maxLevel; }

bool CanExtendLevel(const network::TItem& item) {
  return IsDefaultMaxLevel(item) && item.level() < GetData(item)->extendedMaxLevel;
}

int GetLevelUpRemainExp(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  return data ? std::max(0, data->requiredEXP.Get(item.level()) - item.exp()) : 0;
}

float GetExpRatio(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  if (!data) return 0;
  int required = data->requiredEXP.Get(item.level());
  if (required <= 0 || IsDefaultMaxLevel(item)) return 1;
  return float(item.exp()) / float(required);
}

bool CanMergeCard(const network::TItem& source, const network::TItem& target) {
  const ResourceItem *from = GetData(source), *to = GetData(target);
  if (source.id() == target.id() || !from || !to || from->ContainsTag(Tag::AVATAR_CARD)) return false;
  if (to->ContainsTag(Tag::AVATAR_CARD)) return true;
  auto both = [&](Tag tag) { return from->ContainsTag(tag) && to->ContainsTag(tag); };
  auto either = [&](Tag tag) { return from->ContainsTag(tag) || to->ContainsTag(tag); };
  int64_t apart = std::abs(int64_t(source.level()) - target.level());
  if (apart != 0) return apart == 1 && both(Tag::MERGE_LOW_LEVEL);
  return from == to || both(Tag::CLOVER_CARD) || either(Tag::MERGE_ANYTHING) || either(Tag::SWITCH_ANYTHING) ||
         from->ContainsTag(Tag::MERGE_AND_DUPLICATE) || from->ContainsTag(Tag::MERGE_AND_UPGRADE);
}

// --- Slots

bool HasOrbSlot(const network::TItem& item) { return item.option().orbs_size() > 0; }
bool IsOrbRegistered(const network::TItem& item) {
  return std::ranges::any_of(item.option().orbs(), [](auto& orb) { return orb.data_id() > 0; });
}

bool HasTamaSlot(const network::TItem& item) { return item.option().tamas_size() > 0; }
bool HasEnabledTamaSlot(const network::TItem& item) {
  return std::ranges::any_of(item.option().tamas(), [](auto& tama) { return tama.id() >= 0; });
}
bool IsTamaRegistered(const network::TItem& item) {
  return std::ranges::any_of(item.option().tamas(), [](auto& tama) { return tama.id() > 0; });
}

// --- What it gives

static int OfKind(const ResourceItem& item, int level, const auto& ofFish, const auto& ofPlant) {
  return item.type == ItemType::FISH ? ofFish.Get(level) : item.type == ItemType::PLANT ? ofPlant.Get(level) : 0;
}

int GetAcquisitionRewardItemID(const ResourceItem& item, int level) {
  return OfKind(item, level, item.fishRewardItemID, item.plantRewardItemID);
}

int GetAcquisitionRewardItemCount(const ResourceItem& item, int level) {
  return OfKind(item, level, item.fishRewardItemCount, item.plantRewardItemCount);
}

int GetAcquisitionRewardPoint(const ResourceItem& item, int level) {
  return OfKind(item, level, item.fishRewardPoint, item.plantRewardPoint);
}

// --- Events

static const ResourceItem* FindInEvent(const ResourceItem& event, auto fits) {
  auto& items = ResourceManager::Get().GetItemsByEventID(event.id);
  auto found = std::ranges::find_if(items, fits);
  return found == items.end() ? nullptr : *found;
}

const ResourceItem* GetEventItem(const ResourceItem& item) { return ResourceItem::Get(item.eventID); }
const ResourceItem* GetEventShopItem(const ResourceItem& event) {
  return FindInEvent(event, [](auto* item) { return item->ContainsTag(Tag::CLIENT_EVENT_SHOP); });
}
const ResourceItem* GetEventPointItem(const ResourceItem& event) {
  return FindInEvent(event, [](auto* item) { return item->ContainsTag(Tag::CLIENT_EVENT_POINT); });
}
const ResourceItem* GetEventRankingItem(const ResourceItem& event) {
  return FindInEvent(event, [](auto* item) { return item->type == ItemType::RANKING && item->rankingID > 0; });
}

// --- Duels

const ItemRank* GetRank(int rankPoint, bool* isLast) {
  const ResourceItem* ladder = ResourceItem::Get(ItemIDs::RANK_HONOR);
  if (isLast) *isLast = false;
  if (!ladder) return nullptr;
  for (const ItemRank& rank : ladder->ranks) {
    if (rankPoint < rank.minScore || rankPoint > rank.maxScore) continue;
    if (isLast) *isLast = &rank == &ladder->ranks[ladder->ranks.size() - 1];
    return &rank;
  }
  return nullptr;
}

std::vector<const network::TItem*> SortClothesEquipmentsForUI(const network::TUnitClothes& clothes) {
  std::vector<const network::TItem*> items;
  for (auto& item : clothes.equipments()) items.push_back(&item);
  if (items.size() > EquipSlot::GEAR) std::swap(items[EquipSlot::CAPE], items[EquipSlot::GEAR]);
  return items;
}
