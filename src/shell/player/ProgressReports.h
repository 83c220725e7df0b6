#pragma once
// Tells the world server that the player has done what only the client can see. Nothing is waited for, and a report
// that is lost stays lost: for what must arrive there is MyPlayer::ClearAchievement.
#include <string_view>

// `param1` is 1 for "once more", or the item's data id for achievements that count particular items.
void ReportProgress(int achievementID, int param1 = 1);
// For all achievements with the Tag of this name: ReportProgress("ACH_AUTO_MODE")
void ReportProgress(std::string_view tag);
