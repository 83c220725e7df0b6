#pragma once
// What the book of achievements lists, how far the player is with it, and how rewards are taken. The book opens by
// "Popup_Achievements:TAB" or "Popup_Achievements:TAB|CATEGORY", both counted from 0.
#include <vector>

#include "data/ResourceAchievement.h"

class Component;

constexpr int achievementCategories = 5;  // from 1 on

// Pinned ones, completed ones, open ones, rewarded ones. What is rewarded is no longer pinned afterwards.
std::vector<const ResourceAchievement*> GetListedAchievements(int category);
float GetRewardedShare(int category);
bool HasClaimableAchievement(int category, bool testsRealm = false);  // also of other chains

// Pins a goal to the board on the lobby, or takes it off there, and tells the player.
void PinOrUnpin(int goalID);

// How far a step of a mission or a quest is, up to its target
int GetGoalProgress(const ResourceAchievement& goal);

struct AchievementLevel {
  static AchievementLevel Mine();

  int level = 1, points = 0, need = 0;
  float Share() const;
  bool CanRise() const { return need > 0 && points >= need; }
};

// Of the book and of missions, which are counted. Does nothing while another change is under way.
void ClaimAchievement(Component* asker, int id);
