#pragma once
// What can be drawn, for what, and how far the player is. A kind of draw is known by its tag: SPAWN_SHURIKEN,
// SPAWN_PET, SPAWN_SKIN or SPAWN_RELIC.
#include <vector>

#include "core/ServerMoment.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "net/messages/Names.h"

constexpr char petLockKey[] = "Button_Locker_Etc_Summons";  // of the tunable that names the goal which opens them
constexpr Tag drawTabs[] = {Tag::SPAWN_SHURIKEN, Tag::SPAWN_PET, Tag::SPAWN_SKIN};  // as links number them

// What one pays with at each altar
enum class ShurikenPriceType { RUBY, TICKET, ROZUR, MAX };
enum class PetPriceType { RUBY, TICKET, ROZUR, MAX };
enum class SkinPriceType { RUBY, ROZUR, SILK, MAX };

Tag DrawKindOf(const ResourceItem& product);   // UNKNOWN for what is no draw
const network::TItem* GetSpawnInfo(Tag kind);  // level and experience, of weapons and pets only
int GetSpawnEXPNeeded(Tag kind);               // for the next level; below 1 at the last

// --- Free draws for an advert
struct AdvertDraw {
  const ResourceItem* product = nullptr;
  bool limitReached = false, delayed = false;
  ServerMoment freeAt;  // when it is blocked
  bool IsFree() const { return product && !limitReached && !delayed; }
};
AdvertDraw GetSpawnAD(Tag kind);                    // the badge is looked at again when a block ends
void DelayAdvertDraw(const ResourceItem& product);  // after one was watched

// --- What the screen offers in so many cells, for this currency
struct DrawChoices {
  std::vector<const ResourceItem*> products;
  const ResourceItem* last = nullptr;  // of all, which may have no cell
  AdvertDraw advert;
  bool isAdvertLeftOut = false;  // it is blocked and has no cell
};
DrawChoices ListDraws(Tag kind, int currencyID, size_t cells);
const MaterialItem* TicketOf(const ResourceItem& product);  // what its recipe takes; null without one
bool IsDailyLimitReached(const ResourceItem& product);

// --- Bonuses
std::vector<const ResourceItem*> GetBonusItems(Tag kind);  // that the player owns
float GetBonusEXP(const ResourceItem* product, Tag kind);  // their percent together; UNKNOWN: of the product's kind
int64_t GetBonusDraws();                                   // weapon draws that will bring a product's `bonusEXP`

// More cards for who draws often in one week
struct Streak {
  float percent = 0, mostPercent = 0;
  bool isEvent = false;
};
Streak GetStreak(Tag kind);
bool IsEventTriggerForBonus3(int maxLevel);  // of its table

// --- The reward that comes for certain
struct Ceiling {
  const ResourceAchievement *shown = nullptr, *claimable = nullptr;
  int64_t progress = 0, target = 0;
};
Ceiling GetCeiling(Tag kind);
std::vector<const ResourceAchievement*> GetSpawnLevelAchs(Tag kind);  // the goals that bring it

// --- Chances
std::vector<const ResourceItem*> GetRateRows(Tag kind);  // by their level
float ChanceOf(const AddItem& line);                     // in percent
bool IsHighlight(Tag kind, const ResourceItem& drawn);   // rare enough to be stressed
