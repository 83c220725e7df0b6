#pragma once
// Achievements, missions, quests and the steps of passes. A subject only says what a player did; which goals that
// brings nearer stands in their rows: the deed's tag, `Param1` (about what; 0 for anything), `CurrentMapID` (where; 0
// for anywhere) and `CompleteParam1` (how much). CONQUER is about a field, and `Param2` about the monster there.
//
//   CountDeed(me, {Tag::ACH_CLAN_RAID_CLEAR, mapID});
//   ReachInDeed(me, {Tag::ACH_RAID_GLOBAL_DAMAGE, 0, damage});
//
// Counted already: what is given (ACH_GOT_ITEM, _WEAPON, _PET, _NEW_PET, _NEW_AVATAR), bought (ACH_BUY_CASH_ITEM),
// raised (ACH_LEVEL_UP_ITEM; the level reached as ACH_LEVEL_UP_ITEM_CONDITION, the player's own about ItemIDs::EXP),
// defeated (ACH_DEFEAT_MONSTER, CONQUER) and claimed of the day's and the week's (ACH_DAILY_REWARD, ACH_WEEKLY_REWARD).
// What is won is counted by CountWins of model/Maps.h.
#include <cstdint>
#include <initializer_list>

#include "data/AchievementType.h"
#include "data/Tag.h"
#include "server/Accounts.h"

struct ResourceAchievement;

using GoalState = AchievementState;

struct Deed {
  Tag tag;
  int what = 0;
  int64_t count = 1;
  int mapID = 0;          // 0: where the player is
  bool isShared = false;  // somebody else did the same deed with the player: totals of all players have it from there
  int detail = 0;         // `Param2`, where a goal goes into that
};

void CountDeed(Account& account, Deed deed);    // so much more
void ReachInDeed(Account& account, Deed deed);  // so much, unless it was more before

// For subjects that keep a tally of their own:  const DeedListeners listeners{{Tag::ACH_BUY_CASH_ITEM, AddPoints}};
class DeedListeners {
 public:
  struct Listener {
    Tag tag;
    void (*hear)(Account&, const Deed&);
  };
  DeedListeners(std::initializer_list<Listener> listeners);
};

// --- One goal

// Without a record it runs if its row is open from the start, which a mission never is.
int StateOfGoal(Account& account, int id);
network::TAchievement& AchievementOf(Account& account, int id);  // begun if need be
int TargetOf(const ResourceAchievement& goal);

void AdvanceGoal(Account& account, const ResourceAchievement& goal, int64_t more = 1);  // if it runs
void UseUpGoal(Account& account, const ResourceAchievement& goal);  // one that repeats: as if reached once less
void RestartGoal(Account& account, const ResourceAchievement& goal, int state = GoalState::DOING);
void RestartGoals(Account& account, AchievementType type);  // those that are open from the start
