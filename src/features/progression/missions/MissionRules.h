#pragma once
// Which missions the player sees and what is new of them. Their screen opens by "Popup_Mission" or "Popup_Mission:TAB".
#include <vector>

#include "core/ServerMoment.h"
#include "data/ResourceAchievement.h"
#include "prefs/GamePrefs.h"
#include "units/body/Mission_NPC.h"

struct ResourceItem;

ENUM(MissionTab, DASHBOARD, SPECIAL, DAILY, PROMOTE)
using MissionList = std::vector<const ResourceAchievement*>;

// Those that the player has looked at
inline GameHashSetPrefs<int> checkedMissions("POPUP_MISSION_CHECKED_ACHS", {.autoSave = true, .eachChain = true});

// --- What is listed
MissionList GetMissions(bool isSpecial);             // special or daily ones
int FindMissionInHand(const MissionList& missions);  // the first that is completed, else the last that runs, else -1
const ResourceAchievement* GetPromotion();           // to the next grade; null when there is none
const ResourceItem* GetDailyChangeOffer();           // for an advert while some are left today, else paid; or null
ServerMoment GetLimitEnd(int limitItemID);           // of the wait for daily missions or the promotion, if there is one
std::vector<AddItem> GetMissionRewards(const ResourceAchievement& mission);  // on this chain
bool JoinMapAvailable(int achID);

// --- The mission level and the day
const ResourceAchievement* GetClaimableLevelReward();
const ResourceAchievement* GetNextLevelReward();
struct MissionTally {
  int done = 0, total = 0;
};
MissionTally CountSpecialMissions();
MissionTally CountDailyMissions();

// --- News
enum class ReadyNews { All, Unchecked };  // of missions that are ready: those that were looked at are told, or are not
MissionNews HasNewInMission(MissionTab tab, ReadyNews told);  // special or daily
MissionNews HasNewInPromote(ReadyNews told);
bool HasNewInDashboard();
namespace Missions {
MissionNews HasNew();  // of all tabs
}
bool IsTabMarked(MissionTab tab);
MissionTab VisitStartingTab();  // where the screen opens; what is merely ready draws it to its tab only once

std::string GetMissionGradeName(int grade);  // "Candle"
