#pragma once

struct ResourceAchievement;

// What one grade of a boss's or an event's ladder pays: Popup_JoinYearOneBossRoom_Rewards
void ShowGradeRewards(int grade, const ResourceAchievement& achievement);
