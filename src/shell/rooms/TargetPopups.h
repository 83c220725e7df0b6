#pragma once

struct ResourceAchievement;

void ShowTargetPopup(const ResourceAchievement& achievement);  // behind "Go"
