/*
 * Measures a player's best run on a map and derives its text, its rewards and the right to skip
 * from it. UnitOf decides how the number in the record is to be read, so the other functions have
 * to agree with it.
 */
#include "rules/Best.h"

#include <algorithm>

#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "data/ResourceMap.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "rules/Owner.h"
#include "rules/Periods.h"
#include "rules/RoomKinds.h"

Best BestOf(const Owner& owner, const ResourceMap& map) {
  // Without a record the best is 0, which stands for nothing reached.
  const network::TItem* record = owner.ItemRecord(CounterOf(ItemIDs::MAP_DAILY_PLAY_0, map.id));
  const int reached = record ? BestResult(*record) : 0;
  return {UnitOf(map), reached, reached >= MostOn(map)};
}

std::string TextOf(const Best& best, const ResourceMap& map) {
  const std::string& name = map.difficulty.empty() ? map.name : map.difficulty;
  // Shows what was left to beat: 70 percent reached gives 30.
  if (best.unit == Best::PERCENT) return L("Popup_RaidSkip_RewardByDamage", name, std::max(100 - best.reached, 0));
  if (best.unit == Best::WIN) return L("Popup_RaidSkip_NormalLevel", name);
  return L("Popup_RaidSkip_InfiniteLevel", name, best.reached);
}

Best::Unit UnitOf(const ResourceMap& map) {
  // Damage goes first, so a map that also has waves still counts in percent.
  return IsRewardedByDamage(map) ? Best::PERCENT : map.maxWave > 0 ? Best::WAVE : Best::WIN;
}

int MostOn(const ResourceMap& map) {
  const Best::Unit unit = UnitOf(map);
  return unit == Best::PERCENT ? 100 : unit == Best::WAVE ? map.maxWave : 1;
}

bool IsRewardedByDamage(const ResourceMap& map) { return map.maxPlayers > 1 || map.ContainsTag(Tag::REWARD_BY_DAMAGE); }

// With groups 30, 60 and 100, a run that reached 70 gets 60 and 30 where rewards add up, else 60
// alone. The pointers lead into `map` and must not outlive it.
std::vector<const AddItemGroup*> RewardsOf(const ResourceMap& map, int reached) {
  std::vector<const AddItemGroup*> groups;
  for (const AddItemGroup& group : map.addItemGroups) {
    if (reached > 0 && group.id <= reached) groups.push_back(&group);
  }
  std::ranges::stable_sort(groups, std::greater(), &AddItemGroup::id);
  if (!RoomKindOf(map).addsRewardsUp && !groups.empty()) groups.resize(1);
  return groups;
}

// A run that counts in percent or waves may have earned nothing. Without reward groups only the servers know that.
Verdict MaySkip(const Owner& owner, const ResourceMap& map) {
  const Best best = BestOf(owner, map);
  const bool isKnown = best.unit != Best::WIN && !map.addItemGroups.empty();
  // If the lowest group is 30, a best of 20 percent earns nothing and cannot be skipped.
  if (isKnown ? !RewardsOf(map, best.reached).empty() : best.reached != 0) return {};
  return {StatusCode::CANNOT_DO_NOW, "Popup_RaidSkip_NoClear"};
}

int64_t TicketsToSkip(const ResourceMap& map, int64_t runs) { return runs * map.requiredTicketCnt; }
