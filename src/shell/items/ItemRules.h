#pragma once
// What holds for one item: the record that a server keeps of it, seen together with its entry of the game tables. All
// owned items, and how many there are of a kind, are in MyPlayer.h; the words for all this in ItemTexts.h.
#include "core/EventBus.h"
#include "net/messages/Names.h"
#include "net/records/Records.h"
#include "prefs/GamePrefs.h"
#include "rules/Items.h"

struct ItemRank;
struct ResourceBuff;

using ItemPtr = RecordPtr<network::TItem>;
using ItemList = std::vector<ItemPtr>;

const ResourceBuff* GetData(const network::TBuff& buff);  // null for an id without an entry

// There is some of it, and its time is not over on the world server's clock.
bool IsValid(const network::TItem& item, bool checkCount = true, bool checkUntilAt = true);

// --- Levels
int GetMaxLevelWithExtend(const network::TItem& item);  // with all that it could be extended by
int GetMaxLevelDef(const ResourceItem& item);           // of all of its kind
bool CanExtendLevel(const network::TItem& item);
int GetLevelUpRemainExp(const network::TItem& item);
float GetExpRatio(const network::TItem& item);  // above 1 when a level waits
bool CanMergeCard(const network::TItem& source, const network::TItem& target);

// --- Slots for orbs and tamas
bool HasOrbSlot(const network::TItem& item);
bool IsOrbRegistered(const network::TItem& item);
bool HasTamaSlot(const network::TItem& item);
bool HasEnabledTamaSlot(const network::TItem& item);
bool IsTamaRegistered(const network::TItem& item);

// --- What a catch or a harvest of that level gives; 0 for all other items
int GetAcquisitionRewardItemID(const ResourceItem& item, int level);
int GetAcquisitionRewardItemCount(const ResourceItem& item, int level);
int GetAcquisitionRewardPoint(const ResourceItem& item, int level);

// --- What belongs to an event; null when there is none
const ResourceItem* GetEventItem(const ResourceItem& item);  // the event itself
const ResourceItem* GetEventShopItem(const ResourceItem& event);
const ResourceItem* GetEventPointItem(const ResourceItem& event);
const ResourceItem* GetEventRankingItem(const ResourceItem& event);

// --- The ladder of ranked duels
const ItemRank* GetRank(int rankPoint, bool* isLast = nullptr);  // null when no rank has that many points

// What a unit wears, in the order in which screens show it.
std::vector<const network::TItem*> SortClothesEquipmentsForUI(const network::TUnitClothes& clothes);
