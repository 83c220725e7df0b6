/*
 * Foretells what resting earns and finds the achievements that run now. Both forecasts go through
 * Expect, which merges reward lines by item; they differ just in the amount they compute for a
 * line. The badge and GetOfflineMinutes both look at the conquest chest item, whose until_at
 * serves as the start of the rest.
 */
#include "features/progression/idle/IdleRules.h"

#include <cmath>

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/messages/items.pb.h"
#include "rules/Resting.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/Notices.h"

static ExpectedRewards Expect(const AddItems& lines, const std::function<double(const AddItem&)>& amountOf) {
  static const std::map<int, int> hundredMillions{{ItemIDs::BIG_COIN, ItemIDs::COIN},
                                                  {ItemIDs::BIG_EXP, ItemIDs::EXP},
                                                  {ItemIDs::BIG_WORLD_EXP, ItemIDs::WORLD_EXP},
                                                  {ItemIDs::BIG_REALM_EXP, ItemIDs::REALM_EXP}};
  ExpectedRewards rewards;
  for (const AddItem& line : lines.Values()) {
    const bool isBig = hundredMillions.contains(line.id);
    const ResourceItem* item = ResourceItem::Get(isBig ? hundredMillions.at(line.id) : int(line.id));
    // A line is dropped if its own item or the one it is shown as is not in the tables.
    if (!item || !ResourceItem::Get(line.id)) continue;
    auto reward = std::ranges::find(rewards, item, &ExpectedReward::item);
    if (reward == rewards.end()) reward = rewards.insert(reward, {item});
    // The amount is floored before scaling: 2.7 big coins count as 200,000,000 coins, in the same
    // entry as ordinary coins.
    reward->amount += std::floor(amountOf(line)) * (isBig ? 1e8 : 1);
    // One uncertain line marks the merged entry for good; big items never do.
    reward->isByChance |= !isBig && line.Prob() < 1;
  }
  return rewards;
}

const BadgeSource fullChest("Conquests", {GameEventType::MY_PLAYER_ITEM_UPDATED, GameEventType::MY_ACHIEVEMENT_UPDATED},
                            [] {
                              const ResourceItem* chest = ResourceItem::Get(ItemIDs::CONQUER_REWARD);
                              return chest && HasRelevanceNotice(*chest);
                            });

std::vector<const ResourceAchievement*> RunningAchievementsOf(Tag tag) {
  std::vector<const ResourceAchievement*> running;
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByTag(tag)) {
    if (Utility::CheckStartUntilAt(*goal)) running.push_back(goal);
  }
  return running;
}

ExpectedRewards ExpectAfkRewards(const AddItems& lines, float efficiency) {
  const float share = efficiency * 0.01f;
  // With Prob 1, count 5 and efficiency 150 this is 7.5, which Expect floors to 7. A Prob below 1
  // gives 0, yet the item stays listed as a matter of chance.
  return Expect(lines, [share](const AddItem& line) { return std::floor(line.Prob()) * double(line.count) * share; });
}

ExpectedRewards ExpectOfflineRewards(const AddItems& lines, int minutes) {
  // Prob 0.25 over 10 minutes is 2.5, so 2 whole drops; with count 3 that makes 6.
  return Expect(lines,
                [=](const AddItem& line) { return std::floor(line.Prob() * float(minutes)) * double(line.count); });
}

int GetOfflineMinutes() {
  const ItemPtr& chest = MyPlayer::Get()->GetOrCreateItem(ItemIDs::CONQUER_REWARD, {.checkUntilAt = false});
  return WayChest::MinutesSince(chest->until_at(), worldClock.ServerTime());
}
