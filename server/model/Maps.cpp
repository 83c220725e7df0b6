/*
 * Answers whether a map can be entered now and records and rewards what was reached there. The
 * checks return an empty Verdict for yes and a reason for no, and change nothing. Rewards are
 * drawn first and given in a second step, so a caller can also hold the drawn gifts back.
 */
#include "server/model/Maps.h"

#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "net/records/Parameters.h"
#include "rules/Modes.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"

const std::vector<int>& EntryHoursOf(const ResourceMap& map) {
  return GameData::Get().GetIntArray("EntryHours_" + std::to_string(map.id));
}

Verdict IsOpenNow(const ResourceMap& map) {
  const std::vector<int>& hours = EntryHoursOf(map);
  // Without hours the entry time is not even asked for; otherwise the map is open once that time
  // is not in the future.
  const bool isOpen = hours.empty() || GetEntryTime(hours, map.joinableUntil, ServerSeconds()) <= ServerSeconds();
  return isOpen ? Verdict() : VerdictOn(BlockPlayReason::NOT_ENTRY_TIME, map);
}

Verdict IsDrawnThisWeek(const ResourceMap& map) {
  if (map.type != MapType::RANK_CONQUER) return {};
  for (auto& grade : GetConquestMaps(ServerDate())) {
    // Compares addresses of main maps, so the difficulties of one place are drawn together.
    if (std::ranges::count(grade, &map.GetMainMap()) > 0) return {};
  }
  return {StatusCode::CANNOT_DO_NOW, "Refusal_ConquestNotThisWeek"};
}

Verdict IsWorldOpen(Account& account, const ResourceMap& map) {
  if (!IsWorldClosed(account, map, ServerDate())) return {};
  return {StatusCode::NOT_ENOUGH_TICKET, "Refusal_WorldClosed"};
}

// Goals go by the place of a ranked conquest, whatever its difficulty.
void CountWins(Account& account, const ResourceMap& map, int wins) {
  // A ranked conquest counts under its parent map, while the last value still names the map that
  // was played.
  const int place = map.type == MapType::RANK_CONQUER ? map.parentMapID : map.id;
  CountDeed(account, {Tag::ACH_WIN, place, wins, map.id});
  if (map.type == MapType::RAID_GOD) CountDeed(account, {Tag::ACH_RAID_GOD_CLEAR, map.id, wins, map.id});
}

void KeepBestResult(Account& account, const ResourceMap& map, int reached) {
  // An equal result is not written again, and one that earns nothing leaves the old record as it
  // is.
  if (reached <= BestOf(account, map).reached || RewardsOf(map, reached).empty()) return;
  BestResult.Set(RecordOf(account, CounterOf(ItemIDs::MAP_DAILY_PLAY_0, map.id)), reached);
}

Gifts DrawMapRewards(Account& account, const ResourceMap& map, int reached, int times) {
  Gifts drawn;
  for (const AddItemGroup* group : RewardsOf(map, reached)) {
    // The day's multiplier raises the number of draws: 2 times with a multiplier of 3 draws each
    // group 6 times.
    drawn.MergeFrom(Draw(account, group->addItems.Values(), times * GetRewardMultiplier(map, ServerDate())));
  }
  return drawn;
}

Gifts GiveMapRewards(Account& account, const ResourceMap& map, int reached, int times) {
  return Give(account, DrawMapRewards(account, map, reached, times));
}
