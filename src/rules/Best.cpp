#include "rules/Best.h"

#include <algorithm>

#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "data/ResourceMap.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "rules/Owner.h"
#include "rules/RoomKinds.h"

Best BestOf(const Owner& owner, const ResourceMap& map) {
  const network::TItem* record = owner.ItemRecord(ItemIDs::MAP_DAILY_PLAY_0 + map.id);
  const int reached = record ? BestResult(*record) : 0;
  return {UnitOf(map), reached, reached >= MostOn(map)};
}

std::string TextOf(const Best& best, const ResourceMap& map) {
  const std::string& name = map.difficulty;
  if (best.unit == Best::PERCENT) return L("Popup_RaidSkip_RewardByDamage", name, std::max(100 - best.reached, 0));
  if (best.isWon && map.maxWave < 1) return L("Popup_RaidSkip_NormalLevel", name);
  return L(best.unit == Best::STAGE ? "Popup_RaidSkip_Stages" : "Popup_RaidSkip_InfiniteLevel", name, best.reached);
}

Best::Unit UnitOf(const ResourceMap& map) {
  if (auto unit = RoomKindOf(map).best) return *unit;
  return IsRewardedByDamage(map) ? Best::PERCENT : map.maxWave > 0 ? Best::WAVE : Best::WIN;
}

int MostOn(const ResourceMap& map) {
  switch (UnitOf(map)) {
    case Best::WIN:
      return 1;
    case Best::PERCENT:
      return 100;
    default:
      return map.maxWave > 0 ? map.maxWave : map.requiredScore.Count() + 1;  // the last one is the boss
  }
}

bool IsRewardedByDamage(const ResourceMap& map) { return map.maxPlayers > 1 || map.ContainsTag(Tag::REWARD_BY_DAMAGE); }

std::vector<const AddItemGroup*> RewardsOf(const ResourceMap& map, int reached) {
  std::vector<const AddItemGroup*> groups;
  for (const AddItemGroup& group : map.addItemGroups) {
    if (reached > 0 && group.id <= reached) groups.push_back(&group);
  }
  std::ranges::stable_sort(groups, std::greater(), &AddItemGroup::id);
  if (!RoomKindOf(map).addsRewardsUp && !groups.empty()) groups.resize(1);
  return groups;
}

// The best run must have earned something, and on some maps it must have been won.
Verdict MaySkip(const Owner& owner, const ResourceMap& map) {
  const Best best = BestOf(owner, map);
  const bool mustBeWon = best.unit == Best::WIN || RoomKindOf(map).isSkippedOnlyWhenWon;
  if ((best.isWon || !mustBeWon) && !RewardsOf(map, best.reached).empty()) return {};
  return {StatusCode::CANNOT_DO_NOW, mustBeWon ? "Popup_RaidSkip_NoClear" : "Popup_RaidSkip_NoReward"};
}
