/*
 * Works out from the resource tables and the player's items which relics and summon buttons to
 * show, whether the premium is owned, and the texts for stats and chances. Nothing is stored here:
 * each call reads the current state again, so callers have to ask anew after the player changes.
 */
#include "features/realm/relics/RelicRules.h"

#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "rules/Bonuses.h"
#include "rules/LevelUp.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/Notices.h"

static auto& Tagged(Tag tag) { return ResourceManager::Get().GetItemsByTag(tag); }

const BadgeSource summons("Relics", {GameEventType::MY_PLAYER_ITEM_UPDATED, GameEventType::MY_ACHIEVEMENT_UPDATED},
                          [] { return HasAnyNotice(ResourceManager::Get().GetItemsByType(ItemType::SPAWN_RELIC)); });

ItemList GetOwnedRelics() {
  // Keyed by group, so each line keeps one relic. Owning grades 2 and 4 of a line leaves the 4;
  // the same grade twice leaves the first found.
  std::map<int, ItemPtr> byLine;
  for (const ResourceItem* relic : Tagged(Tag::STAT_RELIC)) {
    const ItemPtr& owned = MyPlayer::Get()->GetItemByDataID(relic->id);
    if (!owned) continue;
    ItemPtr& best = byLine[relic->group];
    if (!best || GetData(*best)->grade < relic->grade) best = owned;
  }
  ItemList relics;
  for (auto& [line, relic] : byLine) relics.push_back(relic);
  // Stable, so relics with equal order stay sorted by their group.
  std::ranges::stable_sort(relics, {}, [](const ItemPtr& relic) { return GetData(*relic)->order; });
  return relics;
}

std::vector<RelicSummon> GetRelicSummons() {
  std::vector<const ResourceItem*> items(Tagged(Tag::SPAWN_RELIC).begin(), Tagged(Tag::SPAWN_RELIC).end());
  // Only the last summon in the list is compared below, so those with equal exp have to be
  // neighbours. Order and id settle which of them is tried first.
  std::ranges::sort(items, {}, [](const ResourceItem* item) { return std::tuple(item->exp, item->order, item->id); });
  std::vector<RelicSummon> summons;
  for (const ResourceItem* item : items) {
    const bool takesTickets = item->spawnRelicTicketPrice >= 1;
    const RelicSummon summon{
        item, MyPlayer::Get()->GetItemCount(takesTickets ? ItemIDs::SPAWN_RELIC_TICKET : ItemIDs::WORLD_COIN),
        takesTickets ? item->spawnRelicTicketPrice : item->worldCoinPrice};
    if (summons.empty() || summons.back().item->exp != item->exp)
      summons.push_back(summon);
    else if (!summons.back().CanPay())
      summons.back() = summon;
  }
  return summons;
}

bool HasRelicPremium() { return !BonusesOf(*MyPlayer::Get(), Tag::BONUS_RELIC_UPGRADE_PROB).empty(); }

const ResourceItem* GetRelicPremiumSet() {
  auto& bonuses = Tagged(Tag::BONUS_RELIC_UPGRADE_PROB);
  if (bonuses.empty()) return nullptr;
  for (const ResourceItem* set : Tagged(Tag::RELIC_PREMIUM_SET)) {
    // Only the first bonus is searched for, so a set that adds just another one is not found.
    if (std::ranges::any_of(set->addItems.Values(), [&](auto& line) { return line.id == bonuses[0]->id; })) return set;
  }
  return nullptr;
}

std::string GetRelicStatText(const ResourceItem& relic, int level) {
  // An empty format falls back on the stat's own text; otherwise the first stat's value at that
  // level is filled in, or 0 without stats. It is used for the current level and, without names,
  // for the highest.
  auto describe = [&](const std::string& format, int at, bool withNames) {
    auto stats = relic.addStats.Stats();
    if (format.empty()) return relic.addStats.GetStatText(at, 1, {.isLine = true, .withStatName = withNames});
    return Utility::SFormat(format, stats.empty() ? 0 : stats.front().value.Get(at));
  };
  return L("Popup_Relic_Stat_Desc", describe(relic.desc, level, true),
           describe(relic.shortDesc, relic.maxLevel, false));
}

std::string GetRelicChanceText(const ResourceItem& relic, int level) {
  const RelicChance chance(relic, level);
  // With the premium, base 30 and bonus 4.5 read as 30% (+4.5%); without it the bonus is left out.
  return L("Popup_Relic_Stat_ProbPercent",
           Utility::SFormat(HasRelicPremium() ? "{0}% (+{1:0.##}%)" : "{0}%", chance.base, chance.bonus));
}
