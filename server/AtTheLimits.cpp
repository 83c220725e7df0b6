// Players at the ends of what there is, for looks: --as veteran+complete, beginner+penniless.
#include <algorithm>

#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "rules/Items.h"
#include "server/Prepared.h"
#include "server/model/Bag.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Levels.h"

static void RaiseToEnd(network::TItem& item) {
  const ResourceItem* row = GetData(item);
  if (!row || row->maxLevel == INT_MAX || item.level() < 1) return;
  item.set_level(std::max(row->maxLevel, row->extendedMaxLevel));
}

// Has reached the last of everything, and keeps thousands of what can be piled.
static void BeComplete(Account& account) {
  constexpr int stack = 5000;
  constexpr int64_t experience = 1'000'000'000'000;
  for (int kind : {ItemIDs::EXP, ItemIDs::WORLD_EXP, ItemIDs::REALM_EXP}) AddExperience(account, kind, experience);
  for (const ResourceAchievement* goal : ResourceManager::Get().Achievements())
    AchievementOf(account, goal->id).set_state(GoalState::GOT_REWARD);
  for (const ResourceItem* row : ResourceManager::Get().Items()) {
    const bool isPiece = IsPiece(*row);
    if (CountOf(account, row->id) >= (isPiece ? 1 : stack) || !HasRoom(account, *row)) continue;
    Give(account, row->id, isPiece ? 1 : stack);
  }
  for (network::TItem& item : *account.Player().mutable_private_bag()->mutable_items()) RaiseToEnd(item);
}

// Has spent the last coin and the last potion, and keeps what is worn or wielded.
static void BePenniless(Account& account) {
  constexpr ItemType kept[]{ItemType::WEAPON, ItemType::AVATAR, ItemType::TITLE, ItemType::DAMAGE_SKIN};
  auto& own = *account.Player().mutable_private_();
  own.set_game_money(0);
  own.set_cash_money(0);
  own.set_clan_money(0);
  for (network::TItem& item : *account.Player().mutable_private_bag()->mutable_items()) {
    const ResourceItem* row = GetData(item);
    if (row && !IsPiece(*row) && std::ranges::count(kept, row->type) == 0) item.set_count(0);
  }
}

const Prepared complete("complete", BeComplete), penniless("penniless", BePenniless);
