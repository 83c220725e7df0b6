#pragma once
class Account;

// The tutorial and all guides count as played. The trait "guided" brings the guides back.
void PassFirstSteps(Account& account);

// Quests about what no deed counts: their rows have these ids.
constexpr int firstGearQuest = 3000025, betterWeaponQuest = 3000034;
void FinishQuest(Account& account, int id);
