/*
 * Tests conditions from game data against the signed-in player: level ranges, achievements and
 * time spans. Buttons combine two such conditions into their visibility, and also list the records
 * their notices look at. Nothing here keeps state; each call reads the player as he is now, and
 * without a player no condition holds.
 */
#include "shell/player/Conditions.h"

#include <algorithm>

#include "core/DateManager.h"
#include "data/HUDContentsButtonGroup.h"
#include "net/messages/players.pb.h"
#include "shell/player/MyPlayer.h"

// `range` has bounds for the player's level, the world's and the realm's.
static bool IsWithinLevels(const MyPlayer& player, const auto& range) {
  // Both bounds are included: 10 to 20 admits 10 and 20.
  auto isWithin = [](int level, int min, int max) { return min <= level && level <= max; };
  return isWithin(player.Level(), range.minLevel, range.maxLevel) &&
         isWithin(player.WorldLevel(), range.minWorldLevel, range.maxWorldLevel) &&
         isWithin(player.RealmLevel(), range.minRealmLevel, range.maxRealmLevel);
}

bool IsValidByLevel(const AddItem& line, const MyPlayer* player) { return player && IsWithinLevels(*player, line); }

bool IsValid(const HUDContentsButtonValidator& condition) {
  const MyPlayer* player = MyPlayer::Get();
  if (!player || !IsWithinLevels(*player, condition)) return false;

  auto isMet = [&](const HUDContentsButtonValidator::Achievement& wanted) {
    const AchievementPtr& achievement = player->GetAchievementByDataID(wanted.id);
    return !achievement || achievement->state() >= wanted.state;
  };
  bool needsAll = condition.achievementOperator == LogicalOperator::AND;
  // An empty list passes with AND, and fails with OR.
  bool hasAchieved = needsAll ? std::ranges::all_of(condition.achievementIDs, isMet)
                              : std::ranges::any_of(condition.achievementIDs, isMet);
  return hasAchieved && Utility::CheckStartUntilAt(condition);
}

// Disappearing wins over appearing. A button with neither condition is visible.
bool IsVisible(const HUDContentsButtonParam& button) {
  bool hides = button.disappearValidator && IsValid(*button.disappearValidator);
  return !hides && (!button.appearValidator || IsValid(*button.appearValidator));
}

std::vector<const ResourceBase*> GetNoticeTargetResources(const HUDContentsButtonParam& button) {
  std::vector<const ResourceBase*> records;
  for (auto& [type, ids] : button.noticeTargetIDs) {
    auto add = [&, type = type](int id) {
      // Ids without a record are left out, so the result holds no null.
      if (const ResourceBase* record = ResourceExtensions::Get(type, id)) records.push_back(record);
    };
    for (auto& [level, id] : ids.Entries()) add(id);
    // Runs only when no entries are listed. Levels count from 1, so a count of 3 asks for levels
    // 1, 2 and 3.
    for (int level = 1; !ids.Has() && level <= ids.Count(); level++) add(ids.Get(level));  // by an equation
  }
  return records;
}
